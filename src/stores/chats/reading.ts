import { after } from "@/platform/cleanup";
import { on } from "@/platform/events";
import { createStore } from "@/platform/store";
import { firstApi as api } from "@/server/api";
import { dismissChatNotifications } from "@/stores/notify";
import { patchChats } from "./changing";
import { type RecentlyClosedChat, toTimestamp, withoutUnread } from "./merging";
import { latestReportOf, latestSummaries } from "./reports";
import { findChat, openChat, wallState } from "./state";

/** The server may need so long to hear that a chat was read; its older counters don't count meanwhile. */
const CLOSED_FOR_MS = 8000;

/** What opens is loaded and drawn first: beginning other requests takes its time too. */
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

/** Only what stood there when it closed: of what comes before the server is told, nobody has read anything. */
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
  // told after the chat is closed, it would call read what comes later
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
