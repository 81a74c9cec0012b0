import type { Readable } from "@/platform/store";
import type { Chat, ChatKind } from "@/server/api/records";
import { chatList, findChat, openChat, savedChat, wallState } from "@/stores/chats";

const kindIn = (chat: Chat | null | undefined): ChatKind | undefined =>
  chat ? (chat.kind ?? (chat.is_group ? "group" : "direct")) : undefined;

/** What is said of a chat by whoever opened it, by the list and by its own record. */
function sayings(chatId: string, record: Chat | null): Array<ChatKind | undefined> {
  const open = openChat.get();
  const saved = savedChat.get();
  return [
    kindIn(record),
    kindIn(findChat(chatId)),
    open?.id === chatId ? open.kind : undefined,
    saved?.id === chatId ? "saved" : undefined,
    wallState.get()?.id === chatId ? "wall" : undefined,
  ];
}

/**
 * What a chat is, from the first moment anybody knows. Whoever calls it secret is right: a wrong "direct" would send
 * its words in the clear.
 */
export function followKind(chatId: string, record: Readable<Chat | null>): Readable<ChatKind | null> {
  let known: ChatKind | null = null;
  return {
    get() {
      if (known === "secret") return known;
      const said = sayings(chatId, record.get());
      known = said.includes("secret") ? "secret" : (said.find(Boolean) ?? known);
      return known;
    },
    subscribe(listener) {
      const stops = [record, chatList, openChat, savedChat, wallState].map((store) =>
        store.subscribe(listener),
      );
      return () => {
        for (const stop of stops) stop();
      };
    },
  };
}
