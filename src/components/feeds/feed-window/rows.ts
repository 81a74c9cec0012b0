import type { LastMessageSummary, Message } from "@/server/api/records";
import { wordForContent } from "@/stores/chats";

/** A message as the window holds it. */
export interface Row extends Message {
  /** On its way to the server. */
  pending?: boolean;
  /** Names the row before and after the server has given it an id. */
  _key?: string;
}

const byTime = (a: Row, b: Row): number =>
  Number(a.pending ?? false) - Number(b.pending ?? false) || (a.created_at < b.created_at ? -1 : 1);

export const authorOf = ({ sender, sender_id }: Row): string | undefined => sender?.id ?? sender_id;

/**
 * Folds in what the server tells. Its copy of a message that is still being sent takes that row's place: the answer
 * to the sending may come later, or never.
 */
export function mergeRows(
  rows: readonly Row[],
  fetched: readonly Message[],
  deleted: readonly string[] = [],
) {
  const byId = new Map(rows.map((row) => [row.id, row]));
  for (const id of deleted) byId.delete(id);
  for (const message of fetched) {
    const isSame = (row: Row) =>
      row.pending && row.content === message.content && authorOf(row) === authorOf(message);
    const held = byId.get(message.id) ?? [...byId.values()].find(isSame);
    if (held) byId.delete(held.id);
    byId.set(message.id, { ...held, ...message, pending: false });
  }
  return [...byId.values()].sort(byTime);
}

/** The server has answered a sending: its record replaces the row, unless a sync has brought it already. */
export function settleRow(rows: readonly Row[], key: string, sent: Message): readonly Row[] {
  const rest = rows.filter(({ id }) => id !== key);
  return rest.some(({ id }) => id === sent.id) ? rest : [...rest, { ...sent, _key: key }].sort(byTime);
}

export const wordFor = (message: Message): string => wordForContent(message) ?? "Сообщение";

export const isReadByOthers = (row: Row, userId: string): boolean =>
  row.is_read === true || row.read_by?.some(({ id }) => id !== userId) === true;

export function summaryOf(row: Row, userId: string): LastMessageSummary {
  const sender_id = authorOf(row) ?? "";
  const text = (row.geo_lat == null && row.content?.trim().slice(0, 120)) || wordFor(row);
  const read = sender_id !== userId || isReadByOthers(row, userId);
  return { id: row.id, text, sender_id, created_at: row.created_at, read };
}
