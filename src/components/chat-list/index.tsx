// Placeholder until the chat list is built: the door's names and types stand.
import type { Chat, ChatKind } from "@/lib/api/records";

export interface ChatListProps {
  userId: string;
  /** The list without the chats of kind "saved" and "ideabox". */
  chats: readonly Chat[];
  onSelectChat: (chatId: string, title?: string, kind?: ChatKind) => void;
  selectedChatId: string | null;
  onOpenProfile: () => void;
  onChatDeleted: (chatId: string) => void;
  onChatCreated: () => void;
  onLogout: () => void;
  ideabox: { id?: string; unread: number; avatar_url?: string | null } | null;
  onOpenIdeabox?: () => void;
  /** Narrow layouts only. */
  username?: string;
  onRefresh?: () => Promise<void>;
  /** Wide layouts only. */
  savedChatId?: string | null;
  onOpenSaved?: () => void;
  onOpenWall?: () => void;
  wallSelected?: boolean;
  wallNew?: number;
}
export const ChatList = (_props: ChatListProps) => null;
