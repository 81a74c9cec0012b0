import { ChatWindow } from "@/components/conversation/window";
import { useT } from "@/platform/i18n";
import { useStore } from "@/platform/store";
import type { Chat } from "@/server/api/records";
import { type OpenChat, onLatest, refreshChats, unreadAtOpen } from "@/stores/chats";
import { roarAt } from "./roar";
import { isGroup, peerOf, titleOf } from "./titles";

/** What every pane of the page knows. */
export interface PaneSurroundings {
  userId: string;
  /** The list without the chats that have sections of their own. */
  chats: readonly Chat[];
  savedChatId: string | null;
}

interface ConversationProps extends PaneSurroundings {
  open: OpenChat;
  /** Missing until a new chat has reached the list, and for the Wall. */
  chat: Chat | undefined;
  /** False while the window is kept but hidden. */
  isActive?: boolean;
  onBack?: () => void;
}

/** One chat's window, told everything that follows from its record. */
export function Conversation({ open, chat, isActive = true, ...rest }: ConversationProps) {
  const t = useT();
  const unread = useStore(unreadAtOpen);
  const { userId } = rest;
  return (
    <ChatWindow
      {...rest}
      chatId={open.id}
      title={t(titleOf(chat, userId, open.title))}
      peer={peerOf(chat, userId)}
      group={chat && isGroup(chat) ? chat : null}
      saved={(open.kind ?? chat?.kind) === "saved"}
      active={isActive}
      unreadAtOpen={isActive ? unread : 0}
      onGroupUpdated={refreshChats}
      onRov={(on) => roarAt(open.id, on)}
      onLatest={onLatest}
    />
  );
}
