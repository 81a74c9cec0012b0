import type { Folded } from "./rows";

/** The first screenful, and what soon stands around it. */
export const ROW_WINDOW_START = 24;
export const ROW_WINDOW_STEP = 60;
/** Dropped with each new row while more than needed are drawn: all at once would be felt. */
const DROPPED_AT_ONCE = 6;

/** Which of the feed's rows are drawn, counted from its end: new ones come there, older ones above. */
export interface RowWindow {
  /** From the first drawn row to the feed's end. */
  rowWindow: number;
  /** Below the last drawn row. */
  below: number;
}

export const NEWEST_ROWS: RowWindow = { rowWindow: ROW_WINDOW_START, below: 0 };

/** A screenful with that row in it, and as much above it as one may want to see at once. */
export const windowAround = (at: number, length: number): RowWindow => ({
  rowWindow: length - Math.max(0, at - ROW_WINDOW_START / 3),
  below: Math.max(0, length - at - ROW_WINDOW_START),
});

export const sliceOf = (length: number, { rowWindow, below }: RowWindow): [from: number, to: number] => [
  Math.max(0, length - rowWindow),
  length - below,
];

const findRow = (rows: readonly Folded[], row: Folded | undefined): number =>
  row ? rows.findLastIndex((each) => each[0] === row[0]) : -1;

/**
 * The window after its feed has changed. Whoever reads older messages keeps the rows that were drawn, and what is new
 * is drawn once they come near it; at the end one sees the newest, and lets go of what lies far above.
 */
export function keepWindow(
  held: RowWindow,
  before: readonly Folded[],
  after: readonly Folded[],
  followsNewest: boolean,
): RowWindow {
  if (before.length === 0) return held;
  const [from, to] = sliceOf(before.length, held);
  const first = findRow(after, before[from]);
  const kept = first < 0 ? held.rowWindow : Math.max(after.length - first, ROW_WINDOW_START);
  if (followsNewest) {
    const hasSurplus = after.length > before.length && kept > 2 * ROW_WINDOW_STEP;
    return { rowWindow: hasSurplus ? kept - DROPPED_AT_ONCE : kept, below: 0 };
  }
  const last = findRow(after, before[to - 1]);
  return { rowWindow: kept, below: last < 0 ? held.below : after.length - 1 - last };
}
