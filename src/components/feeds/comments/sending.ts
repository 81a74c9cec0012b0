/*
 * Sends a comment draft, with its file first if it has one: the comment refers to the address and
 * size that the upload returns. If compressing or uploading fails, the promise rejects and no
 * comment is posted.
 */
import { compressImage } from "@/platform/pictures";
import { api } from "@/server/api";
import type { PostComment } from "@/server/api/records";

export interface CommentDraftAttachment {
  file: File;
  kind: "image" | "audio";
}

export interface CommentDraft {
  postId: string;
  text: string;
  parentId: string | null;
  attachment: CommentDraftAttachment | null;
}

/** Uploads what is attached, then posts the comment. `onProgress`: percent, -2 while the server works on the file. */
export async function sendComment(
  { postId, text, parentId, attachment }: CommentDraft,
  onProgress: (percent: number) => void,
): Promise<PostComment> {
  if (!attachment) return api.addPostComment(postId, text, parentId);
  const { file, kind } = attachment;
  // Reported before compression, which may take a while before the upload has any progress to
  // tell.
  onProgress(0);
  const upload = await api.uploadFile(kind === "image" ? await compressImage(file) : file, null, onProgress);
  return api.addPostComment(postId, text, parentId, {
    file_url: upload.file_url,
    file_name: upload.file_name || file.name,
    file_kind: kind,
    file_size: upload.file_size,
    file_width: upload.width ?? null,
    file_height: upload.height ?? null,
  });
}
