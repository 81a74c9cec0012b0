import { flushSync } from "react-dom";
import { afterPaint } from "./after-paint";
import { distanceToEnd, nearnessOf } from "./geometry";

/** So much of a frame may go into further rows. */
const SHARE_MS = 6;

/** What is drawn of a long feed, and what waits for its turn. */
export interface Growing {
  /** null while it isn't on the page. */
  feed(): HTMLElement | null;
  /** Rows that come above a movement would throw it off its way. */
  isMoving(): boolean;
  /** Rows that aren't drawn. `isFew`: those above come although nobody is near them. */
  rest(): { above: number; below: number; isFew?: boolean };
  grow(above: number, below: number): void;
  /** With each step; in between as many as the last ones have shown to fit. */
  least: number;
  most: number;
}

/** Draws further rows, a few a frame, wherever the view comes near the end of the drawn ones. */
export class Growth {
  #stopWaiting: (() => void) | null = null;
  #atOnce: number;

  constructor(private readonly growing: Growing) {
    this.#atOnce = Math.ceil((growing.least + growing.most) / 4);
  }

  goOn = (): void => {
    this.#stopWaiting ??= afterPaint(this.#grow);
  };

  stop = (): void => {
    this.#stopWaiting?.();
    this.#stopWaiting = null;
  };

  #grow = (): void => {
    this.#stopWaiting = null;
    const { growing } = this;
    const feed = growing.feed();
    if (!feed) return;
    if (growing.isMoving()) {
      this.goOn();
      return;
    }
    const { above, below, isFew = false } = growing.rest();
    // most feeds are short, and measuring lays out what has come meanwhile
    if (above === 0 && below === 0) return;
    const near = nearnessOf(feed);
    const wantsAbove = above > 0 && (isFew || feed.scrollTop < near);
    const wantsBelow = below > 0 && distanceToEnd(feed) < near;
    if (!wantsAbove && !wantsBelow) return;
    const startedAt = performance.now();
    const count = this.#atOnce;
    flushSync(() => growing.grow(wantsAbove ? count : 0, wantsBelow ? count : 0));
    const took = Math.max(0.1, performance.now() - startedAt);
    const fitting = Math.round((count * SHARE_MS) / took);
    this.#atOnce = Math.max(growing.least, Math.min(growing.most, fitting));
    this.goOn();
  };
}
