import type { WindowState } from "@/components/conversation/window";
import { Cleanup } from "@/platform/cleanup";
import { lastVisibleItemId, MESSAGE_ITEMS } from "@/platform/reading";
import { toTimestamp } from "@/stores/chats";
import { writtenSince } from "@/stores/conversation";
import type { Scroller } from "./Scroller";

/** Counts what others wrote below the last message that was on the screen. */
export class Missed {
  /** When that message was written. */
  #seenAt = 0;

  constructor(
    private readonly state: WindowState,
    private readonly scroller: Scroller,
  ) {}

  follow(): () => void {
    const cleanup = new Cleanup();
    for (const store of [this.state.conversation.list, this.state.view]) {
      cleanup.add(store.subscribe(this.#count));
    }
    this.#count();
    return () => cleanup.run();
  }

  /** After scrolling. */
  look(): void {
    const { conversation, view } = this.state;
    const { page } = this.scroller;
    const isNeeded = !view.get().pinnedToBottom && (this.#seenAt === 0 || view.get().missedCount > 0);
    const id = isNeeded && page ? lastVisibleItemId(page.feed, MESSAGE_ITEMS) : null;
    const key = id && conversation.keyOf(id);
    const row = key ? conversation.list.get()?.byKey[key] : undefined;
    if (row && !row.delivery) this.#seenAt = Math.max(this.#seenAt, toTimestamp(row.created_at));
    this.#count();
  }

  #count = (): void => {
    const { conversation, view } = this.state;
    const list = conversation.list.get();
    const { pinnedToBottom, positioning } = view.get();
    // after a jump the newest ones are out of sight: whoever loads them counts them
    if (!list || list.hasNewer || positioning) return;
    const missed = writtenSince(list, this.#seenAt);
    if (pinnedToBottom) this.#seenAt = Math.max(this.#seenAt, toTimestamp(missed.at(-1)?.created_at));
    this.scroller.patch({ missedCount: pinnedToBottom ? 0 : missed.length });
  };
}
