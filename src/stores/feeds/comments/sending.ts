import { translate } from "@/platform/i18n";
import { newUuid } from "@/platform/ids";
import { compressImage } from "@/platform/pictures";
import { createStore } from "@/platform/store";
import { toastFailure } from "@/platform/toast";
import { type ApiError, api } from "@/server/api";
import type { PostComment } from "@/server/api/records";
import { isGone } from "@/server/http";
import { keepLocalMedia } from "@/server/media";
import type { Delivery } from "@/stores/conversation";
import { returnOrShow, showLostWords } from "@/stores/lost-words";
import { createOutgoing, type Letter } from "@/stores/outgoing";
import { ownProfile } from "@/stores/profile";
import {
  type CommentAttachment,
  type CommentDraft,
  commentDraftOf,
  draftName,
  isBlank,
  NO_COMMENT,
} from "./drafts";

/** A comment that the server doesn't have yet. Its id is that of its letter. */
export interface PendingComment extends PostComment {
  postId: string;
  delivery: Delivery;
}

type Uploaded = Omit<Partial<PostComment>, "id">;

interface CommentBody extends Pick<CommentDraft, "text" | "replyTo"> {
  postId: string;
  createdAt: string;
  /** Of the letter's only file. */
  kind: CommentAttachment["kind"] | null;
  /** What is said of the file once the server has it. */
  uploaded?: Uploaded;
}

type CommentLetter = Letter<CommentBody>;

/** The unsent comments under all posts, in the order in which they were written. */
export const pendingComments = createStore<readonly PendingComment[]>([]);

/** Own comments on the server, by the letters that brought them there. */
const arrived = new Map<string, string>();
const readers = new Map<string, (comment: PostComment) => void>();

/** Hands over own comments under a post as soon as they have arrived, until undone. */
export function watchOwnComments(postId: string, take: (comment: PostComment) => void): () => void {
  readers.set(postId, take);
  return () => {
    if (readers.get(postId) === take) readers.delete(postId);
  };
}

function show({ id, body, files }: Pick<CommentLetter, "id" | "body" | "files">, delivery: Delivery): void {
  const { postId, text, replyTo, kind, createdAt } = body;
  const [file] = files;
  const profile = ownProfile.get();
  const comment: PendingComment = {
    id,
    postId,
    parent: replyTo?.id ?? null,
    author: profile && { id: profile.id, username: profile.username, avatar_url: profile.avatar_url },
    content: text,
    deleted: false,
    created_at: createdAt,
    ...(file && { file_kind: kind, file_name: file.name, file_url: URL.createObjectURL(file) }),
    delivery,
  };
  pendingComments.set((held) => [...held, comment]);
}

const setDelivery = (id: string, delivery: Delivery): void =>
  pendingComments.set((held) =>
    held.map((comment) => (comment.id === id ? { ...comment, delivery } : comment)),
  );

function hide(id: string): PendingComment | undefined {
  const shown = pendingComments.get().find((comment) => comment.id === id);
  pendingComments.set((held) => held.filter((comment) => comment !== shown));
  return shown;
}

/** What a letter has become, found by its words: its answer is late, or was lost. */
function findArrived(
  { body: { text, replyTo }, triedAt }: CommentLetter,
  comments: readonly PostComment[],
): PostComment | undefined {
  const known = new Set(arrived.values());
  return comments.find(
    ({ id, author, content, parent, created_at }) =>
      !known.has(id) &&
      author?.id === ownProfile.get()?.id &&
      content === text &&
      (parent ?? null) === (replyTo?.id ?? null) &&
      created_at >= (triedAt ?? ""),
  );
}

/** Those under a post that its `comments` don't show: a refresh may bring one before the answer to it. */
export function unlistedComments(
  postId: string,
  pending: readonly PendingComment[],
  comments: readonly PostComment[],
): PendingComment[] {
  const isListed = ({ id, delivery }: PendingComment) => {
    const letter = delivery.state === "failed" ? undefined : outgoing.letterOf(id);
    return letter?.triedAt ? findArrived(letter, comments) !== undefined : false;
  };
  return pending.filter((comment) => comment.postId === postId && !isListed(comment));
}

function settle({ id, body }: CommentLetter, comment: PostComment): void {
  arrived.set(id, comment.id);
  const shown = hide(id);
  if (!shown) return; // taken back meanwhile
  // keeps showing the local picture instead of downloading it again
  if (shown.file_url && comment.file_url) keepLocalMedia(comment.file_url, shown.file_url);
  readers.get(body.postId)?.(comment);
}

async function upload({ id, files }: CommentLetter, kind: CommentAttachment["kind"], signal: AbortSignal) {
  const file = files[0]!;
  const tell = (percent: number) => {
    if (signal.aborted) return;
    setDelivery(id, percent < 0 ? { state: "processing", percent: 100 } : { state: "uploading", percent });
  };
  tell(0);
  const small = kind === "image" ? await compressImage(file) : file;
  const { file_url, file_name, file_size, width, height } = await api.uploadFile(
    small,
    null,
    tell,
    false,
    signal,
  );
  const uploaded: Uploaded = {
    file_url,
    file_name: file_name || file.name,
    file_kind: kind,
    file_size,
    file_width: width ?? null,
    file_height: height ?? null,
  };
  return { uploaded };
}

const outgoing = createOutgoing<CommentBody>("comment", {
  prepare(letter, signal) {
    const { kind, uploaded } = letter.body;
    return kind && !uploaded ? upload(letter, kind, signal) : null;
  },
  async post(letter) {
    const { postId, text, replyTo, uploaded } = letter.body;
    const fields = { client_id: letter.id, ...uploaded };
    settle(letter, await api.addPostComment(postId, text, replyTo?.id ?? null, fields));
  },
  async hasArrived(letter) {
    if (arrived.has(letter.id)) return true;
    const found = findArrived(letter, await api.getPostComments(letter.body.postId));
    if (found) settle(letter, found);
    return found !== undefined;
  },
  refused(letter, error) {
    const { postId, text } = letter.body;
    // the post is gone, or closed to this user: no text field could take the words back
    const isClosed = isGone(error) || ((error as ApiError).status === 403 && !readers.has(postId));
    if (text && isClosed) {
      showLostWords((error as Error).message || translate("Не удалось"), text);
      removeComment(letter.id);
      return;
    }
    toastFailure(error, "Не удалось");
    giveBack(letter);
  },
  restored(letters) {
    for (const letter of letters.filter(({ state }) => state !== "takenBack")) {
      show(letter, letter.state === "waiting" ? { state: "sending" } : { state: "failed", cancelled: false });
    }
  },
  returnWords: ({ body: { postId, text, replyTo } }) =>
    returnOrShow(draftName(postId), text, { answered: replyTo ?? undefined }),
  takeBack: ({ id }) => api.deletePostComment(arrived.get(id)!),
});

/** Puts a refused comment back into the text field; if that isn't empty, the comment stays to be sent again. */
function giveBack({ id, body, files: [file] }: CommentLetter): void {
  const draft = commentDraftOf(body.postId);
  if (!isBlank(draft.get())) {
    setDelivery(id, { state: "failed", cancelled: false });
    return;
  }
  const { text, replyTo, kind } = body;
  draft.set({ text, replyTo, attachment: file && kind ? { file, kind } : null });
  removeComment(id);
}

/** Sends what is written under a post, and shows it among the comments at once. Gives the id of its row. */
export function sendComment(postId: string): string | null {
  const draft = commentDraftOf(postId);
  const written = draft.get();
  if (isBlank(written)) return null;
  const { text, replyTo, attachment } = written;
  const body: CommentBody = {
    postId,
    text: text.trim(),
    replyTo,
    createdAt: new Date().toISOString(),
    kind: attachment?.kind ?? null,
  };
  const letter = { id: newUuid(), line: postId, body, files: attachment ? [attachment.file] : [] };
  show(letter, { state: "sending" });
  draft.set(NO_COMMENT);
  outgoing.send([letter]);
  return letter.id;
}

export function retryComment(id: string): void {
  setDelivery(id, { state: "sending" });
  outgoing.retry([id]);
}

/** Removes a comment that the server doesn't have yet. */
export function removeComment(id: string): void {
  const url = hide(id)?.file_url;
  if (url) URL.revokeObjectURL(url);
  outgoing.remove([id]);
}
