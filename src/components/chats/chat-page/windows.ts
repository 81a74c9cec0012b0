import type { Chat } from "@/server/api/records";
import { type OpenChat, sortChats } from "@/stores/chats";

/** A conversation's window on a wide screen. It keeps its key, and with it its place in the page, while it stands. */
export interface StandingWindow {
  key: number;
  open: OpenChat;
}

/**
 * The windows once another chat is open: it takes the one that stands ready for it, unless there is something unread,
 * which only a new window shows from its beginning. The others stay until there is time to take them down.
 */
export function withOpened(
  windows: readonly StandingWindow[],
  open: OpenChat,
  hasUnread: boolean,
): readonly StandingWindow[] {
  const ready = windows.find(({ open: { id } }) => id === open.id);
  if (ready && !hasUnread) return windows.map((each) => (each === ready ? { key: ready.key, open } : each));
  const key = 1 + Math.max(0, ...windows.map((each) => each.key));
  return [...windows.filter((each) => each !== ready), { key, open }];
}

/** The open chat's window and that of the chat that is likely to be next. */
export function withReady(
  windows: readonly StandingWindow[],
  openId: string | undefined,
  readyId: string | undefined,
): readonly StandingWindow[] {
  const kept = windows.filter(({ open: { id } }) => id === openId || id === readyId);
  if (readyId === undefined || kept.some(({ open: { id } }) => id === readyId)) {
    return kept.length === windows.length ? windows : kept;
  }
  return withOpened(kept, { id: readyId }, false);
}

/** Those that can be drawn before anybody asks for them: what others may see or hear of begins with the opening. */
const CALM_KINDS: ReadonlySet<Chat["kind"]> = new Set<Chat["kind"]>(["direct", "group", undefined]);

/** The newest chat without unread messages besides the open one. */
export const findNext = (chats: readonly Chat[], openId: string | undefined): Chat | undefined =>
  sortChats(chats, () => null).find(
    ({ id, kind, unread_count }) => id !== openId && !unread_count && CALM_KINDS.has(kind),
  );
