import { type RefObject, useLayoutEffect, useState } from "react";
import { listen } from "@/platform/cleanup";

/** Rows from `from` up to, but not including, `to`. */
export interface RowRange {
  from: number;
  to: number;
}

/** More than a screenful, without asking how high the screen is. */
const FIRST: RowRange = { from: 0, to: 16 };
/** So many rows are added at a time: few enough to be drawn between two frames. */
const STEP = 12;
/** So many drawn rows lie at least before and behind what one sees. */
const AHEAD = 10;

/** What to draw once the user sees the rows `seen`: more at the ends, or another part after a jump. */
export function growRange(drawn: RowRange, seen: RowRange): RowRange {
  const hasJumped = seen.from > drawn.to + STEP || seen.to < drawn.from - STEP;
  let { from, to } = hasJumped ? seen : drawn;
  if (from > 0 && seen.from - AHEAD < from) from = Math.max(0, Math.min(from, seen.from) - STEP);
  if (seen.to + AHEAD > to) to = Math.max(to, seen.to) + STEP;
  return from === drawn.from && to === drawn.to ? drawn : { from, to };
}

/**
 * Draws a first screenful of a long list and more of it as one scrolls. All rows have one height, so what isn't
 * drawn takes its room all the same: the scroll bar stays true, and a kept position is there at once.
 */
export function useDrawnRows(
  scroller: RefObject<HTMLElement | null>,
  /** Holds all rows and the room of those that aren't drawn. */
  rows: RefObject<HTMLElement | null>,
  total: number,
  /** Where the list was left, in pixels; 0 for its top. */
  startOffset: number,
): RowRange {
  const [range, setRange] = useState(FIRST);
  const hasRows = total > 0;

  // biome-ignore lint/correctness/useExhaustiveDependencies: the list begins there once
  useLayoutEffect(() => {
    const [area, list] = [scroller.current, rows.current];
    if (!area || !list || !hasRows) return;
    const grow = () => {
      // the row that can't be missing stands for all
      const rowHeight = list.querySelector<HTMLElement>(":scope > li")?.offsetHeight;
      if (!rowHeight) return; // hidden
      const top = area.scrollTop - list.offsetTop;
      const toRow = (y: number) => Math.max(0, Math.min(y, list.offsetHeight)) / rowHeight;
      const seen = { from: Math.floor(toRow(top)), to: Math.ceil(toRow(top + area.clientHeight)) };
      setRange((drawn) => growRange(drawn, seen));
    };
    // before the first frame only where it would show other rows
    if (startOffset > 0) grow();
    const undo = listen(area, "scroll", grow, { passive: true });
    const observer = new ResizeObserver(grow);
    observer.observe(area);
    observer.observe(list);
    return () => {
      undo();
      observer.disconnect();
    };
  }, [scroller, rows, hasRows]);

  // a filter may have left fewer rows than were drawn
  const to = Math.min(range.to, total);
  return { from: Math.min(range.from, Math.max(0, to - STEP)), to };
}
