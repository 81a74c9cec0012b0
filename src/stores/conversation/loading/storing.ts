import { after } from "@/platform/cleanup";
import { writeMessages } from "@/server/cache";
import type { Conversation, RowList } from "../types";

/** While many messages arrive, a chat is written to the disk only this often. */
const STORE_EVERY_MS = 1000;

interface Stored {
  list: RowList | null;
  at: number;
  /** Ends a write that a newer list makes needless. */
  stopWaiting: () => void;
}

const writes = new WeakMap<Conversation, Stored>();

/**
 * Keeps the newest messages for the next start: never those of a secret chat, of a chat that isn't known yet, of an
 * older place of the history, and none that was deleted.
 */
export function storeSoon(conversation: Conversation, cursor: string): void {
  const { chatId, kind, list, leaving } = conversation;
  const held = list.get();
  const isOpenKind = kind.get() !== null && kind.get() !== "secret";
  const last = writes.get(conversation);
  if (!held || held.hasNewer || !isOpenKind || last?.list === held) return;
  last?.stopWaiting();
  const gone = leaving.get();
  const write: Stored = { list: last?.list ?? null, at: last?.at ?? 0, stopWaiting: () => {} };
  writes.set(conversation, write);
  // list and cursor belong together: a newer cursor would skip what the list lacks
  const store = () => {
    write.list = held;
    write.at = Date.now();
    const rows = held.order.flatMap((key) => (gone.has(key) ? [] : (held.byKey.get(key) ?? [])));
    void writeMessages(chatId, rows, cursor, held.hasOlder);
  };
  const wait = write.at + STORE_EVERY_MS - Date.now();
  // the first write is at once: the network may be lost as soon as the messages are seen
  if (wait > 0) write.stopWaiting = after(wait, store);
  else store();
}
