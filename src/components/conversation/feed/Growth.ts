import { flushSync } from "react-dom";
import { afterPaint, distanceToEnd, nearnessOf } from "@/platform/reading";
import type { DrawnRows } from "./DrawnRows";
import { ROW_WINDOW_STEP } from "./row-window";
import type { Scroller } from "./Scroller";

/** So much of a frame may go into further rows. */
const SHARE_MS = 6;
const MOST_AT_ONCE = 20;

/** Draws further rows, a few a frame, wherever the view comes near the end of the drawn ones. */
export class Growth {
  #stopWaiting: (() => void) | null = null;
  /** As many as the last ones have shown to fit. */
  #atOnce = 6;

  constructor(
    private readonly rows: DrawnRows,
    private readonly scroller: Scroller,
  ) {}

  goOn = (): void => {
    this.#stopWaiting ??= afterPaint(this.#grow);
  };

  stop = (): void => {
    this.#stopWaiting?.();
    this.#stopWaiting = null;
  };

  #grow = (): void => {
    this.#stopWaiting = null;
    const feed = this.scroller.page?.feed;
    if (!feed) return;
    if (this.scroller.isGliding) {
      this.goOn(); // rows that come above it would throw the movement off its way
      return;
    }
    const { above, below } = this.rows.rest();
    // most chats are short, and measuring lays out what has come meanwhile
    if (above === 0 && below === 0) return;
    const near = nearnessOf(feed);
    const isFew = this.rows.read().length < ROW_WINDOW_STEP;
    const wantsAbove = above > 0 && (isFew || feed.scrollTop < near);
    const wantsBelow = below > 0 && distanceToEnd(feed) < near;
    if (!wantsAbove && !wantsBelow) return;
    const startedAt = performance.now();
    const count = this.#atOnce;
    flushSync(() => this.rows.grow(wantsAbove ? count : 0, wantsBelow ? count : 0));
    const took = Math.max(0.1, performance.now() - startedAt);
    this.#atOnce = Math.max(2, Math.min(MOST_AT_ONCE, Math.round((count * SHARE_MS) / took)));
    this.goOn();
  };
}
