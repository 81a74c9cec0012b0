import { flushSync } from "react-dom";
import { rowId } from "@/components/conversation/row";
import type { WindowState } from "@/components/conversation/window";
import { after, Cleanup, listen } from "@/platform/cleanup";
import { on, raise } from "@/platform/events";
import { translate } from "@/platform/i18n";
import {
  captureFeedAnchor,
  MESSAGE_ITEMS,
  readFeedPosition,
  restoreFeedAnchor,
  writeFeedPosition,
} from "@/platform/reading";
import { toast } from "@/platform/toast";
import { loaderOf } from "@/stores/conversation";
import { DrawnRows } from "./DrawnRows";
import { logFeed, logTailSoon } from "./diagnostics";
import { Growth } from "./Growth";
import { distanceToEnd, endOf, nearnessOf } from "./geometry";
import { followKeyboard } from "./keyboard";
import { Missed } from "./Missed";
import { Opening, positionKey, type Spot } from "./opening";
import { ROW_WINDOW_START } from "./row-window";
import { type Page, Scroller } from "./Scroller";
import { type FeedHandle, isHeldAtEnd } from "./view";

const AT_END_PX = 40;
const SAVE_DELAY_MS = 250;
/** At the latest the feed shows itself, wherever it stands. */
const LONGEST_POSITIONING_MS = 3000;
const MOST_UNREAD_PAGES = 10;
const REVEAL_GUARD_MS = 1500;
/** A page that didn't come isn't asked for again by scrolling alone. */
const AFTER_FAILURE_MS = 3000;
/** The press that led to a message doesn't end its highlight. */
const FOUND_AT_LEAST_MS = 400;

/** Then sizes are known, and reading them costs nothing. */
function afterPaint(act: () => void): () => void {
  let stopWaiting = () => {};
  const frame = requestAnimationFrame(() => {
    stopWaiting = after(0, act);
  });
  return () => {
    cancelAnimationFrame(frame);
    stopWaiting();
  };
}

/** Where the view of one chat stands, from its opening on. */
export class FeedView implements FeedHandle {
  readonly rows: DrawnRows;
  readonly #loader;
  readonly #scroller: Scroller;
  readonly #growth: Growth;
  readonly #missed: Missed;
  /** null once it is known where the chat opens. */
  #opening: Opening | null;
  /** Where the view goes as soon as that row is drawn. */
  #spot: Spot | null = null;
  #isReady = false;
  /** Somebody has scrolled since the chat opened. */
  #isMoved = false;
  /** Rises with each wish to go elsewhere. */
  #trip = 0;
  #isReturning = false;
  #failedAt = Number.NEGATIVE_INFINITY;
  #stopSaving = () => {};

  constructor(private readonly state: WindowState) {
    this.rows = new DrawnRows(state);
    this.#loader = loaderOf(state.chatId);
    this.#scroller = new Scroller(state.view);
    this.#growth = new Growth(this.rows, this.#scroller);
    this.#missed = new Missed(state, this.#scroller);
    this.#opening = new Opening(state, this.rows);
    this.#open(false);
    if (this.#opening) this.#scroller.patch({ pinnedToBottom: false, positioning: true });
  }

  attach(page: Page): () => void {
    const { conversation, feed, view } = this.state;
    const cleanup = new Cleanup();
    cleanup.add(this.#scroller.attach(page, this.#onScroll));
    cleanup.add(followKeyboard(page, this.#scroller));
    cleanup.add(this.#growth.stop);
    cleanup.add(conversation.list.subscribe(this.#onList));
    cleanup.add(this.#loader.state.subscribe(this.#tellReady));
    cleanup.add(on("velk:reveal", (element) => page.feed.contains(element) && this.#centre(element)));
    feed.current = this;
    cleanup.add(() => {
      if (feed.current === this) feed.current = null;
    });
    // first of all when the chat closes: its rows are still there
    cleanup.add(() => {
      this.#stopSaving();
      this.#save();
    });
    cleanup.add(
      afterPaint(() => {
        logFeed("open", page, view.get());
        cleanup.add(logTailSoon("open", page));
      }),
    );
    if (this.#opening) {
      let isOver = false;
      cleanup.add(() => {
        isOver = true;
      });
      cleanup.add(after(LONGEST_POSITIONING_MS, this.#show));
      void this.#openAnswered(() => isOver);
    }
    return () => cleanup.run();
  }

  /** What is drawn has changed; where that moves the view, its sizes tell before it is painted. */
  afterDraw(): void {
    const { page } = this.#scroller;
    if (!page) return;
    if (this.#spot) this.#takePlace(this.#spot, page);
    this.#tellReady();
    this.#growth.goOn();
  }

  /**
   * A pinned message came above the feed, or went. Whoever reads isn't disturbed; but where one stopped reading was
   * measured with it, and it comes only after the messages.
   */
  afterBar(): void {
    if (!this.#isMoved && !this.state.view.get().pinnedToBottom) this.#scroller.look();
  }

  scrollToBottom(isSmooth = false): void {
    const hasNewer = this.state.conversation.list.get()?.hasNewer;
    if (!hasNewer && !isSmooth && isHeldAtEnd(this.state.view.get())) {
      this.#scroller.keep();
      return;
    }
    this.#trip += 1;
    this.#leaveOpening();
    if (hasNewer) {
      void this.#returnToLatest();
      return;
    }
    const { page } = this.#scroller;
    const isNear =
      page && this.rows.rest().below === 0 && distanceToEnd(page.feed) < 3 * page.feed.clientHeight;
    this.#pin();
    if (isSmooth && isNear) this.#scroller.glideTo(endOf);
    else this.#scroller.keep();
  }

  async jumpTo(messageId: string): Promise<void> {
    this.#trip += 1;
    this.#isReturning = false;
    const trip = this.#trip;
    const key = await this.#loader.reach(messageId);
    if (trip !== this.#trip || !this.#scroller.page) return;
    const row = key && this.rows.rowOf(key);
    if (!row) {
      toast(translate("Сообщение не найдено — возможно, удалено"));
      return;
    }
    this.#leaveOpening();
    this.#scroller.patch({ pinnedToBottom: false });
    if (!this.rows.isDrawn(row)) flushSync(() => this.rows.showAround(row));
    const element = this.#elementOf(row);
    if (element) this.#centre(element);
    this.#markFound(row);
  }

  show(messageId: string): void {
    const key = this.state.conversation.keyOf(messageId);
    const row = key && this.rows.rowOf(key);
    const element = row && this.rows.isDrawn(row) ? this.#elementOf(row) : null;
    const { page } = this.#scroller;
    if (!element || !page) return;
    const [inner, outer] = [element.getBoundingClientRect(), page.feed.getBoundingClientRect()];
    const above = inner.top - outer.top - this.#coveredBy(page.feed);
    const below = inner.bottom - outer.bottom;
    if (above >= 0 && below <= 0) return;
    const target = page.feed.scrollTop + (above < 0 ? above : Math.min(above, below));
    this.#scroller.patch({ pinnedToBottom: false });
    this.#scroller.glideTo(() => target);
  }

  loadOlder = async (): Promise<void> => {
    if (this.#loader.state.get().isLoadingOlder) return;
    const hasCome = await this.#loader.loadOlder();
    if (!hasCome) this.#failedAt = performance.now();
  };

  #elementOf(row: string): HTMLElement | null {
    const held = this.state.conversation.list.get()?.byKey[row];
    return held ? document.getElementById(rowId(held)) : null;
  }

  #centre(element: Element): void {
    this.#scroller.patch({ pinnedToBottom: false });
    this.#scroller.guard(REVEAL_GUARD_MS);
    this.#scroller.glideTo((feed) => {
      const [inner, outer] = [element.getBoundingClientRect(), feed.getBoundingClientRect()];
      return feed.scrollTop + inner.top + inner.height / 2 - outer.top - outer.height / 2;
    });
  }

  /** Until somebody does something else. */
  #markFound(row: string): void {
    const { marks } = this.state;
    marks.set((held) => ({ ...held, foundId: row }));
    after(FOUND_AT_LEAST_MS, () => {
      const cleanup = new Cleanup();
      const end = () => {
        cleanup.run();
        marks.set((held) => (held.foundId === row ? { ...held, foundId: null } : held));
      };
      for (const type of ["wheel", "touchstart", "pointerdown", "keydown"]) {
        cleanup.add(listen(window, type, end, { passive: true, capture: true }));
      }
    });
  }

  /** The view follows the newest message from now on. */
  #pin(): void {
    this.#scroller.patch({ pinnedToBottom: true, positioning: false, jumpDownVisible: false });
    if (this.rows.rest().below > 0) this.rows.showNewest();
    this.#missed.count();
    this.#tellReady();
  }

  async #returnToLatest(): Promise<void> {
    const trip = this.#trip;
    this.#isReturning = true;
    try {
      await this.#loader.returnToLatest();
    } catch {
      toast.error(translate("Не удалось вернуться к последним сообщениям"));
    }
    if (trip === this.#trip) this.#isReturning = false;
  }

  #onList = (): void => {
    if (this.#isReturning && this.state.conversation.list.get()?.hasNewer === false) {
      this.#isReturning = false;
      this.#scroller.patch({ pinnedToBottom: true });
      this.rows.showNewest();
    }
    this.#open(false);
    this.#missed.count();
  };

  #onScroll = (): void => {
    const { page, input } = this.#scroller;
    if (!page || this.#spot) return;
    const isByUser = input.isRecent();
    if (isByUser) {
      this.#isMoved = true;
      this.#leaveOpening();
    }
    const list = this.state.conversation.list.get();
    const { above, below } = this.rows.rest();
    this.#scroller.follow(list?.hasNewer !== true && below === 0);
    this.#missed.look();
    this.#stopSaving();
    this.#stopSaving = after(SAVE_DELAY_MS, this.#save);
    this.#growth.goOn();
    if (!list || this.#scroller.isGuarded()) return;

    const near = nearnessOf(page.feed);
    if (list.hasNewer && isByUser && below === 0 && distanceToEnd(page.feed) < near) {
      void this.#loader.loadNewer();
    }
    const mayAsk = performance.now() - this.#failedAt > AFTER_FAILURE_MS;
    if (list.hasOlder && above === 0 && page.feed.scrollTop < near && mayAsk) void this.loadOlder();
  };

  #save = (): void => {
    const { page } = this.#scroller;
    const { conversation, chatId, view } = this.state;
    if (!page || this.#opening || this.#spot || !conversation.list.get()?.order.length) return;
    const position = view.get().pinnedToBottom
      ? ({ bottom: true } as const)
      : captureFeedAnchor(page.feed, MESSAGE_ITEMS, this.#coveredBy(page.feed));
    const key = positionKey(chatId);
    // the end of what is drawn isn't the end; and most chats are left where they were opened
    if (position.bottom && (this.rows.rest().below > 0 || (readFeedPosition(key)?.bottom ?? true))) return;
    writeFeedPosition(key, position);
  };

  /** How much of the feed's top the header and the pinned message cover. */
  #coveredBy(feed: HTMLElement): number {
    return Number.parseFloat(getComputedStyle(feed).scrollPaddingTop) || 0;
  }

  /** Finds the place where the chat opens, as soon as enough is known. */
  #open(isAnswered: boolean): void {
    const place = this.#opening?.find(isAnswered);
    if (!place) return;
    this.#opening = null;
    if (place === "end") {
      this.#pin();
      return;
    }
    this.#spot = place;
    this.#scroller.patch({ pinnedToBottom: false, unreadMarkId: place.unread ?? null });
    this.rows.showAround(place.row);
  }

  async #openAnswered(isOver: () => boolean): Promise<void> {
    await this.#loader.answer();
    for (let page = 0; page < MOST_UNREAD_PAGES && !isOver() && this.#opening?.needsOlder(); page++) {
      if (!(await this.#loader.loadOlder())) break;
    }
    if (!isOver()) this.#open(true);
  }

  #takePlace({ row, offset, unread }: Spot, page: Page): void {
    const element = this.#elementOf(row);
    if (!element) {
      // deleted in this very moment
      if (!this.rows.rowOf(row)) {
        this.#spot = null;
        this.#pin();
      }
      return;
    }
    const mark = unread && page.rows.querySelector("#unread-mark");
    const markHeight = mark ? element.getBoundingClientRect().top - mark.getBoundingClientRect().top : 0;
    const anchor = {
      bottom: false,
      id: element.id.slice(rowId({ id: "" }).length),
      offset: offset + markHeight,
      seen: "",
    } as const;
    restoreFeedAnchor(page.feed, MESSAGE_ITEMS, anchor, this.#coveredBy(page.feed));
    const { below } = this.rows.rest();
    if (distanceToEnd(page.feed) < 1 && below > 0) {
      this.rows.grow(0, ROW_WINDOW_START); // the screen isn't full yet
      return;
    }
    this.#spot = null;
    const isAtEnd = below === 0 && distanceToEnd(page.feed) < AT_END_PX;
    this.#scroller.patch({ pinnedToBottom: isAtEnd, jumpDownVisible: !isAtEnd, positioning: false });
    this.#scroller.look();
    this.#missed.look();
    const way = unread ? "unread" : "restore";
    logFeed(way, page, this.state.view.get(), isAtEnd ? "bottom" : unread ? "anchor" : "kept");
  }

  /** The user goes somewhere himself. */
  #leaveOpening(): void {
    this.#opening = null;
    this.#spot = null;
    this.#show();
  }

  #show = (): void => {
    if (this.state.view.get().positioning) {
      this.#scroller.patch({ pinnedToBottom: true, positioning: false });
    }
    this.#tellReady();
  };

  /** Once: the chat's messages, or that there are none, can be seen. */
  #tellReady = (): void => {
    const { conversation, chatId, view } = this.state;
    const isKnown = conversation.list.get() !== null || this.#loader.state.get().first === "failed";
    if (this.#isReady || !isKnown || view.get().positioning) return;
    this.#isReady = true;
    requestAnimationFrame(() => raise("velk:feed-ready", { chatId }));
  };
}
