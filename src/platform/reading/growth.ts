import { flushSync } from "react-dom";
import { afterPaint } from "@/platform/after-paint";
import { distanceToEnd, nearnessOf } from "./geometry";

/** So much of a frame may go into further rows. */
const SHARE_MS = 6;

/** So many rows, above what is drawn and below it. */
interface Beyond {
  above: number;
  below: number;
}

/** What is drawn of a long list, and what waits for its turn. */
interface Growing {
  /** Rows that come above a movement would throw it off its way. */
  isMoving?(): boolean;
  /** Those that should be drawn and aren't. */
  wanted(): Beyond;
  grow(above: number, below: number): void;
  /** With each step; in between as many as the last ones have shown to fit. */
  least: number;
  most: number;
}

const NONE_BEYOND: Beyond = { above: 0, below: 0 };

/**
 * What a feed wants of the rows that aren't drawn: all, wherever the view comes near the end of the drawn ones. `isFew`:
 * those above come although nobody is near them.
 */
export function wantedNear(
  feed: HTMLElement | null | undefined,
  { above, below }: Beyond,
  isFew = false,
): Beyond {
  // most feeds are short, and measuring lays out what has come meanwhile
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
