import { chatList, isFeed, openChat, pressedChat, sortChats } from "@/stores/chats";
import { conversationOf } from "../conversations";
import { loaderOf } from "./loader";

/** The chats that are opened most often. */
const MOST_AHEAD = 3;

/** Whether nothing of the chat's messages is in memory yet. */
function isUnknown(chatId: string): boolean {
  const { kind, list } = conversationOf(chatId);
  const known = kind.get();
  return known !== null && !isFeed(known) && !list.get();
}

/** One after another: requests that follow a press would otherwise queue behind them. */
async function readNewestChats(): Promise<void> {
  const conversations = sortChats(chatList.get(), () => null).filter(({ kind }) => !isFeed(kind));
  for (const { id } of conversations.slice(0, MOST_AHEAD)) {
    if (isUnknown(id) && !(await loaderOf(id).readAhead())) return;
  }
}

/**
 * Reads the newest chats' first messages now, and those of any other at the press that opens it: the answer is on its
 * way while the window is drawn.
 */
export function askAtOpening(): void {
  const ask = (chatId: string | undefined | null) => {
    if (chatId && isUnknown(chatId)) void loaderOf(chatId).answer();
  };
  pressedChat.subscribe(() => ask(pressedChat.get()));
  openChat.subscribe(() => ask(openChat.get()?.id));
  void readNewestChats();
}
