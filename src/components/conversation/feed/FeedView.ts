import { isHeldAtEnd, type WindowState } from "@/components/conversation/state";
import { afterPaint } from "@/platform/after-paint";
import { after, Cleanup, listen } from "@/platform/cleanup";
import { on } from "@/platform/events";
import { beforePaint } from "@/platform/own-task";
import { isRaining } from "@/platform/rain";
import {
  captureFeedAnchor,
  distanceToEnd,
  Growth,
  MESSAGE_ITEMS,
  nearnessOf,
  Paging,
  readFeedPosition,
  restFarBlocks,
  wantedNear,
  writeFeedPosition,
} from "@/platform/reading";
import { loaderOf, type Row } from "@/stores/conversation";
import { bringIn } from "./bring-in";
import { DrawnRows } from "./DrawnRows";
import { logFeed, logTailSoon } from "./diagnostics";
import { Entrance } from "./Entrance";
import { followKeyboard } from "./keyboard";
import { Missed } from "./Missed";
import { positionKey } from "./opening";
import { ROW_WINDOW_STEP } from "./row-window";
import { type Page, Scroller } from "./Scroller";
import { Trips } from "./Trips";

const SAVE_DELAY_MS = 250;

/** The view of one chat: where it stands, what is drawn around it, and what has to be loaded for that. */
export class FeedView {
  readonly rows: DrawnRows;
  readonly #loader;
  readonly #scroller: Scroller;
  readonly #entrance: Entrance;
  readonly #trips: Trips;
  readonly #growth: Growth;
  readonly #missed: Missed;
  readonly #paging: Paging;
  #stopSaving = () => {};
  #stopShowing = () => {};
  /** Keys of messages that others have just written. */
  #arrivedIds: readonly string[] = [];
  /** The key of the last row that was drawn. */
  #newest: string | undefined;

  constructor(
    private readonly state: WindowState,
    isSeen: boolean,
  ) {
    this.rows = new DrawnRows(state, isSeen);
    this.#loader = loaderOf(state.chatId);
    this.#scroller = new Scroller(state.view);
    this.#entrance = new Entrance(state, this.rows, this.#scroller);
    this.#trips = new Trips(state, this.rows, this.#scroller, this.#entrance);
    this.#growth = new Growth({
      isMoving: () => this.#scroller.isGliding,
      wanted: this.#wanted,
      grow: (above, below) => this.rows.grow(above, below),
      least: 2,
      most: 20,
    });
    this.#paging = new Paging(
      async () => this.#loader.state.get().loadingOlder || (await this.#loader.loadOlderMessages()),
    );
    this.#missed = new Missed(state, this.#scroller, () => this.#entrance.isOver);
  }

  attach(page: Page): () => void {
    const { feed, view } = this.state;
    const cleanup = new Cleanup();
    cleanup.add(this.#scroller.attach(page, this.#onFeedScroll));
    cleanup.add(restFarBlocks(page.feed, page.rows));
    cleanup.add(this.#trips.follow());
    cleanup.add(this.#entrance.follow());
    cleanup.add(this.#missed.follow());
    cleanup.add(followKeyboard(page, this.#scroller));
    cleanup.add(this.#growth.stop);
    cleanup.add(() => this.#stopShowing());
    if (this.#loader.state.get().first === "waiting") {
      const stopWaiting = this.#loader.state.subscribe(() => {
        if (this.#loader.state.get().first === "waiting") return;
        stopWaiting();
        if (this.#entrance.isOver) this.#follow();
      });
      cleanup.add(stopWaiting);
    }
    cleanup.add(this.#loader.keepWhile(() => !isHeldAtEnd(view.get())));
    cleanup.add(this.#growWithPages());
    const reveal = (element: Element) => page.feed.contains(element) && this.#trips.centre(element, true);
    cleanup.add(on("velk:reveal", reveal));
    feed.current = this.#trips;
    cleanup.add(() => {
      if (feed.current === this.#trips) feed.current = null;
    });
    const logOpening = () => {
      const isAtEnd = view.get().pinnedToBottom;
      logFeed("open", page, view.get());
      if (isAtEnd) logFeed("snap", page, view.get());
      cleanup.add(logTailSoon(isAtEnd ? "open" : "position", page));
    };
    cleanup.add(afterPaint(logOpening));
    // a closing page runs no clean-up
    cleanup.add(listen(window, "pagehide", this.#save));
    // added last, so it runs first: the rows must still be there to be measured
    cleanup.add(() => {
      this.#stopSaving();
      this.#save();
      this.#letGo();
    });
    return () => cleanup.run();
  }

  /** The rows were drawn, but not painted yet: the view is put right where it has to move. */
  afterDraw(): void {
    this.#entrance.takePlace();
    const arrived = this.#arrivedIds.flatMap((key) => this.rows.rowOf(key) ?? []);
    this.#arrivedIds = [];
    // before anything is measured: styles would be computed twice
    for (const row of arrived) bringIn(this.rows.elementOf(row));
    const newest = this.rows.read().at(-1)?.keys.at(-1);
    // only a new last row is scrolled to here: others needn't be laid out at once
    if (newest !== this.#newest) {
      this.#stopShowing();
      // in a task of its own: laying out a new message takes as long as drawing it
      if (arrived.length > 0 && isRaining()) this.#stopShowing = beforePaint(this.#showNewest);
      else this.#showNewest();
    }
    this.#newest = newest;
    // a new message at the end, where the view stands, needs no more rows above it
    if (arrived.length === 0 || !isHeldAtEnd(this.state.view.get())) this.#growth.goOn();
  }

  #showNewest = (): void => {
    this.#scroller.showNewest();
    this.#letGo();
  };

  /**
   * Older pages don't redraw the feed, so `afterDraw` doesn't hear of them: this draws their rows. New messages at the
   * end, where the view stands, are drawn anyway.
   */
  #growWithPages(): () => void {
    const { list } = this.state.conversation;
    let oldest = list.get()?.order[0];
    return list.subscribe(() => {
      const before = oldest;
      oldest = list.get()?.order[0];
      if (oldest !== before || !isHeldAtEnd(this.state.view.get())) this.#growth.goOn();
    });
  }

  /** What others write comes in from below once it is drawn; an own message has to stand there at once. */
  welcome = (arrived: readonly Row[]): void => {
    this.#arrivedIds = arrived.map(({ _key }) => _key);
  };

  /** The bar with the pinned message came or went. The view moves only if the user hasn't scrolled yet. */
  afterBar(): void {
    this.#entrance.takeAgain();
  }

  /** Before the paint, so that a feed that comes into view has a whole screenful. */
  see(isSeen: boolean): void {
    this.rows.see(isSeen);
    this.#growth.goOn();
  }

  /** The window is shown again: messages that came meanwhile may have moved the view. */
  wake(): () => void {
    const { page } = this.#scroller;
    this.#scroller.keep();
    return page ? logTailSoon("reshow", page) : () => {};
  }

  /** Scrolls to a message that the user has just sent. */
  followOwn = (): void => this.#trips.scrollToBottom(true);

  jumpToMessage = (messageId: string): Promise<void> => this.#trips.jumpToMessage(messageId);

  loadOlderMessages = (): Promise<void> => this.#paging.load();

  #wanted = () => {
    const rest = this.rows.rest();
    const unseen = this.rows.unseenRest();
    if (unseen !== null) return { above: Math.min(rest.above, unseen), below: 0 };
    return wantedNear(this.#scroller.page?.feed, rest, this.rows.read().length < ROW_WINDOW_STEP);
  };

  #follow(): void {
    const endsWithNewest =
      this.state.conversation.list.get()?.hasNewer !== true && this.rows.rest().below === 0;
    // until the server has answered, the stored messages may end before the newest one
    this.#scroller.follow(endsWithNewest, this.#loader.state.get().first !== "waiting");
  }

  /** Forgets messages read further up; not while an older page is loading, which has to join them. */
  #letGo(): void {
    const { conversation, marks, overlays, view } = this.state;
    const isPicked = marks.get().selection !== null || overlays.get().length > 0;
    if (!isPicked && view.get().pinnedToBottom && !this.#loader.state.get().loadingOlder)
      conversation.letGo();
  }

  #onFeedScroll = (): void => {
    const { page, input } = this.#scroller;
    if (!page) return;
    const isByUser = input.isRecent();
    if (isByUser) this.#entrance.leave();
    if (!this.#entrance.isOver) return;
    const list = this.state.conversation.list.get();
    const { above, below } = this.rows.rest();
    this.#follow();
    this.#missed.look();
    this.#stopSaving();
    this.#stopSaving = after(SAVE_DELAY_MS, this.#save);
    this.#growth.goOn();
    if (!list || this.#scroller.isGuarded()) return;

    const near = nearnessOf(page.feed);
    if (list.hasNewer && isByUser && below === 0 && distanceToEnd(page.feed) < near) {
      void this.#loader.loadNewerMessages();
    }
    if (list.hasOlder && above === 0 && page.feed.scrollTop < near) this.#paging.loadByScrolling();
  };

  #save = (): void => {
    const { page } = this.#scroller;
    const { conversation, chatId, view } = this.state;
    if (!page || !this.#entrance.isOver || !conversation.list.get()?.order.length) return;
    const position = view.get().pinnedToBottom
      ? ({ bottom: true } as const)
      : captureFeedAnchor(page.feed, MESSAGE_ITEMS, this.#scroller.covered());
    const key = positionKey(chatId);
    // with undrawn rows below this isn't the chat's end; and without a stored place a chat opens at its end anyway
    if (position.bottom && (this.rows.rest().below > 0 || (readFeedPosition(key)?.bottom ?? true))) return;
    writeFeedPosition(key, position);
  };
}
