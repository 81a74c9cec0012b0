import { type RefObject, useLayoutEffect, useRef, useState } from "react";
import { Cleanup, listen } from "@/platform/cleanup";
import { Growth } from "@/platform/reading";

/** Rows from `from` up to, but not including, `to`. */
export interface RowRange {
  from: number;
  to: number;
}

/** More than a screenful, without asking how high the screen is. */
const FIRST: RowRange = { from: 0, to: 16 };
/** So many drawn rows lie before and behind what one sees. */
const AHEAD = 12;
/** Rows further off than this are taken out again: the browser paints and measures all that there are. */
const KEPT = 24;

/** What one sees is drawn at once, and what lies far from it goes; the same range when nothing changes. */
export function coverRange(drawn: RowRange, seen: RowRange): RowRange {
  if (seen.from > drawn.to || seen.to < drawn.from) return seen;
  const from = Math.max(Math.min(drawn.from, seen.from), seen.from - KEPT);
  const to = Math.min(Math.max(drawn.to, seen.to), seen.to + KEPT);
  return from === drawn.from && to === drawn.to ? drawn : { from, to };
}

/** So many rows are missing around what one sees. */
const wantedAround = (drawn: RowRange, seen: RowRange) => ({
  above: Math.max(0, drawn.from - Math.max(0, seen.from - AHEAD)),
  below: Math.max(0, seen.to + AHEAD - drawn.to),
});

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
    const findSeen = (): RowRange | null => {
      // the row that can't be missing stands for all
      const rowHeight = list.querySelector<HTMLElement>(":scope > li")?.offsetHeight;
      if (!rowHeight) return null; // hidden
      const top = area.scrollTop - list.offsetTop;
      const toRow = (y: number) => Math.max(0, Math.min(y, list.offsetHeight)) / rowHeight;
      return { from: Math.floor(toRow(top)), to: Math.ceil(toRow(top + area.clientHeight)) };
    };
    const draw = (next: RowRange) => {
      drawn.current = next;
      setRange(next);
    };
    const growth = new Growth({
      wanted() {
        const seen = findSeen();
        return seen ? wantedAround(drawn.current, seen) : { above: 0, below: 0 };
      },
      grow: (above, below) => draw({ from: drawn.current.from - above, to: drawn.current.to + below }),
      least: 2,
      most: 8,
    });
    const look = () => {
      const seen = findSeen();
      if (seen) draw(coverRange(drawn.current, seen));
      growth.goOn();
    };
    // before the first frame only where it would show other rows
    if (startOffset > 0) look();
    const cleanup = new Cleanup();
    cleanup.add(growth.stop);
    cleanup.add(listen(area, "scroll", look, { passive: true }));
    const observer = new ResizeObserver(look);
    observer.observe(area);
    observer.observe(list);
    cleanup.add(() => observer.disconnect());
    return () => cleanup.run();
  }, [rows, hasRows]);

  // a filter may have left fewer rows than were drawn
  const to = Math.min(range.to, total);
  return { from: Math.min(range.from, Math.max(0, to - AHEAD)), to };
}
