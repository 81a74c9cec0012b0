import { useCallback } from "react";
import { ChatWindow } from "@/components/conversation/window";
import { ChannelView } from "@/components/feeds/frame";
import { whenIdle } from "@/platform/cleanup";
import { navigate } from "@/platform/links";
import { useStore } from "@/platform/store";
import type { Chat } from "@/server/api/records";
import { isChatListKnown, isFeed, type OpenChat, refreshChats, wallState } from "@/stores/chats";
import { forgetChat } from "./opening";
import { roarAt } from "./roar";
import { kindOf } from "./titles";

/** Fetches the chat window's code after the list is painted: earlier, it would delay the list. */
export function prefetchWindow(): () => void {
  let stop = () => {};
  const fetchOnce = () => {
    if (!isChatListKnown.get()) return;
    stop();
    requestAnimationFrame(() =>
      whenIdle(1000, 0, async () => {
        await ChatWindow.prefetch();
        await ChannelView.prefetch();
      }),
    );
  };
  stop = isChatListKnown.subscribe(fetchOnce);
  fetchOnce();
  return () => stop();
}

interface ConversationProps {
  open: OpenChat;
  /** Missing until a new chat has reached the list, and for the Wall. */
  chat: Chat | undefined;
  /** False while the window is kept but hidden. */
  isActive?: boolean;
  onBack?: () => void;
}

/** By navigation: the Wall may stand in a section of its own, which has to be left. */
const openChannel = (chatId: string, title: string): void =>
  navigate("/chat", { state: { chatId, kind: "channel", title } });

function forgetDeleted(chatId: string): void {
  // removed from the list first: an open chat would still be marked as read on the server
  forgetChat(chatId);
  void refreshChats();
}

/** The window of one chat: a conversation, or a feed of posts. */
export function Conversation({ open, chat, isActive = true, onBack }: ConversationProps) {
  const kind = useStore(wallState, (wall) => kindOf(open, chat, wall));
  const roar = useCallback((on: boolean) => roarAt(open.id, on), [open.id]);
  if (!isFeed(kind)) {
    return <ChatWindow chatId={open.id} title={open.title} active={isActive} onBack={onBack} onRov={roar} />;
  }
  return (
    <ChannelView
      chatId={open.id}
      isWall={kind === "wall"}
      title={open.title ?? chat?.name}
      active={isActive}
      onBack={onBack}
      onOpenChannel={openChannel}
      onDeleted={() => forgetDeleted(open.id)}
    />
  );
}
