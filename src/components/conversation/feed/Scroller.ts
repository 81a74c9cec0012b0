import { isHeldAtEnd, type ViewState } from "@/components/conversation/state";
import { Cleanup, listen } from "@/platform/cleanup";
import { coveredOf } from "@/platform/edges";
import { distanceToEnd, EyeLevel, endOf, glide, OpenedBelow } from "@/platform/reading";
import type { Store } from "@/platform/store";
import { followAfterScroll } from "./after-scroll";
import { logFeed } from "./diagnostics";
import { UserInput } from "./user-input";

const FAR_FROM_END_PX = 400;
/** Scroll events of a smooth scroll may come this long after its end. */
const AFTER_GLIDE_MS = 300;

/** The view follows the newest message. */
export const PINNED: Partial<ViewState> = {
  pinnedToBottom: true,
  positioning: false,
  jumpDownVisible: false,
};

/** What scrolls, and in it the rows. */
export interface Page {
  feed: HTMLElement;
  content: HTMLElement;
  rows: HTMLElement;
}

/** Holds the view still while the feed changes around it: at the newest message, or at what is being read. */
export class Scroller {
  readonly input = new UserInput();
  readonly #eyes = new EyeLevel();
  readonly #opened = new OpenedBelow();
  #page: Page | null = null;
  #guardUntil = 0;
  /** The feed's height when the view was last put right. */
  #height = 0;
  /** The height of all that scrolls in the feed, at that time. */
  #length = 0;
  /** How far the feed was scrolled at that time; null before the first. */
  #top: number | null = null;
  #stopGliding: (() => void) | null = null;

  constructor(private readonly view: Store<ViewState>) {}

  get page(): Page | null {
    return this.#page;
  }

  /** `onScroll` is called for each scroll event, the page's own included. */
  attach(page: Page, onScroll: () => void): () => void {
    this.#page = page;
    const cleanup = new Cleanup();
    cleanup.add(() => {
      this.#page = null;
    });
    cleanup.add(this.input.watch(page.feed, this.stop));
    cleanup.add(this.#opened.watch(page.feed, page.rows));
    cleanup.add(listen(page.feed, "scroll", onScroll, { passive: true }));
    const sizes = new ResizeObserver(() => this.keep("size"));
    sizes.observe(page.feed); // without its padding: that grows with whatever floats below the header
    sizes.observe(page.content, { box: "border-box" });
    cleanup.add(() => sizes.disconnect());
    cleanup.add(this.stop);
    return () => cleanup.run();
  }

  moveTo(top: number): void {
    if (!this.#page) return;
    this.#page.feed.scrollTop = top;
    this.look();
  }

  /** How much of the feed's top the header and the pinned message cover. */
  covered(): number {
    return this.#page ? coveredOf(this.#page.feed).above : 0;
  }

  /** Remembers which rows are on the screen: `keep` holds these in place. */
  look(): void {
    if (!this.#page) return;
    this.#eyes.look(this.#page.feed, this.#page.rows);
    this.#top = this.#page.feed.scrollTop;
  }

  get isGliding(): boolean {
    return this.#stopGliding !== null;
  }

  /** True while scroll events come from the page's own scrolling. */
  isGuarded = (): boolean => this.isGliding || performance.now() < this.#guardUntil;

  /** Puts the view back where it was, after whatever has changed. */
  keep(reason?: "size"): void {
    if (!this.#page || this.#stopGliding) return;
    const { feed } = this.#page;
    const { pinnedToBottom, positioning } = this.view.get();
    // runs after each message, and `showNewest` has already scrolled to its row
    if (reason && isHeldAtEnd(this.view.get()) && this.#isAsLeft(feed)) return;
    if (reason && !positioning) {
      this.patch({ pinnedToBottom: this.#opened.follows(feed, this.#page.rows, pinnedToBottom) });
    }
    const isPinned = isHeldAtEnd(this.view.get());
    const shift = this.#eyes.keep(feed, this.#page.rows, isPinned);
    if (reason && Math.abs(shift) > 2) {
      const grown = this.#height === 0 ? 0 : feed.clientHeight - this.#height;
      const tag = !isPinned ? "hold" : grown ? "shrink" : "grow";
      logFeed(tag, this.#page, this.view.get(), isPinned && grown ? grown : shift);
    }
    this.#height = feed.clientHeight;
    this.#length = feed.scrollHeight;
    this.#top = feed.scrollTop;
  }

  #isAsLeft = ({ clientHeight, scrollHeight, scrollTop }: HTMLElement): boolean =>
    clientHeight === this.#height && scrollHeight === this.#length && scrollTop === this.#top;

  /**
   * Scrolls to a row that was just drawn at the end; the size observer would do it only after the layout. Not if the
   * user has scrolled since, which the scroll event tells only later.
   */
  showNewest(): void {
    if (!isHeldAtEnd(this.view.get()) || !this.#page) return;
    if (this.#top === null || this.#page.feed.scrollTop === this.#top) this.keep("size");
  }

  /**
   * Decides after a scroll whether the view follows the newest message from now on. It doesn't begin to before the
   * newest message is known.
   */
  follow(endsWithNewest: boolean, isNewestKnown: boolean): void {
    if (!this.#page) return;
    const { feed } = this.#page;
    const held = this.view.get();
    if (this.input.isRecent()) this.#opened.forget();
    const distance = distanceToEnd(feed);
    const isGuarded = this.isGuarded();
    const wanted = followAfterScroll({
      distance,
      endsWithNewest,
      isPinned: held.pinnedToBottom,
      isByUser: this.input.isRecent(),
      isGuarded,
    });
    if (wanted === "back") {
      feed.scrollTop = endOf(feed);
      logFeed("repin-webkit", this.#page, held);
      return;
    }
    const next = wanted && (isNewestKnown || held.pinnedToBottom);
    if (next !== held.pinnedToBottom) logFeed(next ? "repin" : "unpin", this.#page, held);
    this.patch({
      pinnedToBottom: next,
      jumpDownVisible: !isGuarded && (distance > FAR_FROM_END_PX || !endsWithNewest),
    });
    // rows may have grown since the last frame
    if (!next) this.keep();
  }

  patch(fields: Partial<ViewState>): void {
    const held = this.view.get();
    const changes = (Object.keys(fields) as Array<keyof ViewState>).some(
      (name) => fields[name] !== held[name],
    );
    if (changes) this.view.set({ ...held, ...fields });
  }

  glideTo(findTarget: (feed: HTMLElement) => number, isGrowing = false): void {
    if (!this.#page) return;
    const { feed } = this.#page;
    this.stop();
    this.#stopGliding = glide(
      feed,
      findTarget,
      () => {
        this.#stopGliding = null;
        this.#guardUntil = performance.now() + AFTER_GLIDE_MS;
        this.look();
      },
      isGrowing,
    );
  }

  /** Ends a smooth scroll: the user has touched the feed. */
  stop = (): void => {
    this.#stopGliding?.();
    this.#stopGliding = null;
    this.#guardUntil = 0;
  };
}
