import { after } from "@/platform/cleanup";
import { on } from "@/platform/events";
import { createStore } from "@/platform/store";
import { firstApi as api } from "@/server/api";
import { isRefusedForGood } from "@/server/http";
import { dismissChatNotifications } from "@/stores/notify";
import { patchChats } from "./changing";
import { holdClosed, rememberClosed } from "./closed";
import { watchLooks } from "./looking";
import { withoutUnread } from "./merging";
import { refreshChats } from "./refreshing";
import { findChat, openChat, wallState } from "./state";

/** The open chat's own requests and its first frame go first. */
const DRAWN_AFTER_MS = 100;
/** The frame that shows the next chat goes first. */
const CLOSED_AFTER_MS = 40;

/** How many messages of the open chat were unread when it opened; opening it has set its counter to 0. */
export const unreadAtOpen = createStore(0);

/** By chat, the newest message seen, until the server has heard of it. */
const untold = new Map<string, string>();

const markRead = (chatId: string): void => void api.markChatAsRead(chatId).catch(() => {});

function readOpened(chatId: string): void {
  dismissChatNotifications([chatId]);
  patchChats((chat) => (chat.id === chatId ? withoutUnread(chat) : chat));
}

/**
 * Tells the server what was seen in a closed chat. Without a connection it hears of that with the next one: not that
 * the whole chat was read, since more may have come by then.
 */
async function tellSeen(chatId: string, messageId: string | undefined, isAll: boolean): Promise<void> {
  if (messageId) untold.set(chatId, messageId);
  holdClosed(chatId, false);
  try {
    if (isAll) await api.markChatAsRead(chatId);
    else if (messageId) await api.markMessageAsRead(messageId);
  } catch (error) {
    if (messageId && !isRefusedForGood(error)) return;
  }
  if (untold.get(chatId) === messageId) untold.delete(chatId);
  holdClosed(chatId, true);
}

on("velk:socket-open", () => {
  for (const [chatId, messageId] of untold) void tellSeen(chatId, messageId, false);
});

/** Marks a closed chat as read, but for messages that came since, or while the user was elsewhere: nobody saw them. */
function tellClosed(chatId: string, messageId: string | undefined, mayHaveMore: boolean): void {
  let hasNews = mayHaveMore;
  const stopListening = on("velk:ping", ({ chat_id, message }) => {
    if (message && String(chat_id) === chatId) hasNews = true;
  });
  after(CLOSED_AFTER_MS, () => {
    stopListening();
    void tellSeen(chatId, messageId, !hasNews);
    // as long as the chat was open it counted nothing
    if (mayHaveMore) void refreshChats();
  });
}

let shown: ReturnType<typeof watchLooks> | null = null;
let stopTelling = () => {};

openChat.subscribe(() => {
  const nextId = openChat.get()?.id ?? null;
  if (nextId === (shown?.chatId ?? null)) return;
  const previous = shown;
  shown = nextId === null ? null : watchLooks(nextId);
  unreadAtOpen.set((nextId && findChat(nextId)?.unread_count) || 0);
  // sent after the chat has closed, it would also mark later messages as read
  stopTelling();
  if (previous) {
    const { chatId } = previous;
    const { lastSeen, mayHaveMore } = previous.look();
    previous.stop();
    rememberClosed(chatId, lastSeen.at);
    // a chat that was deleted closes too
    if (findChat(chatId) || wallState.get()?.id === chatId) tellClosed(chatId, lastSeen.id, mayHaveMore);
  }
  if (nextId) {
    readOpened(nextId);
    stopTelling = after(DRAWN_AFTER_MS, () => markRead(nextId));
  }
});
