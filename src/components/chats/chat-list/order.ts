import type { Chat, ChatParticipant } from "@/server/api/records";

export type ChatFilter = "all" | "unread" | "channels";

/** The server's times have one form, so they compare as text; a later one comes first. */
const laterFirst = (a: string, b: string): number => (a === b ? 0 : a < b ? 1 : -1);

/** The Wall, then what is pinned, the newest pin on top, then by the newest message; equals keep their order. */
export function orderChats(
  chats: readonly Chat[],
  pinnedAtOf: (chat: Chat) => string | null | undefined = (chat) => chat.pinned_at,
): Chat[] {
  const keyed = chats.map((chat) => ({
    chat,
    isWall: chat.kind === "wall",
    pinnedAt: pinnedAtOf(chat) || "",
    at: chat.last_message_at || chat.created_at || "",
  }));
  keyed.sort((a, b) => {
    if (a.isWall !== b.isWall) return a.isWall ? -1 : 1;
    if (a.pinnedAt || b.pinnedAt) return laterFirst(a.pinnedAt, b.pinnedAt);
    return laterFirst(a.at, b.at);
  });
  return keyed.map(({ chat }) => chat);
}

export interface ChatQuery {
  filter: ChatFilter;
  /** As it was typed. */
  text: string;
  /** The own name would match every chat. */
  userId: string;
  membersOf: (chat: Chat) => readonly ChatParticipant[];
}

export const normalizeQuery = (text: string): string => text.trim().toLowerCase();

export const isUnread = (chat: Chat): boolean => (chat.unread_count ?? 0) > 0;

export function filterChats(chats: readonly Chat[], { filter, text, userId, membersOf }: ChatQuery): Chat[] {
  const query = normalizeQuery(text);
  const hasQuery = (name: string | undefined) => name?.toLowerCase().includes(query) ?? false;
  return chats.filter((chat) => {
    if (filter === "unread" && !isUnread(chat)) return false;
    if (filter === "channels" && chat.kind !== "channel" && chat.kind !== "wall") return false;
    if (!query || hasQuery(chat.name)) return true;
    return membersOf(chat).some(({ id, username }) => id !== userId && hasQuery(username));
  });
}
