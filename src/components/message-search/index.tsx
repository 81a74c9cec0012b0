// Placeholder until the message search is built: the door's names and types stand.
import type { MessageHit } from "@/lib/api/records";

export interface MessageSearch {
  hits: readonly MessageHit[];
  hasMore: boolean;
  loading: boolean;
  error: string | null;
  /** The query is long enough to search. */
  active: boolean;
  more: () => void;
}
export const useMessageSearch = (_query: string, _chatId?: string): MessageSearch => ({
  hits: [],
  hasMore: false,
  loading: false,
  error: null,
  active: false,
  more: () => {},
});
export const MessageSearchHits = (_props: {
  hits: readonly MessageHit[];
  q: string;
  showChat?: boolean;
  onPick: (hit: MessageHit) => void;
  hasMore?: boolean;
  onMore?: () => void;
  loading?: boolean;
}) => null;
export const ChatSearchScreen = (_props: {
  chatId: string;
  onPick: (messageId: string) => void;
  onClose: () => void;
}) => null;
export const setPendingSearchJump = (_chatId: string, _messageId: string): void => {};
export const takePendingSearchJump = (_chatId: string): string | null => null;
