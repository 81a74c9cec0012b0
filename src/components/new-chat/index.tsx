// Placeholder until starting chats is built: the door's names and types stand.
import type { Chat, ChatKind, ChatParticipant, PersonHit } from "@/lib/api/records";

export interface ChatStarter {
  onSelectChat: (chatId: string, title?: string, kind?: ChatKind) => void;
  onChatCreated: () => void;
}
/** The button "Новый чат" with its dialog. */
export const NewChatButton = (
  _props: ChatStarter & {
    userId: string;
    username?: string;
    chats: readonly Chat[];
    participantsOf: (chat: Chat) => readonly ChatParticipant[];
    className?: string;
  },
) => null;
/** People found for the list's query who have no direct chat with the user yet. */
export const usePeopleSearch = (
  _query: string,
  _userId: string,
  _chats: readonly Chat[],
): readonly PersonHit[] => [];
/** Opens the direct chat with a person, a new one or the one that is there. */
export const startDirectChat = async (_personId: string, _starter: ChatStarter): Promise<void> => {};
