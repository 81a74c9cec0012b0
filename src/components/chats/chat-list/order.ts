/*
 * Narrows the chat list to what the chosen filter and the typed text both let through, in the
 * order given. Members are looked up only for a chat that passed the filter and whose own name
 * didn't match.
 */
import type { Chat, ChatParticipant } from "@/server/api/records";

export type ChatFilter = "all" | "unread" | "channels";

export interface ChatQuery {
  filter: ChatFilter;
  /** The query as typed. */
  text: string;
  /** Leaves out the user's own name, which would match every chat. */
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
    // A query of spaces alone is empty after trimming and keeps whatever the filter let through.
    if (!query || hasQuery(chat.name)) return true;
    return membersOf(chat).some(({ id, username }) => id !== userId && hasQuery(username));
  });
}
