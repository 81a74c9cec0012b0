import type { CallOptions } from "@/server/api";
import type { Message } from "@/server/api/records";
import type { Content, Outgoing, Row } from "../types";

/** One message on its way. */
export interface Parcel {
  chatId: string;
  /** The copy that is shown: its key is the message's `client_id`, and what it shows is what is sent. */
  copy: Row;
  message: Outgoing;
  /** The server's id of what is answered. */
  replyToId: string | null;
  /** For the call that posts it: api.sendMessage.with(options)(…). */
  options: CallOptions;
}

/** How one kind of content is sent. The outbox does the rest: waiting, settling, failing. */
export interface Courier<Kind extends Content = Content> {
  /** What the copies show meanwhile; each of them becomes a message of its own. */
  draw: (content: Kind) => Array<Partial<Row>>;
  post: (parcel: Parcel) => Promise<Partial<Message>>;
  /** One after another: two quick texts must not change places. */
  isInTurn: boolean;
  /** A text goes back to where it was written; everything else stays with "Повторить". */
  isGivenBack: boolean;
}
