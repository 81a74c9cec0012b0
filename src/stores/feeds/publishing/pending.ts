import { newUuid } from "@/platform/ids";
import type { Message } from "@/server/api/records";
import {
  courierFor,
  isRefusal,
  type Outgoing,
  type Row,
  uploadAborts,
  uploadCopy,
  waits,
} from "@/stores/conversation";
import { ownProfile } from "@/stores/profile";
import type { Feed } from "../types";

/**
 * Names of posts that had no answer. Published once more, next and as they were, they go out under the same one: they
 * may have arrived.
 */
let unanswered = new Map<string, string>();

const wordingOf = (feed: Feed, copy: Partial<Row>, { post }: Outgoing): string => {
  const { content, sound, file_url, video_url } = copy;
  return JSON.stringify([feed.chatId, content, sound?.id, file_url, video_url, post]);
};

const copyIn = ({ posts }: Feed, key: string): Row | undefined => posts.list.get()?.byKey[key];

/** Shows posts as they will look: one for each that the server will make of it. */
export function addPendingPosts(feed: Feed, message: Outgoing): Row[] {
  const profile = ownProfile.get();
  const now = Date.now();
  const names = unanswered;
  unanswered = new Map();
  const copies = courierFor(message.content)
    .draw(message.content, feed.chatId)
    .map((fields, at): Row => {
      const key = names.get(wordingOf(feed, fields, message)) ?? newUuid();
      return {
        id: `pending-${key}`,
        _key: key,
        client_id: key,
        sender_id: profile?.id,
        ...(profile && {
          sender: { id: profile.id, username: profile.username, avatar_url: profile.avatar_url },
        }),
        created_at: new Date(now + at).toISOString(),
        delivery: { state: "sending" },
        ...fields,
      };
    })
    .filter(({ _key: key }) => !copyIn(feed, key));
  feed.posts.add(copies);
  return copies;
}

/** Brings one copy to the server. Fails when it isn't there, and leaves the copy as it is. */
export async function publishCopy(feed: Feed, key: string, message: Outgoing): Promise<void> {
  const { posts } = feed;
  const courier = courierFor(message.content);
  const copy = copyIn(feed, key);
  if (!copy) return;
  const signal = uploadAborts.start(key);
  try {
    const file = await uploadCopy({ conversation: posts, key, courier }, copy, signal);
    const options = { limitMs: waits.answer };
    const reply = await courier.post({ chatId: feed.chatId, copy, message, replyToId: null, file, options });
    if (!reply.id) throw new Error("");
    posts.settle(key, reply as Message);
  } catch (error) {
    if (signal.aborted) return; // the user has signed out
    if (isRefusal(error)) throw error;
    // nobody knows whether it has arrived, but for the newest posts
    await feed.loadFeed();
    if (!copyIn(feed, key)?.delivery) return;
    unanswered.set(wordingOf(feed, copy, message), key);
    throw error;
  } finally {
    uploadAborts.done(key, signal);
  }
}
