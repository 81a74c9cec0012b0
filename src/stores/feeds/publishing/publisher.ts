import { translate } from "@/platform/i18n";
import { createStore, type Store } from "@/platform/store";
import { toast, toastFailure } from "@/platform/toast";
import type { Attachment, Outgoing, Recording, Row } from "@/stores/conversation";
import type { Feed, PostDraft, Publication, Publisher } from "../types";
import { addPendingPosts, publishCopy } from "./pending";
import { handleWallBanError } from "./wall-ban";

const publications = new Map<string, Store<Publication>>();

function publicationOf({ chatId }: Feed): Store<Publication> {
  const known = publications.get(chatId) ?? createStore<Publication>({ running: 0, returned: null });
  publications.set(chatId, known);
  return known;
}

async function count<Result>(feed: Feed, act: () => Promise<Result>): Promise<Result> {
  const publication = publicationOf(feed);
  const add = (more: number) => publication.set((held) => ({ ...held, running: held.running + more }));
  add(1);
  try {
    return await act();
  } finally {
    add(-1);
  }
}

function messageOf({ isWall }: Feed, { text, files, sound, poll, wallSafe }: PostDraft): Outgoing {
  return {
    content: { text, entities: [], files, ...(sound && { sound }) },
    post: { ...(isWall && { wall_safe: wallSafe === true }), ...(poll && { poll }) },
  };
}

const remainder = (draft: PostDraft, unsent: readonly Row[], isHeadSent: boolean): PostDraft => ({
  ...(isHeadSent ? { text: "" } : draft),
  files: unsent.flatMap(({ source }) => (source ? [source as Attachment] : [])),
});

/** One post after another; gives what didn't get through. */
async function publishAll(feed: Feed, draft: PostDraft): Promise<PostDraft | null> {
  const message = messageOf(feed, draft);
  const copies = addPendingPosts(feed, message);
  const [head] = copies;
  const unsent: Row[] = [];
  let isHeadSent = false;
  let isBanned = false;
  const publish = async (copy: Row): Promise<boolean> => {
    try {
      await publishCopy(feed, copy._key, message);
      return true;
    } catch (error) {
      isBanned = handleWallBanError(error);
      if (!isBanned) complain(error, copy);
      return false;
    }
  };
  for (const copy of copies) {
    const { _key: key } = copy;
    if (!isHeadSent && copy !== head) {
      // the text goes with the first file that gets through
      feed.posts.change(key, (row) => ({ ...row, content: head?.content, sound: head?.sound }));
    }
    if (!isBanned && (await publish(copy))) isHeadSent = true;
    else {
      unsent.push(copy);
      feed.posts.remove([key]);
    }
  }
  return unsent.length > 0 ? remainder(draft, unsent, isHeadSent) : null;
}

function complain(error: unknown, { source, file_name }: Row): void {
  if (source) toast.error(translate("Не удалось опубликовать «{name}»", { name: file_name ?? "" }));
  else toastFailure(error, "Не удалось опубликовать");
}

/** A film stays with its "Повторить": it can't be made again. */
async function publishVideoMessage(feed: Feed, key: string, recording: Recording): Promise<void> {
  try {
    await publishCopy(feed, key, { content: { recording } });
  } catch {
    toast.error(translate("Не удалось опубликовать видео — нажми «Повторить»"));
    feed.posts.change(key, (row) => ({ ...row, delivery: { state: "failed", cancelled: false } }));
  }
}

const rowsOf = ({ posts }: Feed, keys: readonly string[]): Row[] =>
  keys.flatMap((key) => posts.list.get()?.byKey[key] ?? []);

export const publisher: Publisher = {
  publicationOf,

  async publish(feed, draft) {
    const returned = await count(feed, () => publishAll(feed, draft));
    if (returned) publicationOf(feed).set((held) => ({ ...held, returned }));
    return !returned;
  },

  async publishRecording(feed, recording) {
    await count(feed, async () => {
      const [copy] = addPendingPosts(feed, { content: { recording } });
      if (copy) await publishVideoMessage(feed, copy._key, recording);
    });
  },

  retry(feed, keys) {
    for (const { _key: key, delivery, source } of rowsOf(feed, keys)) {
      if (delivery?.state !== "failed" || !source) continue;
      feed.posts.change(key, (row) => ({ ...row, delivery: { state: "uploading", percent: 0 } }));
      void publishVideoMessage(feed, key, source as Recording);
    }
  },

  remove(feed, keys) {
    for (const { video_url } of rowsOf(feed, keys)) if (video_url) URL.revokeObjectURL(video_url);
    feed.posts.remove(keys);
  },

  takeReturned(feed) {
    const { returned } = publicationOf(feed).get();
    if (returned) publicationOf(feed).set((held) => ({ ...held, returned: null }));
    return returned;
  },
};
