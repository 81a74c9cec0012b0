import type { Chat } from "@/server/api/records";
import { type OpenChat, toTimestamp } from "@/stores/chats";
import { isFeed } from "./titles";

/** A window that is on the page, seen or not. Its key is its place there. */
export interface StandingWindow {
  key: number;
  open: OpenChat;
  /** So many unread messages it begins with, and nobody has seen them yet. */
  unread: number;
}

/** Never used twice: React would take the next window for the last one. */
let lastKey = 0;

/** The windows with one more, unless the chat has one that begins as it should. */
export function withWindow(
  windows: readonly StandingWindow[],
  open: OpenChat,
  unread: number,
): readonly StandingWindow[] {
  const known = windows.find((each) => each.open.id === open.id);
  if (known?.unread === unread) return windows;
  lastKey += 1;
  return [...windows.filter((each) => each !== known), { key: lastKey, open, unread }];
}

/** The newest chat without unread messages. Secret ones are read when somebody opens them. */
export function findNext(chats: readonly Chat[]): Chat | undefined {
  let [next, newestAt] = [undefined as Chat | undefined, 0];
  for (const chat of chats) {
    const { kind, unread_count } = chat;
    if (unread_count || kind === "secret" || isFeed(kind)) continue;
    const at = toTimestamp(chat.last_message_at);
    if (!next || at > newestAt) [next, newestAt] = [chat, at];
  }
  return next;
}
