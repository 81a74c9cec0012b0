import type { Folded } from "./rows";

/** A screenful, and some rows around it. */
export const ROW_WINDOW_START = 24;
export const ROW_WINDOW_STEP = 60;
/** With too many rows drawn, each new message drops this many: dropping all at once would be a pause one feels. */
const DROPPED_AT_ONCE = 6;

/**
 * Scrolling draws no more rows than this, since each drawn row looks at every new message. Far more than fit between
 * the screen and the place where further ones are drawn, or rows would come and go in turn.
 */
const MOST_DRAWN = 240;

/** Which of the feed's rows are drawn, counted from its end: new ones come there, older ones above. */
export interface RowWindow {
  /** From the first drawn row to the feed's end. */
  rowWindow: number;
  /** Below the last drawn row. */
  below: number;
}

export const NEWEST_ROWS: RowWindow = { rowWindow: ROW_WINDOW_START, below: 0 };
/** A hidden feed begins with one row; the others are drawn one after the other. */
export const NEWEST_ROW: RowWindow = { rowWindow: 1, below: 0 };

/** A screenful with that row in the middle or at the top. */
export const windowAround = (at: number, length: number): RowWindow => ({
  rowWindow: length - Math.max(0, at - ROW_WINDOW_START / 2),
  below: Math.max(0, length - at - ROW_WINDOW_START),
});

export const sliceOf = (length: number, { rowWindow, below }: RowWindow): [from: number, to: number] => [
  Math.max(0, length - rowWindow),
  length - below,
];

/** So many more rows above and below; as many go at the far end once there are enough. */
export function growWindow(held: RowWindow, length: number, above: number, below: number): RowWindow {
  const rowWindow = Math.min(length, held.rowWindow + above);
  const next = { rowWindow, below: Math.max(0, held.below - below) };
  const surplus = rowWindow - next.below - MOST_DRAWN;
  if (surplus <= 0) return next;
  return above > 0
    ? { rowWindow, below: next.below + Math.min(surplus, above) }
    : { rowWindow: rowWindow - Math.min(surplus, below), below: next.below };
}

/** Where the first of these rows that still exists stands; -1 when another part of the history is shown. */
function findFirst(rows: readonly Folded[], wanted: readonly Folded[]): number {
  for (const { 0: key } of wanted) {
    const at = rows.findLastIndex((row) => row[0] === key);
    if (at >= 0) return at;
  }
  return -1;
}

/**
 * The window after the messages have changed. While one reads older messages the drawn rows stay, and new ones are
 * drawn when they come near; at the end the newest are drawn, and rows far above dropped.
 */
export function keepWindow(
  held: RowWindow,
  before: readonly Folded[],
  after: readonly Folded[],
  followsNewest: boolean,
): RowWindow {
  const drawn = before.slice(...sliceOf(before.length, held));
  const first = findFirst(after, drawn);
  if (first < 0) return before.length === 0 ? held : NEWEST_ROWS;
  const kept = after.length - first;
  if (followsNewest) {
    const hasSurplus = after.length > before.length && kept > 2 * ROW_WINDOW_STEP;
    return { rowWindow: hasSurplus ? kept - DROPPED_AT_ONCE : kept, below: 0 };
  }
  return { rowWindow: kept, below: after.length - 1 - findFirst(after, drawn.toReversed()) };
}
