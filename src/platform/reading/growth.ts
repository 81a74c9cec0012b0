import { flushSync } from "react-dom";
import { afterPaint } from "@/platform/after-paint";
import { distanceToEnd, nearnessOf } from "./geometry";

/** Time in each frame for drawing further rows: more would delay the frame. */
const SHARE_MS = 6;

/** Numbers of rows above and below the drawn ones. */
interface Beyond {
  above: number;
  below: number;
}

/** A long list of which only some rows are drawn. */
interface Growing {
  /** While the list scrolls by itself nothing is drawn: rows inserted above would throw it off its way. */
  isMoving?(): boolean;
  /** How many rows should be drawn now and aren't. */
  wanted(): Beyond;
  grow(above: number, below: number): void;
  /** Limits for the rows of one step; in between, the time of the last step decides. */
  least: number;
  most: number;
}

const NONE_BEYOND: Beyond = { above: 0, below: 0 };

/**
 * How many of the undrawn rows a feed needs: all those above or below once the view comes near that end. `isFew`: the
 * ones above are drawn even if the view is far from them.
 */
export function wantedNear(
  feed: HTMLElement | null | undefined,
  { above, below }: Beyond,
  isFew = false,
): Beyond {
  // most feeds are short: measuring would make the browser lay out the page for nothing
  if (!feed || (above === 0 && below === 0)) return NONE_BEYOND;
  const near = nearnessOf(feed);
  return {
    above: above > 0 && (isFew || feed.scrollTop < near) ? above : 0,
    below: below > 0 && distanceToEnd(feed) < near ? below : 0,
  };
}

/** Draws further rows, a few a frame, for as long as some are wanted. */
export class Growth {
  #stopWaiting: (() => void) | null = null;
  #atOnce: number;

  constructor(private readonly growing: Growing) {
    this.#atOnce = growing.least;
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
    if (growing.isMoving?.()) {
      this.goOn();
      return;
    }
    const { above, below } = growing.wanted();
    if (above === 0 && below === 0) return;
    const startedAt = performance.now();
    const count = this.#atOnce;
    flushSync(() => growing.grow(Math.min(above, count), Math.min(below, count)));
    const took = Math.max(0.1, performance.now() - startedAt);
    const fitting = Math.round((count * SHARE_MS) / took);
    this.#atOnce = Math.max(growing.least, Math.min(growing.most, fitting));
    this.goOn();
  };
}
