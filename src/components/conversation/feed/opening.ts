import type { WindowState } from "@/components/conversation/state";
import { readFeedPosition } from "@/platform/reading";
import { findChat, openChat, unreadAtOpen } from "@/stores/chats";
import { type RowList, writtenSince } from "@/stores/conversation";
import type { DrawnRows } from "./DrawnRows";
import { findFirstUnread } from "./unread";

export const positionKey = (chatId: string): string => `chat:${chatId}`;

const UNREAD_TOP_PX = 8;
/** How far one looks for a place before the chat just opens at its end. */
const MOST_PAGES = { saved: 3, unread: 10 };

/** A row that is to stand so far below whatever covers the feed's top. */
export interface Spot {
  row: string;
  offset: number;
  /** Key of the first unread message. */
  unread?: string;
}

/** Whether the list ends with the message that the chat list knows as the last. */
function isCurrent(chatId: string, list: RowList): boolean {
  const last = findChat(chatId)?.last_message?.created_at;
  const newest = list.order.findLast((key) => !list.byKey.get(key)!.delivery);
  return last !== undefined && newest !== undefined && list.byKey.get(newest)!.created_at === last;
}

/** Where a chat opens: where one stopped reading, else at the first unread message, else at the end. */
export class Opening {
  readonly #saved;
  readonly #unread;
  /** Keys of the first messages from others in the pages that came. */
  readonly #edges = new Set<string>();

  constructor(
    private readonly state: WindowState,
    private readonly rows: DrawnRows,
  ) {
    const { chatId } = state;
    const saved = readFeedPosition(positionKey(chatId));
    this.#saved = saved && !saved.bottom && saved.id ? saved : null;
    this.#unread = openChat.get()?.id === chatId ? unreadAtOpen.get() : 0;
  }

  /** null while it can't be told; after the server's answer it always can. */
  find(isAnswered: boolean): Spot | "end" | null {
    const { conversation } = this.state;
    const list = conversation.list.get();
    if (this.#saved) {
      const key = conversation.keyOf(this.#saved.id);
      const row = key && !conversation.leaving.get().has(key) && this.rows.rowOf(key);
      if (row) return { row, offset: this.#saved.offset };
      if (!isAnswered) return null;
    }
    if (this.#unread === 0 || (isAnswered && !list)) return "end";
    if (!list || !(isAnswered || (isCurrent(this.state.chatId, list) && !this.needsOlder()))) return null;
    const fromOthers = writtenSince(list, Number.NEGATIVE_INFINITY);
    const first = findFirstUnread(fromOthers, this.#unread, this.#edges);
    // of somebody blocked nothing is drawn
    for (const { _key } of first ? fromOthers.slice(fromOthers.indexOf(first)) : []) {
      const row = this.rows.rowOf(_key);
      if (row) return { row, offset: UNREAD_TOP_PX, unread: _key };
    }
    return "end";
  }

  /** An older page is about to be laid before what is held. */
  noteEdge(): void {
    const list = this.state.conversation.list.get();
    const first = list && writtenSince(list, Number.NEGATIVE_INFINITY)[0];
    if (first) this.#edges.add(first._key);
  }

  /** Whether what one wants to see may stand farther up than what is held; so many pages have come already. */
  needsOlder(pages = 0): boolean {
    const { conversation } = this.state;
    const list = conversation.list.get();
    if (!list?.hasOlder) return false;
    if (this.#saved) {
      if (conversation.keyOf(this.#saved.id)) return false;
      if (pages < MOST_PAGES.saved) return true; // or it was deleted
    }
    return pages < MOST_PAGES.unread && writtenSince(list, Number.NEGATIVE_INFINITY).length < this.#unread;
  }
}
