import type { Chat } from "@/server/api/records";

export type Change = Partial<Pick<Chat, "pinned_at" | "muted" | "muted_until">>;

/** What the user changed with the server's consent, and the newest refresh that had begun by then. */
const agreed = new Map<string, { change: Change; refresh: number }>();

export const rememberAgreed = (chatId: string, change: Change, refresh: number): void =>
  void agreed.set(chatId, { change: { ...agreed.get(chatId)?.change, ...change }, refresh });

/** A refresh that began before the server agreed may bring the old state; a later one knows better. */
export function withAgreed(list: readonly Chat[], refresh: number): readonly Chat[] {
  for (const [chatId, { refresh: known }] of agreed) if (known < refresh) agreed.delete(chatId);
  if (agreed.size === 0) return list;
  return list.map((chat) => {
    const known = agreed.get(chat.id);
    return known ? { ...chat, ...known.change } : chat;
  });
}
