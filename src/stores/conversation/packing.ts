import type { UploadResult } from "@/server/api/records";
import type { Letter, NewLetter } from "@/stores/outgoing";
import type { Job } from "./jobs";
import { localUrlOf } from "./sending/local-url";
import type { Attachment, Content, Outgoing, Recording, Row } from "./types";

/** What outlives the page of a message that the server may not have yet. */
export interface MessageBody {
  chatId: string;
  message: Omit<Outgoing, "content">;
  /** Without its file, which is stored apart. */
  content: Content | null;
  /** As it is shown, without addresses of this page. Null in a secret chat, of which nothing outlives it. */
  copy: Row | null;
  /** The field in which the copy has its file. */
  shownIn?: "file_url" | "voice_url" | "video_url";
  /** The server's id of the answered message, once it has one. */
  replyToId?: string | null;
  /** The uploaded file, while the message itself isn't on the server yet. */
  file?: UploadResult;
  /** The text was changed after a first try had gone out with the old one. */
  isChanged?: boolean;
}

const withoutFiles = (content: Content): Content | null => {
  if ("recording" in content) return null;
  return "files" in content ? { ...content, files: [] } : content;
};

/** The copy without its file: each change of the copy would clone that again. */
function packCopy(row: Row): Pick<MessageBody, "copy" | "shownIn"> {
  const { source, delivery: _, ...copy } = row;
  const url = localUrlOf(row);
  const shownIn = (["file_url", "voice_url", "video_url"] as const).find(
    (field) => url && row[field] === url,
  );
  if (shownIn) delete copy[shownIn];
  // `unpackMessage` puts file and address back
  const bare = source && ({ ...source, file: null, url: "" } as unknown as Row["source"]);
  return { copy: { ...copy, ...(bare && { source: bare }) }, ...(shownIn && { shownIn }) };
}

/** The letter that `@/stores/outgoing` keeps and sends. */
export function packMessage(
  { conversation, key, message: { content, ...message }, replyToId }: Job,
  row: Row,
  line: string,
): NewLetter<MessageBody> {
  const { chatId, kind } = conversation;
  const isKept = kind.get() !== "secret";
  const body: MessageBody = {
    chatId,
    message,
    content: isKept ? withoutFiles(content) : null,
    copy: null,
    ...(isKept && packCopy(row)),
    ...(!(replyToId instanceof Promise) && { replyToId }),
  };
  return { id: key, line, body, files: isKept && row.source ? [row.source.file] : [] };
}

/** A copy that an earlier page has left, and what it was made of. */
export function unpackMessage({ body, files: [file] }: Letter<MessageBody>): { row: Row; message: Outgoing } {
  const { copy, content, message, shownIn } = body;
  const url = file && URL.createObjectURL(file);
  const source =
    copy?.source && file ? { ...copy.source, file, ...("mode" in copy.source && { url }) } : undefined;
  const row = { ...copy!, ...(shownIn && { [shownIn]: url }), ...(source && { source }) } as Row;
  const unpack = (): Content => {
    if (!content) return { recording: source as Recording };
    return "files" in content && source ? { ...content, files: [source as Attachment] } : content;
  };
  return { row, message: { ...message, content: unpack() } };
}
