import type { WindowState } from "@/components/conversation/state";
import { readFeedPosition } from "@/platform/reading";
import { findChat, openChat, unreadAtOpen } from "@/stores/chats";
import { type RowList, writtenSince } from "@/stores/conversation";
import type { DrawnRows } from "./DrawnRows";
import { findFirstUnread } from "./unread";

export const positionKey = (chatId: string): string => `chat:${chatId}`;

const UNREAD_TOP_PX = 8;
/** So many older pages are searched for the place before the chat just opens at its end. */
const MOST_PAGES = { saved: 3, unread: 10 };

/** A row, and how far below the header and its bars it shall stand. */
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
  /** The first message from others in each loaded page: `findFirstUnread` can't trust its read mark. */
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

  /** null while more messages are needed; never null after the server's answer. */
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
    // blocked people's messages have no row: the next one counts
    for (const { _key } of first ? fromOthers.slice(fromOthers.indexOf(first)) : []) {
      const row = this.rows.rowOf(_key);
      if (row) return { row, offset: UNREAD_TOP_PX, unread: _key };
    }
    return "end";
  }

  /** Call it before an older page is added. */
  noteEdge(): void {
    const list = this.state.conversation.list.get();
    const first = list && writtenSince(list, Number.NEGATIVE_INFINITY)[0];
    if (first) this.#edges.add(first._key);
  }

  /** Whether the wanted place may lie further back than the loaded messages; `pages` were loaded for it already. */
  needsOlder(pages = 0): boolean {
    const { conversation } = this.state;
    const list = conversation.list.get();
    if (!list?.hasOlder) return false;
    if (this.#saved) {
      if (conversation.keyOf(this.#saved.id)) return false;
      if (pages < MOST_PAGES.saved) return true; // after that it was probably deleted
    }
    return pages < MOST_PAGES.unread && writtenSince(list, Number.NEGATIVE_INFINITY).length < this.#unread;
  }
}
