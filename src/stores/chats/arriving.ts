import type { Message } from "@/server/api/records";
import { changeList } from "./changing";
import { withArrived } from "./merging";
import { refreshChats, refreshSoon } from "./refreshing";
import { rememberSealed } from "./sealed";
import { findChat, openChat } from "./state";
import { previewOf } from "./words";

const names = (mention: unknown, userId: string): boolean =>
  typeof mention === "object" && mention !== null && "id" in mention && String(mention.id) === userId;

/**
 * Brings a message that the server has just told of into the list, without asking for the list first. What it can't
 * say, such as that it answers the user, comes with the next one.
 */
export function showArrived(chatId: string, message: Message, ownId: string): void {
  if (!findChat(chatId)) {
    void refreshChats();
    return;
  }
  const preview = previewOf(message);
  const { sender_id } = preview;
  const arrived = {
    chatId,
    preview,
    // a line of the service itself has no sender and isn't counted
    isUnread: sender_id !== "" && sender_id !== ownId && openChat.get()?.id !== chatId,
    isMention: message.mentions?.some((mention) => names(mention, ownId)) ?? false,
  };
  changeList((list) => withArrived(list, arrived));
  const shown = findChat(chatId);
  if (shown?.last_message === preview) rememberSealed([shown]);
  refreshSoon();
}
