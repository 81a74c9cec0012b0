import type { ReactionPick } from "@/server/api/records";
import { deleteWithUndo } from "@/stores/conversation";
import { publisher } from "@/stores/feeds";
import { sendReaction } from "@/stores/reactions";
import type { FeedState } from "./state";

/** The post with all of its album that the feed holds. */
export const albumOf = ({ shown }: FeedState, key: string): readonly string[] =>
  shown.get().groups[shown.placeOf(key)]?.keys ?? [key];

export function deletePostWithUndo(state: FeedState, key: string): void {
  const { feed } = state;
  const keys = albumOf(state, key);
  const byKey = feed.posts.list.get()?.byKey;
  const pending = keys.filter((each) => byKey?.get(each)?.delivery);
  // unpublished posts go at once, without an undo: nobody else has seen them
  if (pending.length > 0) publisher.remove(feed, pending);
  if (pending.length < keys.length) {
    deleteWithUndo(
      feed.chatId,
      keys.filter((each) => !pending.includes(each)),
      "all",
    );
  }
}

export function togglePostReaction({ feed }: FeedState, key: string, reaction: ReactionPick): void {
  const id = feed.posts.list.get()?.byKey.get(key)?.id;
  if (!id) return;
  void sendReaction(id, reaction, (change) =>
    feed.posts.change(key, (post) => ({ ...post, reactions: change(post.reactions) })),
  );
}
