import { startTransition, useEffect, useState } from "react";
import { ChatWindow } from "@/components/conversation/window";
import { after, Cleanup } from "@/platform/cleanup";
import { useStore } from "@/platform/store";
import type { Chat } from "@/server/api/records";
import { chatList, isChatListKnown, isFeed, openChat, sortChats } from "@/stores/chats";
import { withoutSections } from "./titles";

/** By then the start is over, and this doesn't delay it. */
const IDLE_AFTER_MS = 300;

/** Not with unread messages: where such a chat opens is known only then. */
const canStandReady = ({ kind, unread_count }: Chat): boolean =>
  !unread_count && kind !== "secret" && !isFeed(kind);

const findReady = (list: readonly Chat[]): string | undefined =>
  sortChats(withoutSections(list), () => null).find(canStandReady)?.id;

/**
 * The chat whose window is drawn unseen until one is opened: the very first window takes three times as long, its code
 * and styles being new.
 */
export function useReadyChat(): string | undefined {
  const [isWanted, setWanted] = useState(false);
  const isKnown = useStore(isChatListKnown);
  useEffect(() => {
    if (!isKnown) return;
    const cleanup = new Cleanup();
    const begin = async () => {
      if ((await ChatWindow.prefetch()) && !openChat.get()) startTransition(() => setWanted(true));
    };
    cleanup.add(after(IDLE_AFTER_MS, () => void begin()));
    cleanup.add(openChat.subscribe(() => setWanted(false)));
    return () => cleanup.run();
  }, [isKnown]);
  return useStore(chatList, (list) => (isWanted ? findReady(list) : undefined));
}
