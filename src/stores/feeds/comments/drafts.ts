import { translate } from "@/platform/i18n";
import { busyWhile } from "@/platform/log";
import { createStore, type Store } from "@/platform/store";
import type { PostComment } from "@/server/api/records";
import { readWholeDraft } from "@/stores/drafts";
import { showLostWords } from "@/stores/lost-words";
import { keepFile } from "@/stores/trays";
import { keepText } from "../keeping";

export interface CommentAttachment {
  file: File;
  kind: "image" | "audio";
}

/** What is being written under a post. */
export interface CommentDraft {
  text: string;
  /** What it answers. */
  replyTo: PostComment | null;
  attachment: CommentAttachment | null;
}

export const NO_COMMENT: CommentDraft = { text: "", replyTo: null, attachment: null };

export const isBlank = ({ text, attachment }: CommentDraft): boolean => !text.trim() && !attachment;

const drafts = new Map<string, Store<CommentDraft>>();

/** Its name among all drafts. */
export const draftName = (postId: string): string => `post:${postId}`;

/** What is being written under a post. With words in it, it is kept for the next start. */
export function commentDraftOf(postId: string): Store<CommentDraft> {
  const known = drafts.get(postId);
  if (known) return known;
  const name = draftName(postId);
  const { text, answered } = readWholeDraft(name);
  // drafts under posts are stored with the whole answered comment
  const replyTo = (answered as PostComment | undefined) ?? null;
  const draft = createStore<CommentDraft>({ ...NO_COMMENT, text, replyTo });
  drafts.set(postId, draft);
  keepText(name, draft);
  keepFile(name, draft, "attachment");
  busyWhile("writing", draft, (now) => !isBlank(now) && (now.attachment !== null || now.replyTo !== null));
  return draft;
}

/** Shows what was being written under a post that was deleted meanwhile: as its draft nobody would find it. */
export function giveUpComment(postId: string): void {
  const draft = commentDraftOf(postId);
  const { text } = draft.get();
  draft.set(NO_COMMENT);
  if (text.trim()) showLostWords(translate("Пост удалили — комментарий не отправлен"), text);
}
