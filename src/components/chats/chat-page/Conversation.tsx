import { useCallback } from "react";
import { ChatWindow } from "@/components/conversation/window";
import { FeedWindow } from "@/components/feeds/feed-window";
import { after } from "@/platform/cleanup";
import { useT } from "@/platform/i18n";
import { useStore } from "@/platform/store";
import type { Chat } from "@/server/api/records";
import {
  isChatListKnown,
  type OpenChat,
  onLatest,
  refreshChats,
  unreadAtOpen,
  wallState,
} from "@/stores/chats";
import { roarAt } from "./roar";
import { isFeed, kindOf, titleOf } from "./titles";

/** Fetches the window's code once the list is painted: before, it would hold up what people came to see. */
export function prefetchWindow(): () => void {
  let stop = () => {};
  const fetchOnce = () => {
    if (!isChatListKnown.get()) return;
    stop();
    requestAnimationFrame(() => after(0, () => void ChatWindow.prefetch()));
  };
  stop = isChatListKnown.subscribe(fetchOnce);
  fetchOnce();
  return () => stop();
}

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

/** The window of one chat: a conversation, or a feed of posts. */
export function Conversation({ open, chat, isActive = true, onBack, ...rest }: ConversationProps) {
  const t = useT();
  const unread = useStore(unreadAtOpen);
  const kind = useStore(wallState, (wall) => kindOf(open, chat, wall));
  const roar = useCallback((on: boolean) => roarAt(open.id, on), [open.id]);
  if (!isFeed(kind)) {
    return <ChatWindow chatId={open.id} title={open.title} active={isActive} onBack={onBack} onRov={roar} />;
  }
  return (
    <FeedWindow
      {...rest}
      chatId={open.id}
      title={t(titleOf(chat, rest.userId, open.title))}
      peer={null}
      group={null}
      active={isActive}
      unreadAtOpen={isActive ? unread : 0}
      onBack={onBack}
      onGroupUpdated={refreshChats}
      onLatest={onLatest}
    />
  );
}
