import { type RefObject, useLayoutEffect, useRef, useState } from "react";
import { listen } from "@/platform/cleanup";

/** Rows from `from` up to, but not including, `to`. */
export interface RowRange {
  from: number;
  to: number;
}

/** More than a screenful, without asking how high the screen is. */
const FIRST: RowRange = { from: 0, to: 16 };
/** So many rows are added with a frame: few enough to be drawn between two. */
const STEP = 4;
/** So many drawn rows lie before and behind what one sees. */
const AHEAD = 12;
/** Rows further off than this are taken out again: the browser paints and measures all that there are. */
const KEPT = 24;

/** What to draw next once the user sees the rows `seen`; the same range when all is there. */
export function growRange(drawn: RowRange, seen: RowRange): RowRange {
  const isElsewhere = seen.from > drawn.to || seen.to < drawn.from;
  if (isElsewhere) return seen;
  const first = Math.max(0, seen.from - AHEAD);
  const last = seen.to + AHEAD;
  // what is seen comes at once, the rest in steps
  const from = drawn.from > first ? Math.min(seen.from, Math.max(first, drawn.from - STEP)) : drawn.from;
  const to = drawn.to < last ? Math.max(seen.to, Math.min(last, drawn.to + STEP)) : drawn.to;
  const isSame = from === drawn.from && to === drawn.to;
  return isSame ? drawn : { from: Math.max(from, seen.from - KEPT), to: Math.min(to, seen.to + KEPT) };
}

/**
 * Draws of a long list what one sees and a little around it. All rows have one height, so what isn't drawn takes its
 * room all the same: the scroll bar stays true, and a kept position is there at once.
 */
export function useDrawnRows(
  /** Holds all rows and the room of those that aren't drawn; the scroll area is its parent. */
  rows: RefObject<HTMLElement | null>,
  total: number,
  /** Where the list was left, in pixels; 0 for its top. */
  startOffset: number,
): RowRange {
  const [range, setRange] = useState(FIRST);
  const drawn = useRef(range);
  const hasRows = total > 0;

  // biome-ignore lint/correctness/useExhaustiveDependencies: the list begins there once
  useLayoutEffect(() => {
    const list = rows.current;
    const area = list?.parentElement;
    if (!area || !list || !hasRows) return;
    let frame = 0;
    const grow = () => {
      // the row that can't be missing stands for all
      const rowHeight = list.querySelector<HTMLElement>(":scope > li")?.offsetHeight;
      if (!rowHeight) return; // hidden
      const top = area.scrollTop - list.offsetTop;
      const toRow = (y: number) => Math.max(0, Math.min(y, list.offsetHeight)) / rowHeight;
      const seen = { from: Math.floor(toRow(top)), to: Math.ceil(toRow(top + area.clientHeight)) };
      const next = growRange(drawn.current, seen);
      if (next === drawn.current) return;
      drawn.current = next;
      setRange(next);
      cancelAnimationFrame(frame);
      frame = requestAnimationFrame(grow);
    };
    // before the first frame only where it would show other rows
    if (startOffset > 0) grow();
    const undo = listen(area, "scroll", grow, { passive: true });
    const observer = new ResizeObserver(grow);
    observer.observe(area);
    observer.observe(list);
    return () => {
      cancelAnimationFrame(frame);
      undo();
      observer.disconnect();
    };
  }, [rows, hasRows]);

  // a filter may have left fewer rows than were drawn
  const to = Math.min(range.to, total);
  return { from: Math.min(range.from, Math.max(0, to - AHEAD)), to };
}
