import { busyWhile } from "@/platform/log";
import { createStore, type Store } from "@/platform/store";
import type { PostComment } from "@/server/api/records";
import { readWholeDraft } from "@/stores/drafts";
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
