import { after } from "@/platform/cleanup";
import type { Message } from "@/server/api/records";
import { changeList } from "./changing";
import { type ArrivedMessage, withArrived } from "./merging";
import { refreshChats, refreshSoon } from "./refreshing";
import { rememberSealed } from "./sealed";
import { findChat, openChat } from "./state";
import { previewOf } from "./words";

/** The first message shows at once, later ones together after this time: each change draws the whole list anew. */
const TOGETHER_MS = 100;

interface Arrival {
  chatId: string;
  message: Message;
  ownId: string;
}

let waiting: Arrival[] = [];
let isPausing = false;

const names = (mention: unknown, userId: string): boolean =>
  typeof mention === "object" && mention !== null && "id" in mention && String(mention.id) === userId;

function readArrival({ chatId, message, ownId }: Arrival): ArrivedMessage {
  const preview = previewOf(message, ownId);
  const { sender_id } = preview;
  return {
    chatId,
    preview,
    // a line of the service itself has no sender and isn't counted
    isUnread: sender_id !== "" && sender_id !== ownId && openChat.get()?.id !== chatId,
    isMention: message.mentions?.some((mention) => names(mention, ownId)) ?? false,
  };
}

function showWaiting(): void {
  isPausing = waiting.length > 0;
  if (!isPausing) return;
  const arrived = waiting.map(readArrival);
  waiting = [];
  changeList((list) => arrived.reduce(withArrived, list));
  for (const { chatId, preview } of arrived) {
    const chat = findChat(chatId);
    if (chat?.last_message === preview) rememberSealed([chat]);
  }
  after(TOGETHER_MS, showWaiting);
}

/**
 * Puts a message that has just arrived into the list, without asking the server for the list first. What its event
 * doesn't say, such as that it answers the user, comes with the next refresh.
 */
export function showArrived(chatId: string, message: Message, ownId: string): void {
  if (!findChat(chatId)) {
    void refreshChats();
    return;
  }
  waiting.push({ chatId, message, ownId });
  if (!isPausing) showWaiting();
  refreshSoon();
}
