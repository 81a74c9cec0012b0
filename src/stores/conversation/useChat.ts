import { keepIdentity } from "@/platform/identity";
import { useStore } from "@/platform/store";
import type { Chat } from "@/server/api/records";
import { chatList, recordOf, savedChat } from "@/stores/chats";
import { ownProfile } from "@/stores/profile";
import { conversationOf } from "./conversations";
import type { Conversation } from "./types";

/** A chat without what each message changes: else its whole window would be drawn anew for every one. */
type CalmChat = Omit<
  Chat,
  "last_message" | "last_message_at" | "unread_count" | "unread_mention" | "updated_at"
>;

const calmed = new WeakMap<Conversation, { chat: Chat; calm: CalmChat }>();

function calmOf(conversation: Conversation, chat: Chat): CalmChat {
  const held = calmed.get(conversation);
  if (held?.chat === chat) return held.calm;
  const { last_message, last_message_at, unread_count, unread_mention, updated_at, ...rest } = chat;
  const calm = held ? keepIdentity<CalmChat>(held.calm, rest) : rest;
  calmed.set(conversation, { chat, calm });
  return calm;
}

/** The chat as the list has it, kept current by live events; for a chat that isn't listed its own record. */
export function useChat(chatId: string): CalmChat | undefined {
  const conversation = conversationOf(chatId);
  const saved = useStore(savedChat);
  const listed = useStore(chatList, (list) => {
    const chat = recordOf(chatId, list, saved);
    return chat && calmOf(conversation, chat);
  });
  const own = useStore(conversation.record);
  return listed ?? own ?? undefined;
}

/** The chat by its own record first: a changed wallpaper is there before the list has it. */
export function useFreshChat(chatId: string): CalmChat | undefined {
  const listed = useChat(chatId);
  return useStore(conversationOf(chatId).record) ?? listed;
}

export const useOwnId = (): string => useStore(ownProfile, (profile) => profile?.id ?? "");
