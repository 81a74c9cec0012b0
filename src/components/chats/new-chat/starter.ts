import type { ChatKind } from "@/server/api/records";

/** What the page does with a chat that was started. */
export interface ChatStarter {
  onSelectChat: (chatId: string, title?: string, kind?: ChatKind) => void;
  onChatCreated: () => void;
}
