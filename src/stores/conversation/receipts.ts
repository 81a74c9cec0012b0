import type { Message, MessageSender, ReadReceipt } from "@/server/api/records";
import { ownProfile } from "@/stores/profile";
import { authorOf, isReadByOthers } from "./previews";
import type { Row } from "./types";

/** How far others have read. Kept to be laid over answers that were under way when somebody read. */
export class Receipts {
  #last: { reader: Pick<MessageSender, "id"> & { read_at: string }; at: number } | null = null;

  /** False for the user's own reading, which marks no message. */
  note({ reader_id, read_at }: ReadReceipt): boolean {
    if (String(reader_id) === ownProfile.get()?.id) return false;
    this.#last = { reader: { id: String(reader_id), read_at }, at: Date.parse(read_at) || Date.now() };
    return true;
  }

  /** Marks an own message as read if it was sent before the last reading. */
  mark = <T extends Message | Row>(message: T): T => {
    const isMeant =
      this.#last &&
      !("delivery" in message && message.delivery) &&
      authorOf(message) === ownProfile.get()?.id &&
      !isReadByOthers(message) &&
      Date.parse(message.created_at) <= this.#last.at;
    return isMeant ? { ...message, read_by: [...(message.read_by ?? []), this.#last!.reader] } : message;
  };
}
