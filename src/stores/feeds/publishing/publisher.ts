import { translate } from "@/platform/i18n";
import { toast, toastFailure } from "@/platform/toast";
import { ApiError, api } from "@/server/api";
import type { Message } from "@/server/api/records";
import { isGone } from "@/server/http";
import {
  type Attachment,
  authorOf,
  courierFor,
  editMessage,
  type Row,
  returnChange,
  rowsIn,
  uploadCopy,
  waits,
} from "@/stores/conversation";
import { returnOrShow, showLostWords } from "@/stores/lost-words";
import { createOutgoing, type Letter } from "@/stores/outgoing";
import { ownProfile } from "@/stores/profile";
import { feedOf } from "../feeds";
import type { Feed, Publisher } from "../types";
import { contentOf, drawPost, forgetSource, letterOfRecording, lettersOf, type PostBody } from "./letters";
import { handleWallBanError } from "./wall-ban";
import { joinTexts, writtenFor } from "./written";

type PostLetter = Letter<PostBody>;

const feedOfLetter = ({ line, body }: PostLetter) => feedOf(line, body.isWall);
const rowOf = ({ posts }: Feed, key: string): Row | undefined => posts.list.get()?.byKey.get(key);

/** Posts on the server, by the letters that brought them there. */
const arrived = new Map<string, string>();
/** How to tell the screen that writes for a feed, by the feed's chat, that something came back. */
const writers = new Map<string, () => void>();

/** The unsent posts of a feed. */
function lettersIn({ posts }: Feed): PostLetter[] {
  const rows = rowsIn(posts.list.get()).filter(({ delivery }) => delivery);
  return rows.flatMap(({ _key }) => outgoing.letterOf(_key) ?? []);
}

/** Finds a post that has arrived by its `client_id`, or by its words where the server doesn't return that. */
function findArrived({ id, body, triedAt }: PostLetter, { posts }: Feed): Row | undefined {
  const list = posts.list.get();
  const named = list?.byKey.get(id);
  if (named && !named.delivery) return named;
  const known = new Set(arrived.values());
  const isThis = (row: Row) =>
    !row.delivery &&
    !row.client_id &&
    !known.has(row.id) &&
    authorOf(row) === ownProfile.get()?.id &&
    (row.content ?? "") === body.text &&
    row.created_at >= (triedAt ?? "");
  return list?.order.flatMap((key) => list.byKey.get(key) ?? []).find(isThis);
}

function settle(letter: PostLetter, record: Message): void {
  const { posts } = feedOfLetter(letter);
  arrived.set(letter.id, record.id);
  forgetSource(letter.id);
  // a feed that was never opened reads all its posts at the first look
  if (posts.list.get()) posts.settle(letter.id, record);
  const { text, isChanged } = letter.body;
  if (!isChanged || (record.content ?? "") === text) return;
  const isWanted = outgoing.change(letter.id, (body) => ({ ...body, isChanged: false }));
  // its author has removed the post
  if (!isWanted) return;
  const words = { text, entities: [] };
  editMessage(letter.line, letter.id, words).catch(() => returnChange(letter.line, words));
}

const outgoing = createOutgoing<PostBody>("post", {
  prepare(letter, signal) {
    const courier = courierFor(contentOf(letter));
    if (!courier.upload || letter.body.uploaded) return null;
    const { posts } = feedOfLetter(letter);
    const upload = uploadCopy({ conversation: posts, key: letter.id, courier }, drawPost(letter), signal);
    return upload.then((uploaded) => ({ uploaded }));
  },

  async post(letter) {
    const { id, line: chatId, body } = letter;
    const content = contentOf(letter);
    feedOfLetter(letter).posts.begin(id, letter.triedAt ? { since: letter.triedAt } : {});
    const reply = await courierFor(content).post({
      chatId,
      copy: rowOf(feedOfLetter(letter), id) ?? drawPost(letter),
      message: { content, post: body.post },
      replyToId: null,
      file: body.uploaded,
      options: { limitMs: waits.answer },
    });
    // a refusal may come as a success that names an error
    if ("error" in reply) throw Object.assign(new ApiError(String(reply.error)), { status: 400 });
    if (!reply.id) throw new Error("");
    settle(letter, reply as Message);
  },

  async hasArrived(letter) {
    if (arrived.has(letter.id)) return true;
    const feed = feedOfLetter(letter);
    if (!(await feed.loadFeed())) throw new Error("");
    const found = findArrived(letter, feed);
    if (found) settle(letter, found);
    return found !== undefined;
  },

  refused(letter, error) {
    const { body, files } = letter;
    const feed = feedOfLetter(letter);
    if (handleWallBanError(error)) {
      // the other posts on their way would be refused as well
      giveBack(feed, lettersIn(feed));
    } else if (body.recording) {
      // a recording can't be made again: the post stays, to be sent once more
      toast.error(translate("Не удалось опубликовать видео — нажми «Повторить»"));
      fail(feed, [letter.id], false);
    } else if (isGone(error) && body.text) {
      // the channel may be gone, and its text field with it
      showLostWords((error as Error).message || translate("Не удалось опубликовать"), body.text);
      giveBack(feed, [letter]);
    } else {
      if (files[0]) toast.error(translate("Не удалось опубликовать «{name}»", { name: files[0].name }));
      else toastFailure(error, "Не удалось опубликовать");
      passTextOn(feed, letter);
      giveBack(feed, [letter]);
    }
  },

  restored(letters) {
    const wanted = letters.filter(({ state }) => state !== "takenBack");
    for (const letter of wanted) void restore(letter, letter.state !== "waiting");
  },

  returnWords: ({ line, body }) => returnOrShow(line, body.text),

  async takeBack(letter) {
    const id = arrived.get(letter.id);
    if (!id) return;
    await api.removeMessage(id, "all");
    feedOfLetter(letter).posts.take({ from: "sync", messages: [], deleted: [id] });
  },
});

function fail({ posts }: Feed, keys: readonly string[], cancelled: boolean): void {
  posts.change(keys, (row) => (row.delivery ? { ...row, delivery: { state: "failed", cancelled } } : row));
}

/** Moves the text of a failed file to the next file of the same press. */
function passTextOn(feed: Feed, { id, body }: PostLetter): void {
  const { text, sound, batch } = body;
  const next = lettersIn(feed).find((letter) => letter.body.batch === batch && letter.id !== id);
  if (!next || !(text || sound)) return;
  const pass = (letterId: string, fields: Pick<PostBody, "text" | "sound">) =>
    outgoing.change(letterId, (held) => ({ ...held, ...fields }));
  pass(next.id, { text, sound });
  pass(id, { text: "", sound: null });
  feed.posts.change(next.id, (row) => ({ ...row, content: text || null, sound: sound ?? null }));
}

/** Puts refused posts back into what is being written for the feed, above anything typed since. */
function giveBack(feed: Feed, letters: readonly PostLetter[]): void {
  const bodies = letters.map(({ body }) => body);
  const files = letters.flatMap((letter) => {
    const content = contentOf(letter);
    return "files" in content ? (content.files as readonly Attachment[]) : [];
  });
  writtenFor(feed.chatId).set((held) => ({
    text: joinTexts(...bodies.map(({ text }) => text), held.text),
    files: [...held.files, ...files],
    sound: bodies.find(({ sound }) => sound)?.sound ?? held.sound,
    options: bodies.find(({ post }) => post?.poll)?.post?.poll?.options ?? held.options,
  }));
  const keys = letters.map(({ id }) => id);
  feed.posts.remove(keys);
  outgoing.remove(keys);
  for (const key of keys) forgetSource(key);
  writers.get(feed.chatId)?.();
}

/** Shows an unsent post of an earlier page again. */
async function restore(letter: PostLetter, isHalted: boolean): Promise<void> {
  const feed = feedOfLetter(letter);
  // first, since the disk's posts are read only into an empty feed
  await feed.readCached();
  if (!outgoing.letterOf(letter.id)) return;
  feed.posts.add([drawPost(letter)]);
  if (isHalted) fail(feed, [letter.id], false);
}

function send(feed: Feed, letters: ReturnType<typeof lettersOf>, isHeld = false): void {
  feed.posts.add(letters.map(drawPost));
  outgoing.send(letters, { isHeld });
  if (isHeld) {
    fail(
      feed,
      letters.map(({ id }) => id),
      false,
    );
  }
}

export const publisher: Publisher = {
  publish: (feed, draft) => send(feed, lettersOf(feed, draft)),
  publishRecording: (feed, recording, isHeld) => send(feed, [letterOfRecording(feed, recording)], isHeld),

  rewrite({ posts }, key, text) {
    const mayHaveArrived = Boolean(outgoing.letterOf(key)?.triedAt);
    const change = (body: PostBody) => ({ ...body, text, isChanged: body.isChanged || mayHaveArrived });
    if (!outgoing.change(key, change)) return false;
    posts.change(key, (row) => ({ ...row, content: text }));
    return true;
  },

  retry({ posts }, keys) {
    posts.change(keys, (row) => (row.delivery ? { ...row, delivery: { state: "sending" } } : row));
    outgoing.retry(keys);
  },

  stop(feed, keys) {
    outgoing.stop(keys);
    fail(feed, keys, true);
  },

  remove({ posts }, keys) {
    const byKey = posts.list.get()?.byKey;
    for (const key of keys) {
      const { file_url, video_url } = byKey?.get(key) ?? {};
      for (const url of [file_url, video_url]) if (url?.startsWith("blob:")) URL.revokeObjectURL(url);
      forgetSource(key);
    }
    posts.remove(keys);
    outgoing.remove(keys);
  },

  watchReturns({ chatId }, tell) {
    writers.set(chatId, tell);
    return () => {
      if (writers.get(chatId) === tell) writers.delete(chatId);
    };
  },
};
