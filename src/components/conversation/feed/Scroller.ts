import { isHeldAtEnd, type ViewState } from "@/components/conversation/state";
import { Cleanup, listen } from "@/platform/cleanup";
import { coveredOf } from "@/platform/edges";
import { distanceToEnd, EyeLevel, endOf, glide, OpenedBelow } from "@/platform/reading";
import type { Store } from "@/platform/store";
import { followAfterScroll } from "./after-scroll";
import { logFeed } from "./diagnostics";
import { UserInput } from "./user-input";

const FAR_FROM_END_PX = 400;
/** The scroll events of a movement come after its end. */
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
  /** Of the feed itself, when it was last looked after. */
  #height = 0;
  /** Of all that scrolls in it. */
  #length = 0;
  /** Where the feed stood when it was last looked after; null before the first time. */
  #top: number | null = null;
  #stopGliding: (() => void) | null = null;

  constructor(private readonly view: Store<ViewState>) {}

  get page(): Page | null {
    return this.#page;
  }

  /** `onScroll` hears of each scrolling, and whether it may be the user's. */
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

  /** What is read from now on. */
  look(): void {
    if (!this.#page) return;
    this.#eyes.look(this.#page.feed, this.#page.rows);
    this.#top = this.#page.feed.scrollTop;
  }

  get isGliding(): boolean {
    return this.#stopGliding !== null;
  }

  /** Scroll events are the page's own. */
  isGuarded = (): boolean => this.isGliding || performance.now() < this.#guardUntil;

  /** Puts the view back where it was, after whatever has changed. */
  keep(reason?: "size"): void {
    if (!this.#page || this.#stopGliding) return;
    const { feed } = this.#page;
    const { pinnedToBottom, positioning } = this.view.get();
    // after each message: where the end is was looked after when its row was drawn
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
   * Shows a row that has just been drawn at the end, where the view follows that: told by its size alone, the feed would
   * move only after it was laid out. Whoever has scrolled a moment ago isn't pulled back; the scroll event comes later.
   */
  showNewest(): void {
    if (!isHeldAtEnd(this.view.get()) || !this.#page) return;
    if (this.#top === null || this.#page.feed.scrollTop === this.#top) this.keep("size");
  }

  /**
   * After somebody or something has scrolled: whether the view follows the newest message from now on. It doesn't begin
   * to while it isn't known which that is.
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
    // something may have grown since the last frame
    if (!next) this.keep();
  }

  patch(fields: Partial<ViewState>): void {
    const held = this.view.get();
    const changes = (Object.keys(fields) as Array<keyof ViewState>).some(
      (name) => fields[name] !== held[name],
    );
    if (changes) this.view.set({ ...held, ...fields });
  }

  glideTo(findTarget: (feed: HTMLElement) => number, onEnd = () => {}): void {
    if (!this.#page) return;
    const { feed } = this.#page;
    this.stop();
    let isOver = false;
    const stop = glide(
      feed,
      () => findTarget(feed),
      () => {
        isOver = true;
        this.#stopGliding = null;
        this.#guardUntil = performance.now() + AFTER_GLIDE_MS;
        this.look();
        onEnd();
      },
    );
    if (!isOver) this.#stopGliding = stop;
  }

  /** Whoever touches the feed takes it over. */
  stop = (): void => {
    this.#stopGliding?.();
    this.#stopGliding = null;
    this.#guardUntil = 0;
  };
}
