/** Texts that wait for their time, chat by chat. The server sends them; the client only lists and changes them. */
import { useEffect } from "react";
import { startAfterPaint } from "@/platform/after-paint";
import { useStore } from "@/platform/store";
import type { ScheduledMessage } from "@/server/api/records";
import { conversationOf } from "@/stores/conversation";
import { ScheduledList } from "./ScheduledList";

const lists = new Map<string, ScheduledList>();

export function scheduledIn(chatId: string): ScheduledList {
  const list = lists.get(chatId) ?? new ScheduledList(chatId);
  lists.set(chatId, list);
  return list;
}

/** What waits in a chat, the next one first; kept up to date while somebody looks at it. */
export function useScheduled(chatId: string): readonly ScheduledMessage[] {
  // not for secret chats, nor while the chat's kind is unknown: it may be secret
  const isOpen = useStore(conversationOf(chatId).kind, (kind) => kind !== null && kind !== "secret");
  useEffect(
    () => (isOpen ? startAfterPaint(() => scheduledIn(chatId).follow()) : undefined),
    [chatId, isOpen],
  );
  return useStore(scheduledIn(chatId).items);
}
