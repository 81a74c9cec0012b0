import { afterPaint } from "@/platform/after-paint";
import "./placing.css";
import { flushSync } from "react-dom";
import { after, Cleanup, listen } from "@/platform/cleanup";
import { coveredOf } from "@/platform/edges";
import { on } from "@/platform/events";
import {
  AFTER_FAILURE_MS,
  distanceToEnd,
  EyeLevel,
  elementAt,
  endOf,
  type FeedAnchor,
  Growth,
  glide,
  nearnessOf,
  OpenedBelow,
  Paging,
  POST_ITEMS,
  readFeedPosition,
  restoreFeedAnchor,
  wantedNear,
  writeFeedPosition,
} from "@/platform/reading";
import { createStore } from "@/platform/store";
import { type Feed, feedPositionKey } from "@/stores/feeds";
import { countMissedPosts } from "./missed-posts";
import type { ShownPosts } from "./ShownPosts";

const SAVE_DELAY_MS = 250;
/** Closer to its end than this the view follows the newest post. */
const END_PX = 40;
/** From further away than this many screens the feed jumps to its end instead of scrolling. */
const SMOOTH_HEIGHTS = 3;
/** A feed that opens at its end scrolls in from this far above. */
const ARRIVAL_HEIGHTS = 2.2;
const SHORTEST_ARRIVAL_PX = 240;
const FLASH_MS = 1200;

/** What scrolls, and in it the cards. */
export interface Page {
  feed: HTMLElement;
  content: HTMLElement;
  cards: HTMLElement;
}

export interface View {
  isAtEnd: boolean;
  /** Posts of others below the last one that was on the screen. */
  missed: number;
}

/** Where the view of a feed stands, while the feed changes around it. */
export class FeedPosition {
  readonly view = createStore<View>({ isAtEnd: true, missed: 0 });
  readonly #eyes = new EyeLevel();
  readonly #opened = new OpenedBelow();
  readonly #key: string;
  readonly #growth: Growth;
  readonly #paging: Paging;
  #page: Page | null = null;
  #isPlaced = false;
  /** Where the end was when the view was last put right: a feed that has grown since was not scrolled. */
  #end = 0;
  #seenAt = "";
  #stopGliding: (() => void) | null = null;
  #stopSaving = () => {};
  #stopWaiting = () => {};
  #stopResting = () => {};
  #isLooking = false;

  constructor(
    private readonly feed: Feed,
    private readonly shown: ShownPosts,
  ) {
    this.#key = feedPositionKey(feed);
    this.#growth = new Growth({
      isMoving: () => this.#stopGliding !== null,
      wanted: () => {
        const { from, to, groups } = shown.get();
        return wantedNear(this.#page?.feed, { above: from, below: groups.length - to });
      },
      grow: (above, below) => shown.grow(above, below),
      least: 1,
      most: 8,
    });
    this.#paging = new Paging(() => feed.loadOlderPosts());
  }

  attach(page: Page): () => void {
    this.#page = page;
    const cleanup = new Cleanup();
    cleanup.add(() => {
      this.#page = null;
    });
    cleanup.add(this.#opened.watch(page.feed, page.cards));
    cleanup.add(listen(page.feed, "scroll", this.#trackReadingPosition, { passive: true }));
    // a touch ends the page's own scrolling
    for (const type of ["wheel", "touchstart", "pointerdown"]) {
      cleanup.add(listen(page.feed, type, this.#stopMoving, { passive: true }));
    }
    // a round video that is being enlarged
    const reveal = (element: Element) => {
      if (!page.feed.contains(element)) return;
      this.#patch({ isAtEnd: false });
      this.#centre(element, true);
    };
    cleanup.add(on("velk:reveal", reveal));
    const sizes = new ResizeObserver(this.#keep);
    sizes.observe(page.feed); // without its padding: that grows with whatever floats below the header
    sizes.observe(page.content, { box: "border-box" });
    cleanup.add(() => sizes.disconnect());
    cleanup.add(this.feed.posts.list.subscribe(this.#count));
    // hidden posts draw nothing, so `afterDraw` doesn't hear of them
    cleanup.add(this.feed.posts.list.subscribe(() => void this.#lookFurther()));
    cleanup.add(() => this.#stopWaiting());
    cleanup.add(this.#stopMoving);
    cleanup.add(this.#growth.stop);
    cleanup.add(() => this.#stopResting());
    // added last, so it runs first: the cards must still be there to be measured
    cleanup.add(() => {
      this.#stopSaving();
      this.#saveFeedPosition();
    });
    return () => cleanup.run();
  }

  /** Other cards are drawn, and not painted yet. */
  afterDraw(isRemembered: boolean): void {
    if (!this.#page) return;
    this.#restSoon();
    if (this.shown.get().groups.length === 0) {
      void this.#lookFurther();
      return;
    }
    if (this.#isPlaced) this.#keep();
    else this.#showFeedAtSavedPosition(isRemembered);
    this.#growth.goOn();
  }

  jumpToBottom = (): void => {
    const feed = this.#page?.feed;
    if (!feed) return;
    this.#stopMoving();
    const isNear = this.shown.isDrawnToEnd && distanceToEnd(feed) < SMOOTH_HEIGHTS * feed.clientHeight;
    this.#patch({ isAtEnd: true });
    if (isNear) this.#glideTo(endOf);
    else {
      flushSync(() => this.shown.drawEnd());
      this.#keep();
    }
  };

  /** Brings a held post into the middle and marks it; false when the reader may not see it. */
  reveal(key: string): boolean {
    const at = this.shown.placeOf(key);
    if (!this.#page || at < 0) return false;
    this.#stopMoving();
    this.#isPlaced = true;
    this.#patch({ isAtEnd: false });
    // drawn at once, so that its card can be measured
    flushSync(() => this.shown.isDrawn(at) || this.shown.drawAround(at));
    const card = this.#cardAt(at);
    if (!card) return false;
    this.#centre(card);
    card.classList.add("msg-flash");
    after(FLASH_MS, () => card.classList.remove("msg-flash"));
    return true;
  }

  #centre(element: Element, isGrowing = false): void {
    this.#glideTo((feed) => {
      const [inner, outer] = [element.getBoundingClientRect(), feed.getBoundingClientRect()];
      const room = Math.max(0, outer.height - inner.height) / 2;
      return feed.scrollTop + inner.top - outer.top - Math.max(room, this.#covered());
    }, isGrowing);
  }

  loadOlderPosts = (): Promise<void> => this.#paging.load();

  /** Loads older posts as long as all loaded ones are hidden from this reader. */
  #lookFurther = async (): Promise<void> => {
    const isBare = () => this.shown.get().groups.length === 0 && this.feed.posts.list.get()?.hasOlder;
    if (this.#isLooking) return;
    this.#isLooking = true;
    let isAnswered = true;
    while (isAnswered && this.#page && isBare()) isAnswered = await this.feed.loadOlderPosts();
    this.#isLooking = false;
    if (isAnswered || !this.#page) return;
    this.#stopWaiting();
    this.#stopWaiting = after(AFTER_FAILURE_MS, this.#lookFurther);
  };

  /** Where one stopped reading, else at the end. */
  #showFeedAtSavedPosition(isRemembered: boolean): void {
    const { feed } = this.#page!;
    const saved = readFeedPosition(this.#key);
    const at = saved && !saved.bottom ? this.shown.placeOf(this.feed.posts.keyOf(saved.id)) : -1;
    if (saved && !saved.bottom && at >= 0) {
      if (!this.shown.isDrawn(at)) {
        this.shown.drawAround(at); // `afterDraw` calls this again when they are drawn
        return;
      }
      // an album's card may be named after another of its posts by now
      const id = this.#cardAt(at)?.getAttribute("data-post-id") ?? saved.id;
      this.#isPlaced = true;
      restoreFeedAnchor(feed, POST_ITEMS, { ...saved, id }, this.#covered());
      this.#see(Math.max(at, this.shown.placeOf(this.feed.posts.keyOf(saved.seen))));
      this.#patch({ isAtEnd: false });
      this.#look();
      return;
    }
    this.#isPlaced = true;
    if (isRemembered) this.#keep();
    else this.#settleAtBottom(feed);
  }

  #settleAtBottom(feed: HTMLElement): void {
    const start = feed.scrollHeight - ARRIVAL_HEIGHTS * feed.clientHeight;
    if (start < SHORTEST_ARRIVAL_PX) this.#keep();
    else {
      feed.scrollTop = start;
      this.#glideTo(endOf);
    }
  }

  #trackReadingPosition = (): void => {
    if (!this.#page || !this.#isPlaced) return;
    const { feed, cards } = this.#page;
    if (!this.#stopGliding) {
      // a feed that has become higher ends earlier, and the browser moves the view with it: nobody has scrolled
      this.#patch({ isAtEnd: this.#isNearEnd(Math.min(this.#end, endOf(feed))) });
      this.#keep();
    }
    this.#see(this.shown.get().from + elementAt(cards.children, feed.getBoundingClientRect().bottom));
    this.#stopSaving();
    this.#stopSaving = after(SAVE_DELAY_MS, this.#saveFeedPosition);
    this.#growth.goOn();
    const isNearStart = this.shown.get().from === 0 && feed.scrollTop < nearnessOf(feed);
    if (isNearStart && this.feed.posts.list.get()?.hasOlder) this.#paging.loadByScrolling();
  };

  /** Puts the view back where it was, after whatever has changed. */
  #keep = (): void => {
    if (!this.#page || !this.#isPlaced || this.#stopGliding) return;
    const { feed, cards } = this.#page;
    this.#patch({ isAtEnd: this.#opened.follows(feed, cards, this.view.get().isAtEnd) });
    this.#eyes.keep(feed, cards, this.view.get().isAtEnd);
    this.#end = endOf(feed);
  };

  #look(): void {
    if (!this.#page) return;
    this.#end = endOf(this.#page.feed);
    this.#eyes.look(this.#page.feed, this.#page.cards);
  }

  #glideTo(findTarget: (feed: HTMLElement) => number, isGrowing = false): void {
    if (!this.#page) return;
    const { feed } = this.#page;
    this.#stopMoving();
    this.#stopGliding = glide(
      feed,
      findTarget,
      () => {
        this.#stopGliding = null;
        if (this.view.get().isAtEnd) this.#keep();
        else this.#look();
        this.#growth.goOn();
      },
      isGrowing,
    );
  }

  #stopMoving = (): void => {
    if (!this.#stopGliding) return;
    this.#stopGliding();
    this.#stopGliding = null;
    this.#patch({ isAtEnd: this.#isNearEnd() });
    this.#look();
  };

  #isNearEnd = (end = this.#page ? endOf(this.#page.feed) : 0): boolean =>
    this.#page !== null && this.shown.isDrawnToEnd && end - this.#page.feed.scrollTop < END_PX;

  /**
   * Lets the browser skip cards out of sight. Only after their first paint, when their heights are known: with guessed
   * ones the text being read would move.
   */
  #restSoon(): void {
    this.#stopResting();
    this.#stopResting = afterPaint(() => {
      if (this.#stopGliding) this.#restSoon();
      else
        for (const card of this.#page!.cards.children) (card as HTMLElement).style.contentVisibility = "auto";
    });
  }

  #covered = (): number => (this.#page ? coveredOf(this.#page.feed).above : 0);

  #cardAt = (at: number): Element | null =>
    this.#page?.cards.children[at - this.shown.get().from]?.querySelector("[data-post-id]") ?? null;

  #saveFeedPosition = (): void => {
    if (!this.#page || !this.#isPlaced) return;
    writeFeedPosition(this.#key, this.view.get().isAtEnd ? { bottom: true } : this.#anchor(this.#page));
  };

  /** Looks at a few cards only: there may be hundreds. */
  #anchor({ feed, cards }: Page): FeedAnchor {
    const { top, bottom } = feed.getBoundingClientRect();
    const line = top + this.#covered();
    const idAt = (at: number) =>
      cards.children[at]?.querySelector("[data-post-id]")?.getAttribute("data-post-id");
    let read = elementAt(cards.children, line);
    const next = cards.children[read + 1];
    if (next && cards.children[read]!.getBoundingClientRect().bottom <= line) read += 1;
    const id = idAt(read);
    const offset = (cards.children[read]?.getBoundingClientRect().top ?? 0) - line;
    return id
      ? { bottom: false, id, offset, seen: idAt(elementAt(cards.children, bottom)) ?? id }
      : { bottom: true };
  }

  /** Notes that this card was on the screen; the mark never goes back. */
  #see(at: number): void {
    const last = this.shown.get().groups[at]?.keys.at(-1);
    const post = last ? this.feed.posts.list.get()?.byKey.get(last) : undefined;
    if (!post || post.delivery || post.created_at <= this.#seenAt) return;
    this.#seenAt = post.created_at;
    this.#count();
  }

  #count = (): void => {
    const list = this.feed.posts.list.get();
    if (!list || !this.#isPlaced) return;
    if (!this.view.get().isAtEnd) {
      this.#patch({ missed: countMissedPosts(list, this.#seenAt) });
      return;
    }
    const newest = list.order.findLast((key) => !list.byKey.get(key)?.delivery);
    this.#seenAt = (newest && list.byKey.get(newest)?.created_at) || this.#seenAt;
    this.#patch({ missed: 0 });
  };

  #patch(fields: Partial<View>): void {
    const next = { ...this.view.get(), ...fields };
    const held = this.view.get();
    if (held.isAtEnd === next.isAtEnd && held.missed === next.missed) return;
    this.shown.isAtEnd = next.isAtEnd;
    this.view.set(next);
    if (held.isAtEnd !== next.isAtEnd) this.#count();
  }
}
