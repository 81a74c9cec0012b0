import type { Readable } from "@/platform/store";
import type { Chat, ChatKind } from "@/server/api/records";
import { chatList, findChat, openChat, savedChat, wallState } from "@/stores/chats";

const kindIn = (chat: Chat | null | undefined): ChatKind | undefined =>
  chat ? (chat.kind ?? (chat.is_group ? "group" : "direct")) : undefined;

/** What the chat's own record, the list and whoever opened the chat say of its kind. */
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
 * What a chat is, as soon as anything tells. If only one source calls it secret, it is: taken for a direct chat, its
 * words would go out unencrypted.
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
