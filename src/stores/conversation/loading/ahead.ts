import { chatKindOf, isFeed, openChat } from "@/stores/chats";
import { conversationOf } from "../conversations";
import { loaderOf } from "./loader";

/** Asks for a chat's first messages at the press that opens it: the answer is on its way while the window is drawn. */
export const askAtOpening = (): (() => void) =>
  openChat.subscribe(() => {
    const open = openChat.get();
    if (!open || isFeed(open.kind ?? chatKindOf(open.id))) return;
    const { kind, list } = conversationOf(open.id);
    if (kind.get() && !list.get()) void loaderOf(open.id).answer();
  });
