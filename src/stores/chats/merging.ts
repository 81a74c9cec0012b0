import type { Chat, LastMessagePreview, LastMessageSummary, UnreadCounts } from "@/server/api/records";

/** A chat closed just now: the server may not have heard yet that it was read. */
export interface RecentlyClosedChat {
  id: string;
  /** When it stops counting, ms since the epoch. */
  until: number;
  /** Time of the newest message that was seen in it, ms since the epoch. */
  lastAt: number;
}

/** A server's time in ms; 0 when it is missing or malformed. */
export const toTimestamp = (time: string | null | undefined): number => (time && Date.parse(time)) || 0;

const isText = (value: unknown): boolean => value == null || typeof value === "string";

/** Whether everything is there, in its form, that the list can't do without. */
function isSound(chat: Chat | null | undefined): boolean {
  if (!chat?.id) return false;
  const { name, last_message: last, participants } = chat;
  const people = participants ?? [];
  return (
    isText(name) &&
    isText(last?.text) &&
    isText(last?.cipher) &&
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
  closed: readonly RecentlyClosedChat[];
  now: number;
}

const isSeen = (chat: Chat, { openId, closed, now }: SeenChats): boolean =>
  chat.id === openId ||
  closed.some(
    ({ id, until, lastAt }) => id === chat.id && now < until && toTimestamp(chat.last_message_at) <= lastAt,
  );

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
  const read = summary.read || (old?.read ?? false);
  // the list decrypts such a preview by itself, while the window may not have got to it yet
  if (old?.cipher) return { ...chat, last_message: { ...old, read } };
  const emoji = old?.text?.startsWith(text)
    ? old.emoji?.filter(({ offset, length }) => offset + length <= text.length)
    : undefined;
  return {
    ...chat,
    last_message: { text, sender_id, created_at, read, ...(emoji?.length && { emoji }) },
    last_message_at: created_at,
  };
}

/** Lays what the windows reported over the list. */
export const overlayLatest = (
  list: readonly Chat[],
  summaries: ReadonlyMap<string, LastMessageSummary>,
): readonly Chat[] =>
  summaries.size === 0 ? list : list.map((chat) => withLatest(chat, summaries.get(chat.id)));

export interface ArrivedMessage {
  chatId: string;
  preview: LastMessagePreview & { created_at: string };
  /** It waits to be read: somebody else wrote it, and nobody looks at the chat. */
  isUnread: boolean;
  isMention: boolean;
}

/** The list with a message that the server has just told of; the same one when it holds that message already. */
export function withArrived(list: readonly Chat[], arrived: ArrivedMessage): readonly Chat[] {
  const { chatId, preview, isUnread, isMention } = arrived;
  const at = list.findIndex(({ id }) => id === chatId);
  const chat = list[at];
  if (!chat || toTimestamp(preview.created_at) <= toTimestamp(chat.last_message_at)) return list;
  const next: Chat = {
    ...chat,
    last_message: preview,
    last_message_at: preview.created_at,
    ...(isUnread && {
      unread_count: (chat.unread_count ?? 0) + 1,
      unread_mention: isMention || (chat.unread_mention ?? false),
    }),
  };
  if (chat.pinned_at) return list.with(at, next);
  const others = list.toSpliced(at, 1);
  const place = others.findIndex((other) => !other.pinned_at);
  return others.toSpliced(place < 0 ? others.length : place, 0, next);
}

/**
 * The Wall, then what is pinned, the newest pin on top, then by the newest message. Equals keep their order.
 * `pinnedAtOf` may know of pins that the records don't hold yet.
 */
export function sortChats(
  list: readonly Chat[],
  pinnedAtOf: (chat: Chat) => string | null | undefined = (chat) => chat.pinned_at,
): readonly Chat[] {
  const keyed = list.map((chat) => ({
    chat,
    isWall: chat.kind === "wall",
    pinnedAt: toTimestamp(pinnedAtOf(chat)),
    at: toTimestamp(chat.last_message_at || chat.created_at),
  }));
  keyed.sort(
    (a, b) =>
      Number(b.isWall) - Number(a.isWall) || b.pinnedAt - a.pinnedAt || (a.pinnedAt ? 0 : b.at - a.at),
  );
  return keyed.map(({ chat }) => chat);
}
