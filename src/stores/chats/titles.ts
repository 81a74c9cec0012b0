import type { Chat, ChatKind, ChatParticipant } from "@/server/api/records";

/** Channels may carry `is_group` too. */
export const isGroup = (chat: Pick<Chat, "kind" | "is_group">): boolean =>
  chat.is_group === true && chat.kind !== "channel";

/** Feeds show posts; every other chat is a conversation. */
export const isFeed = (kind: ChatKind | undefined): boolean => kind === "channel" || kind === "wall";

/** The record of a chat that is shown; servers may leave the saved one out of the list. */
export const recordOf = (
  id: string | undefined,
  list: readonly Chat[],
  saved: Chat | null,
): Chat | undefined => list.find((chat) => chat.id === id) ?? (saved && saved.id === id ? saved : undefined);

/** The other member of a one-to-one chat. */
export function peerOf(chat: Chat | undefined, userId: string): ChatParticipant | null {
  if (!chat || isGroup(chat) || chat.kind === "saved") return null;
  return chat.participants?.find(({ id }) => id !== userId) ?? null;
}

/** A chat's title as a source text; `given` is the name that it was opened with. */
export function titleOf(chat: Chat | undefined, userId: string, given?: string): string {
  if (!chat) return given || "Чат";
  if (chat.kind === "saved") return "Избранное";
  if (isGroup(chat)) return chat.name || "Группа";
  return peerOf(chat, userId)?.username || chat.name || given || "Чат";
}
