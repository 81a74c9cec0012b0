import { after } from "@/platform/cleanup";
import { on } from "@/platform/events";
import { createStore } from "@/platform/store";
import { firstApi as api } from "@/server/api";
import { dismissChatNotifications } from "@/stores/notify";
import { patchChats } from "./changing";
import { type RecentlyClosedChat, toTimestamp, withoutUnread } from "./merging";
import { latestReportOf, latestSummaries } from "./reports";
import { findChat, openChat, wallState } from "./state";

/** For this long the server's counters of a closed chat don't count: it may not know yet that it was read. */
const CLOSED_FOR_MS = 8000;

/** The open chat's own requests and its first frame go first. */
const DRAWN_AFTER_MS = 100;
/** The frame that shows the next chat goes first. */
const CLOSED_AFTER_MS = 40;

/** How many messages of the open chat were unread when it opened; opening it has set its counter to 0. */
export const unreadAtOpen = createStore(0);

let closed: RecentlyClosedChat | null = null;
export const recentlyClosed = (): RecentlyClosedChat | null => closed;

const markRead = (chatId: string): void => void api.markChatAsRead(chatId).catch(() => {});

function readOpened(chatId: string): void {
  dismissChatNotifications([chatId]);
  patchChats((chat) => (chat.id === chatId ? withoutUnread(chat) : chat));
}

function rememberClosed(chatId: string): void {
  const lastAt = Math.max(
    toTimestamp(findChat(chatId)?.last_message_at),
    toTimestamp(latestReportOf(chatId)),
  );
  closed = { id: chatId, until: Date.now() + CLOSED_FOR_MS, lastAt };
}

/** Marks a closed chat as read, unless a message has come since it closed: nobody has seen that one. */
function tellClosed(chatId: string): void {
  const lastSeen = latestSummaries().get(chatId)?.id;
  let hasNews = false;
  const stopListening = on("velk:ping", ({ chat_id, message }) => {
    if (message && String(chat_id) === chatId) hasNews = true;
  });
  after(CLOSED_AFTER_MS, () => {
    stopListening();
    if (!hasNews) markRead(chatId);
    else if (lastSeen) api.markMessageAsRead(lastSeen).catch(() => {});
  });
}

let shownId: string | null = null;
let stopTelling = () => {};

openChat.subscribe(() => {
  const nextId = openChat.get()?.id ?? null;
  if (nextId === shownId) return;
  const previousId = shownId;
  shownId = nextId;
  unreadAtOpen.set((nextId && findChat(nextId)?.unread_count) || 0);
  // sent after the chat has closed, it would also mark later messages as read
  stopTelling();
  if (previousId) {
    rememberClosed(previousId);
    // a chat that was deleted closes too
    if (findChat(previousId) || wallState.get()?.id === previousId) tellClosed(previousId);
  }
  if (nextId) {
    readOpened(nextId);
    stopTelling = after(DRAWN_AFTER_MS, () => markRead(nextId));
  }
});
