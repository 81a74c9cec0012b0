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
    /** As people see them: new words lie over the record until the server has them. */
    rows(): Row[] {
      const list = conversation.list.get();
      const rows = list ? list.order.map((key) => list.byKey.get(key)!) : [];
      return rows.map((row) => (row.opened ? { ...row, ...row.opened.fields } : row));
    },
    /** Looks at the chat until undone. */
    follow: () => followConversation(chatId, true),
  };
}
