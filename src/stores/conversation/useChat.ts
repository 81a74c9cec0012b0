import { useStore } from "@/platform/store";
import type { Chat } from "@/server/api/records";
import { chatList, recordOf, savedChat } from "@/stores/chats";
import { ownProfile } from "@/stores/profile";
import { conversationOf } from "./conversations";

/** The chat as the list knows it, which live events keep current; else as it described itself. */
export function useChat(chatId: string): Chat | undefined {
  const saved = useStore(savedChat);
  const listed = useStore(chatList, (list) => recordOf(chatId, list, saved));
  const own = useStore(conversationOf(chatId).record);
  return listed ?? own ?? undefined;
}

/** With its wallpapers of now: a change refreshes the chat's own record, the list hears of it later. */
export function useFreshChat(chatId: string): Chat | undefined {
  const listed = useChat(chatId);
  return useStore(conversationOf(chatId).record) ?? listed;
}

export const useOwnId = (): string => useStore(ownProfile, (profile) => profile?.id ?? "");
