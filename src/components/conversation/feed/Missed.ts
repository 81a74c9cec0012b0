import type { WindowState } from "@/components/conversation/state";
import { Cleanup } from "@/platform/cleanup";
import { lastVisibleItemId, MESSAGE_ITEMS } from "@/platform/reading";
import { openChat, toTimestamp, unreadAtOpen } from "@/stores/chats";
import { loaderOf, writtenSince } from "@/stores/conversation";
import type { Scroller } from "./Scroller";

/** Counts others' unread messages below the last one that was on the screen. */
export class Missed {
  /** When the last message that was on the screen was written. */
  #seenAt = 0;
  /** The chat's unread count when it was opened. */
  readonly #unread: number;
  #isNew = true;

  constructor(
    private readonly state: WindowState,
    private readonly scroller: Scroller,
    /** False until the feed stands at its opening place: its end may show for a moment before. */
    private readonly isPlaced: () => boolean,
  ) {
    this.#unread = openChat.get()?.id === state.chatId ? unreadAtOpen.get() : 0;
  }

  follow(): () => void {
    const cleanup = new Cleanup();
    const { chatId, conversation, view } = this.state;
    for (const store of [conversation.list, view]) cleanup.add(store.subscribe(this.#count));
    void loaderOf(chatId).answer().then(this.#skipRead);
    return () => cleanup.run();
  }

  /** After scrolling: what is on the screen counts as seen. */
  look(): void {
    const { conversation, view } = this.state;
    const { page } = this.scroller;
    const isNeeded = !view.get().pinnedToBottom && (this.#seenAt === 0 || view.get().missedCount > 0);
    const id = isNeeded && page ? lastVisibleItemId(page.feed, MESSAGE_ITEMS) : null;
    const key = id && conversation.keyOf(id);
    const row = key ? conversation.list.get()?.byKey.get(key) : undefined;
    if (row && !row.delivery) this.#seenAt = Math.max(this.#seenAt, toTimestamp(row.created_at));
    this.#count();
  }

  /** Waits for the server's answer: the stored messages may end before the unread ones. */
  #skipRead = (): void => {
    const list = this.state.conversation.list.get();
    if (!this.#isNew || !list) return;
    this.#isNew = false;
    const lastRead = writtenSince(list, Number.NEGATIVE_INFINITY).at(-1 - this.#unread);
    this.#seenAt = Math.max(this.#seenAt, toTimestamp(lastRead?.created_at));
    this.#count();
  };

  #count = (): void => {
    const { conversation, view } = this.state;
    const list = conversation.list.get();
    const { pinnedToBottom, positioning } = view.get();
    // after a jump the newest messages aren't loaded, so they can't be counted
    if (this.#isNew || !list || list.hasNewer || positioning || !this.isPlaced()) return;
    const missed = writtenSince(list, this.#seenAt);
    if (pinnedToBottom) this.#seenAt = Math.max(this.#seenAt, toTimestamp(missed.at(-1)?.created_at));
    this.scroller.patch({ missedCount: pinnedToBottom ? 0 : missed.length });
  };
}
