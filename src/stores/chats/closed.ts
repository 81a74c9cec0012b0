import type { RecentlyClosedChat } from "./merging";

/** For this long the server's counters of a closed chat don't count: it may not know yet that it was read. */
const CLOSED_FOR_MS = 8000;

const closed = new Map<string, RecentlyClosedChat>();

/** The chats whose counters the server may not have brought up to date yet. */
export function recentlyClosed(): readonly RecentlyClosedChat[] {
  for (const [id, { until }] of closed) if (until <= Date.now()) closed.delete(id);
  return [...closed.values()];
}

/** `lastAt`: the time of the newest message that was seen in it. */
export const rememberClosed = (id: string, lastAt: number): void =>
  void closed.set(id, { id, lastAt, until: Date.now() + CLOSED_FOR_MS });

/** Until the server has answered its counters don't count, however long that takes; and then for the usual time. */
export function holdClosed(id: string, isAnswered: boolean): void {
  const chat = closed.get(id);
  if (chat)
    closed.set(id, { ...chat, until: isAnswered ? Date.now() + CLOSED_FOR_MS : Number.POSITIVE_INFINITY });
}
