import { type RefObject, useLayoutEffect, useState } from "react";
import { listen } from "@/lib/cleanup";

/** Rows from `from` up to, but not including, `to`. */
export interface RowRange {
  from: number;
  to: number;
}

/** So many rows are added at a time: few enough to be drawn between two frames. */
const STEP = 20;
/** So many drawn rows lie at least before and behind what one sees. */
const AHEAD = 10;

const FIRST: RowRange = { from: 0, to: STEP };

/** What to draw once the user sees the rows `seen`: more at the ends, or another part after a jump. */
export function growRange(drawn: RowRange, seen: RowRange, total: number): RowRange {
  const hasJumped = seen.from > drawn.to + STEP || seen.to < drawn.from - STEP;
  let { from, to } = hasJumped ? seen : drawn;
  if (seen.from - AHEAD < from) from = Math.min(from, seen.from) - STEP;
  if (seen.to + AHEAD > to) to = Math.max(to, seen.to) + STEP;
  from = Math.max(0, from);
  to = Math.min(total, to);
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
): RowRange {
  const [range, setRange] = useState(FIRST);

  useLayoutEffect(() => {
    const [area, list] = [scroller.current, rows.current];
    if (!area || !list || total === 0) return;
    const grow = () => {
      const rowHeight = list.offsetHeight / total;
      if (rowHeight === 0) return; // hidden
      const top = area.scrollTop - list.offsetTop;
      const seen = {
        from: Math.min(total, Math.max(0, Math.floor(top / rowHeight))),
        to: Math.max(0, Math.min(total, Math.ceil((top + area.clientHeight) / rowHeight))),
      };
      setRange((drawn) => growRange(drawn, seen, total));
    };
    grow();
    const undo = listen(area, "scroll", grow, { passive: true });
    const observer = new ResizeObserver(grow);
    observer.observe(area);
    return () => {
      undo();
      observer.disconnect();
    };
  }, [scroller, rows, total]);

  // a filter may have left fewer rows than were drawn
  const to = Math.min(range.to, total);
  return { from: Math.min(range.from, Math.max(0, to - STEP)), to };
}
