import type { CallOptions } from "@/server/api";
import type { Message, UploadResult } from "@/server/api/records";
import type { ProgressCallback } from "@/server/http";
import type { Content, Outgoing, Row } from "../types";

/** One message on its way. */
export interface Parcel {
  chatId: string;
  /** The copy that is shown: its key is the message's `client_id`, and what it shows is what is sent. */
  copy: Row;
  message: Outgoing;
  /** The server's id of what is answered. */
  replyToId: string | null;
  /** What `upload` gave. */
  file?: UploadResult;
  /** For the call that posts it: api.sendMessage.with(options)(…). */
  options: CallOptions;
}

/** How one kind of content is sent. The outbox does the rest: waiting, settling, failing. */
export interface Courier<Kind extends Content = Content> {
  /** What the copies show meanwhile; each of them becomes a message of its own. */
  draw: (content: Kind, chatId: string) => Array<Partial<Row>>;
  /**
   * Brings the copy's file to the server before the message is posted. The copies of one send go up one after another;
   * a try that failed later on doesn't repeat it.
   */
  upload?: (copy: Row, onProgress: ProgressCallback, signal: AbortSignal) => Promise<UploadResult>;
  post: (parcel: Parcel) => Promise<Partial<Message>>;
  /** Messages wait for those sent before: two quick texts must not change places. */
  isInTurn: boolean;
  /** After a refusal the words go back into the text field and the row goes; else the row stays, with "Повторить". */
  isGivenBack: boolean;
  /** What the user is told of a failure; the reason is empty when nobody knows it. */
  complain?: (reason: string) => string;
}
