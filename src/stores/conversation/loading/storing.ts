import { after } from "@/platform/cleanup";
import { writeMessages } from "@/server/cache";
import type { Conversation, RowList } from "../types";

/** Under a rain of messages the disk needn't hear of each. */
const STORE_DELAY_MS = 1000;

const waiting = new Map<Conversation, () => void>();
const stored = new WeakMap<Conversation, RowList>();

/**
 * Keeps the newest messages for the next start: never those of a secret chat, of a chat that isn't known yet, of an
 * older place of the history, and none that was deleted.
 */
export function storeSoon(conversation: Conversation, cursor: string): void {
  const { chatId, kind, list, leaving } = conversation;
  const held = list.get();
  const isOpenKind = kind.get() !== null && kind.get() !== "secret";
  if (!held || held.hasNewer || !isOpenKind || stored.get(conversation) === held) return;
  waiting.get(conversation)?.();
  // list and cursor belong together: a newer cursor would skip what the list lacks
  const gone = leaving.get();
  const store = () => {
    waiting.delete(conversation);
    stored.set(conversation, held);
    const rows = held.order.flatMap((key) => (gone.has(key) ? [] : (held.byKey[key] ?? [])));
    void writeMessages(chatId, rows, cursor, held.hasOlder);
  };
  waiting.set(conversation, after(STORE_DELAY_MS, store));
}
