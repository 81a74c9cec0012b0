import { rowId } from "@/components/conversation/row";
import type { WindowState } from "@/components/conversation/state";
import { after, Cleanup } from "@/platform/cleanup";
import { raise } from "@/platform/events";
import { distanceToEnd, MESSAGE_ITEMS, restoreFeedAnchor } from "@/platform/reading";
import { unreadAtOpen } from "@/stores/chats";
import { loaderOf } from "@/stores/conversation";
import type { DrawnRows } from "./DrawnRows";
import { logFeed } from "./diagnostics";
import { Opening, type Spot } from "./opening";
import { ROW_WINDOW_START } from "./row-window";
import { PINNED, type Scroller } from "./Scroller";

const AT_END_PX = 40;
/** The feed shows itself after this time, even if its place wasn't found. */
const LONGEST_POSITIONING_MS = 3000;

/** Scrolls to the place where the chat opens, and tells when there is something to be seen. */
export class Entrance {
  /** Looks for that place; null once it is found. */
  #opening: Opening | null;
  /** The place to scroll to as soon as its row is drawn. */
  #spot: Spot | null = null;
  /** The place that was scrolled to, until the user goes elsewhere. */
  #taken: Spot | null = null;
  #isReady = false;

  constructor(
    private readonly state: WindowState,
    private readonly rows: DrawnRows,
    private readonly scroller: Scroller,
  ) {
    this.#opening = new Opening(state, rows);
    this.#find(false);
    if (this.#opening) scroller.patch({ pinnedToBottom: false, positioning: true });
  }

  get isOver(): boolean {
    return !this.#opening && !this.#spot;
  }

  follow(): () => void {
    const loader = loaderOf(this.state.chatId);
    const cleanup = new Cleanup();
    for (const store of [this.state.conversation.list, loader.state, this.state.view]) {
      cleanup.add(store.subscribe(this.#tellReady));
    }
    this.#tellReady();
    if (this.#opening) {
      let isGone = false;
      cleanup.add(() => {
        isGone = true;
      });
      // at once, so that the rows are first drawn around that place
      cleanup.add(this.state.conversation.list.subscribe(() => this.#find(false)));
      cleanup.add(after(LONGEST_POSITIONING_MS, this.#show));
      void this.#findAnswered(() => isGone);
    }
    return () => cleanup.run();
  }

  /** The user scrolls or jumps away: the opening place no longer matters. */
  leave(): void {
    this.#opening = null;
    this.#spot = null;
    this.#taken = null;
    this.#show();
  }

  /**
   * The bar with the pinned message came after the messages, or went: scrolls to the opening place again, which was
   * measured below that bar.
   */
  takeAgain(): void {
    const isThere = this.#taken && this.rows.elementOf(this.#taken.row);
    if (!isThere) return;
    this.#spot = this.#taken;
    this.takePlace();
  }

  /** Scrolls to the opening place once its row is drawn, before it is painted. */
  takePlace(): void {
    const { page } = this.scroller;
    if (!this.#spot || !page) return;
    const { row, offset, unread } = this.#spot;
    const element = this.rows.elementOf(row);
    if (!element) {
      // the message has just been deleted
      if (!this.rows.rowOf(row)) this.#end();
      return;
    }
    const mark = unread && page.rows.querySelector("#unread-mark");
    const markHeight = mark ? element.getBoundingClientRect().top - mark.getBoundingClientRect().top : 0;
    const id = element.id.slice(rowId({ id: "" }).length);
    const anchor = { bottom: false, id, offset: offset + markHeight, seen: id } as const;
    restoreFeedAnchor(page.feed, MESSAGE_ITEMS, anchor, this.scroller.covered());
    const { below } = this.rows.rest();
    if (distanceToEnd(page.feed) < 1 && below > 0) {
      this.rows.grow(0, ROW_WINDOW_START); // the screen isn't full yet
      return;
    }
    const isAtEnd = below === 0 && distanceToEnd(page.feed) < AT_END_PX;
    this.#taken = isAtEnd ? null : this.#spot;
    this.#spot = null;
    this.scroller.patch({ pinnedToBottom: isAtEnd, jumpDownVisible: !isAtEnd });
    this.scroller.look();
    this.#tellReady();
    const how = isAtEnd ? "bottom" : unread ? `${unreadAtOpen.get()}→anchor` : "kept";
    logFeed(unread ? "unread" : "restore", page, this.state.view.get(), how);
  }

  #find(isAnswered: boolean): void {
    const place = this.#opening?.find(isAnswered);
    if (!place) return;
    this.#opening = null;
    if (place === "end") {
      this.#end();
      return;
    }
    this.#spot = place;
    // drawn and placed before the next frame
    this.scroller.patch({
      pinnedToBottom: false,
      positioning: false,
      unreadMarkId: place.unread ?? null,
    });
    this.rows.showAround(place.row);
  }

  async #findAnswered(isGone: () => boolean): Promise<void> {
    const loader = loaderOf(this.state.chatId);
    await loader.answer();
    for (let pages = 0; !isGone() && this.#opening?.needsOlder(pages); pages++) {
      this.#opening.noteEdge();
      if (!(await loader.loadOlderMessages())) break;
    }
    if (!isGone()) this.#find(true);
  }

  #end(): void {
    this.#spot = null;
    this.scroller.patch(PINNED);
  }

  #show = (): void => {
    if (this.state.view.get().positioning) this.scroller.patch(PINNED);
  };

  /** Tells once that there is something to be seen: messages, or the note that there are none. */
  #tellReady = (): void => {
    const { conversation, chatId, view } = this.state;
    const isKnown = conversation.list.get() !== null || loaderOf(chatId).state.get().first === "failed";
    if (this.#isReady || !isKnown || view.get().positioning || this.#spot) return;
    this.#isReady = true;
    requestAnimationFrame(() => raise("velk:feed-ready", { chatId }));
  };
}
