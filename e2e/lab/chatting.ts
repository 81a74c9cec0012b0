import { openChat } from "@/stores/chats";
import { conversationOf, followConversation, outbox, type Row } from "@/stores/conversation";
import { startLiveData } from "@/stores/live";

/** A chat that is open, without the window that would show it. */
export function startChatting(chatId: string) {
  openChat.set({ id: chatId, kind: "direct" });
  startLiveData();
  const conversation = conversationOf(chatId);
  return {
    ...conversation,
    outbox,
    rows(): Row[] {
      const list = conversation.list.get();
      return list ? list.order.map((key) => list.byKey.get(key)!) : [];
    },
    /** Looks at the chat until undone. */
    follow: () => followConversation(chatId, true),
  };
}
