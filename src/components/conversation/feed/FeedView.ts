import { isHeldAtEnd, type WindowState } from "@/components/conversation/state";
import { afterPaint } from "@/platform/after-paint";
import { after, Cleanup, listen } from "@/platform/cleanup";
import { on } from "@/platform/events";
import { beforePaint } from "@/platform/own-task";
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
    cleanup.add(on("velk:reveal", (element) => page.feed.contains(element) && this.#trips.centre(element)));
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
    // a page that goes undoes nothing
    cleanup.add(listen(window, "pagehide", this.#save));
    // undone first: the rows are still there
    cleanup.add(() => {
      this.#stopSaving();
      this.#save();
      this.#letGo();
    });
    return () => cleanup.run();
  }

  /** What is drawn has changed; where that moves the view, its sizes tell before it is painted. */
  afterDraw(): void {
    this.#entrance.takePlace();
    const arrived = this.#arrivedIds.flatMap((key) => this.rows.rowOf(key) ?? []);
    this.#arrivedIds = [];
    // before anything is measured: styles are worked out once
    for (const row of arrived) bringIn(this.rows.elementOf(row));
    const newest = this.rows.read().at(-1)?.keys.at(-1);
    // rows further up needn't be laid out at once
    if (newest !== this.#newest) {
      this.#stopShowing();
      // laying it out takes as long as drawing it did
      if (arrived.length > 0) this.#stopShowing = beforePaint(this.#showNewest);
      else this.#showNewest();
    }
    this.#newest = newest;
    // one more at the end, where the view stands, wants none above
    if (arrived.length === 0 || !isHeldAtEnd(this.state.view.get())) this.#growth.goOn();
  }

  #showNewest = (): void => {
    this.#scroller.showNewest();
    this.#letGo();
  };

  /** An older page changes nothing of what is drawn; and what comes at the end, where the view stands, is drawn anyway. */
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

  /** A pinned message came above the feed, or went. Whoever reads isn't disturbed. */
  afterBar(): void {
    this.#entrance.takeAgain();
  }

  /** Before it is painted: whoever looks at it sees a whole screenful. */
  see(isSeen: boolean): void {
    this.rows.see(isSeen);
    this.#growth.goOn();
  }

  /** The window is in front again, and all that came meanwhile with it. */
  wake(): () => void {
    const { page } = this.#scroller;
    this.#scroller.keep();
    return page ? logTailSoon("reshow", page) : () => {};
  }

  /** Whoever has written wants to see it. */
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
    // the end of what an earlier start had kept needn't be the chat's
    this.#scroller.follow(endsWithNewest, this.#loader.state.get().first !== "waiting");
  }

  /** Of what was read on the way up, while it is neither seen nor picked; an older page that comes must join the others. */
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
    // the end of what is drawn isn't the end; and most chats are left where they were opened
    if (position.bottom && (this.rows.rest().below > 0 || (readFeedPosition(key)?.bottom ?? true))) return;
    writeFeedPosition(key, position);
  };
}
