import type { Chat, LastMessageSummary, UnreadCounts } from "@/server/api/records";

/** The chat closed last: the server may not have heard yet that it was read. */
export interface RecentlyClosedChat {
  id: string;
  /** When it stops counting, ms since the epoch. */
  until: number;
  /** Time of the newest message that was seen in it, ms since the epoch. */
  lastAt: number;
}

/** A server's time in ms; 0 when it is missing or malformed. */
export const toTimestamp = (time: string | null | undefined): number => Date.parse(time ?? "") || 0;

const isText = (value: unknown): boolean => value == null || typeof value === "string";

/** Whether everything is there, in its form, that the list can't do without. */
function isSound(chat: Chat | null | undefined): boolean {
  if (!chat?.id) return false;
  const { name, last_message: last, participants } = chat;
  const people = participants ?? [];
  return (
    [name, last?.text, last?.cipher].every(isText) &&
    Array.isArray(people) &&
    people.every((person) => person?.id && isText(person.username))
  );
}

/** Without what is damaged: it costs its own row and not the list. */
export const onlyChats = (list: readonly Chat[]): readonly Chat[] =>
  list.every(isSound) ? list : list.filter(isSound);

const withUnread = (chat: Chat, count: number, isMentioned: boolean): Chat =>
  chat.unread_count === count && chat.unread_mention === isMentioned
    ? chat
    : { ...chat, unread_count: count, unread_mention: isMentioned };

export const withoutUnread = (chat: Chat): Chat => withUnread(chat, 0, false);

export interface SeenChats {
  openId: string | undefined;
  closed: RecentlyClosedChat | null;
  now: number;
}

const isSeen = (chat: Chat, { openId, closed, now }: SeenChats): boolean =>
  chat.id === openId ||
  (chat.id === closed?.id && now < closed.until && toTimestamp(chat.last_message_at) <= closed.lastAt);

/** The server's counters, but for what the user has just read; without counters those of the list stay. */
export function applyUnreadCounts(
  list: readonly Chat[],
  counts: UnreadCounts | null,
  seen: SeenChats,
): readonly Chat[] {
  if (!counts) return list;
  const { unread_by_chat: unread, mention_by_chat: mentions } = counts;
  return list.map((chat) =>
    isSeen(chat, seen)
      ? withoutUnread(chat)
      : withUnread(chat, unread?.[chat.id] ?? 0, mentions?.[chat.id] ?? false),
  );
}

/** The chat with the newest message as its window knows it, unless the list knows a newer one. */
function withLatest(chat: Chat, summary: LastMessageSummary | undefined): Chat {
  if (!summary) return chat;
  const isNewerBy = toTimestamp(summary.created_at) - toTimestamp(chat.last_message_at);
  if (isNewerBy < 0) return chat;
  const { text, sender_id, created_at } = summary;
  // Of the old preview only what is about the same message may stay: the tick of an older one would say that
  // this one was read, and its emoji would cover other letters.
  const old = isNewerBy === 0 ? chat.last_message : null;
  const emoji = old?.text?.startsWith(text)
    ? old.emoji?.filter(({ offset, length }) => offset + length <= text.length)
    : undefined;
  return {
    ...chat,
    last_message: {
      text,
      sender_id,
      created_at,
      read: summary.read || (old?.read ?? false),
      ...(emoji?.length && { emoji }),
    },
    last_message_at: created_at,
  };
}

/** Lays what the windows reported over the list. */
export const overlayLatest = (
  list: readonly Chat[],
  summaries: ReadonlyMap<string, LastMessageSummary>,
): readonly Chat[] =>
  summaries.size === 0 ? list : list.map((chat) => withLatest(chat, summaries.get(chat.id)));

/** Pinned chats first, the newest pin on top; then by the newest message. Equals keep their order. */
export function sortChats(list: readonly Chat[]): readonly Chat[] {
  const keys = new Map(
    list.map((chat) => [
      chat,
      { pinnedAt: toTimestamp(chat.pinned_at), at: toTimestamp(chat.last_message_at ?? chat.created_at) },
    ]),
  );
  return [...list].sort((a, b) => {
    const [first, second] = [keys.get(a)!, keys.get(b)!];
    if (first.pinnedAt || second.pinnedAt) return second.pinnedAt - first.pinnedAt;
    return second.at - first.at;
  });
}
