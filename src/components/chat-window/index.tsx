// Placeholder until the conversation pane is built: the door's names and types stand.
import type { Chat, ChatParticipant, LastMessageSummary } from "@/lib/api/records";

export interface ChatWindowProps {
  chatId: string;
  userId: string;
  title: string;
  /** The other member of a one-to-one chat. */
  peer: ChatParticipant | null;
  group: Chat | null;
  saved?: boolean;
  chats: readonly Chat[];
  savedChatId?: string | null;
  /** False while the window is kept mounted but hidden. */
  active?: boolean;
  unreadAtOpen: number;
  onBack?: () => void;
  onCall?: () => void;
  onGroupUpdated?: () => void;
  onRov?: (on: boolean) => void;
  onLatest: (chatId: string, summary: LastMessageSummary) => void;
}
export const ChatWindow = (_props: ChatWindowProps) => null;
