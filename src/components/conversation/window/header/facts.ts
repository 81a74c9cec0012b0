import { lastSeenText } from "@/platform/dates";
import { plural, translate } from "@/platform/i18n";
import { useStore } from "@/platform/store";
import type { Chat, ChatParticipant } from "@/server/api/records";
import { activityText, useChatActivity } from "@/stores/activity";
import { chatList, isGroup, peerOf } from "@/stores/chats";
import { conversationOf, useChat, useOwnId } from "@/stores/conversation";

/** What both headers show of a chat. */
export interface HeaderFacts {
  chat: Chat | undefined;
  peer: ChatParticipant | null;
  group: Chat | null;
  /** A chat of two, which becomes a group when others are added. */
  isDirect: boolean;
  isSaved: boolean;
  isSecret: boolean;
}

export function useHeaderFacts(chatId: string): HeaderFacts {
  const chat = useChat(chatId);
  const kind = useStore(conversationOf(chatId).kind);
  const group = chat && isGroup(chat) ? chat : null;
  return {
    chat,
    peer: peerOf(chat, useOwnId()),
    group,
    isDirect: kind === "direct" && !group,
    isSaved: kind === "saved",
    isSecret: kind === "secret",
  };
}

/** What somebody is typing or recording. Apart from the facts, which would redraw the header with each message. */
export const useActivityLine = (chatId: string, { group }: HeaderFacts): string =>
  activityText(useChatActivity(chatId), group !== null) ?? "";

/** Whether a person is there, or when they were. */
export const presenceOf = ({ is_online, last_seen }: ChatParticipant): string =>
  is_online ? translate("в сети") : lastSeenText(last_seen);

export const isLit = (peer: ChatParticipant): boolean => peer.is_online === true && !peer.is_bot;

export const membersText = ({ participants }: Chat): string => {
  const count = participants?.length;
  return count ? plural(count, "{n} участник", "{n} участника", "{n} участников") : "";
};

/** Chats with sections of their own have marks of their own. */
const hasOwnMark = ({ kind }: Chat): boolean => kind === "saved" || kind === "ideabox";

/** What waits in the chats behind this one. */
export const useOtherUnreadCount = (chatId: string): number =>
  useStore(chatList, (list) =>
    list.reduce(
      (sum, chat) => (chat.id === chatId || hasOwnMark(chat) ? sum : sum + (chat.unread_count ?? 0)),
      0,
    ),
  );
