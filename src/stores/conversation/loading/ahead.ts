import { isFeed, openChat, pressedChat } from "@/stores/chats";
import { conversationOf } from "../conversations";
import { loaderOf } from "./loader";

/** Asks for a chat's first messages at the press that opens it: the answer is on its way while the window is drawn. */
export function askAtOpening(): void {
  const ask = (chatId: string | undefined | null) => {
    if (!chatId) return;
    const { kind, list } = conversationOf(chatId);
    const known = kind.get();
    if (known && !isFeed(known) && !list.get()) void loaderOf(chatId).answer();
  };
  pressedChat.subscribe(() => ask(pressedChat.get()));
  openChat.subscribe(() => ask(openChat.get()?.id));
}
