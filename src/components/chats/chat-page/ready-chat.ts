import { startTransition, useEffect, useState } from "react";
import { ChatWindow } from "@/components/conversation/window";
import { after, Cleanup } from "@/platform/cleanup";
import { useStore } from "@/platform/store";
import type { Chat } from "@/server/api/records";
import { chatList, isChatListKnown, isFeed, openChat, sortChats } from "@/stores/chats";
import { withoutSections } from "./titles";

/** The start is over by then. */
const IDLE_AFTER_MS = 300;

/** With something unread one can't tell before the opening where the chat will stand. */
const canStandReady = ({ kind, unread_count }: Chat): boolean =>
  !unread_count && kind !== "secret" && !isFeed(kind);

const findReady = (list: readonly Chat[]): string | undefined =>
  sortChats(withoutSections(list), () => null).find(canStandReady)?.id;

/**
 * The chat whose window is drawn unseen until somebody opens one: with its code and its styles being new, the first
 * opening takes three times as long as all others.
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
