import { type RefObject, startTransition, useLayoutEffect, useRef, useState } from "react";
import { after, Cleanup, listen } from "@/platform/cleanup";
import { Growth } from "@/platform/reading";
import { type ChosenChats, type ListView, type RowRange, useDrift } from "./drift";

/** The lowest height of a row, and of what stands above the first one, in pixels. */
const LEAST_ROW = 60;
const LEAST_ABOVE = 140;
/**
 * The rows that fit the screen: each further one would delay the first frame. At least one, whose height is measured: a
 * page opened in the background may have no height yet.
 */
const firstRange = (): RowRange => ({
  from: 0,
  to: Math.max(1, Math.ceil((innerHeight - LEAST_ABOVE) / LEAST_ROW)),
});
/** While the list is scrolled, so many rows are drawn before and behind the visible ones. */
const AHEAD = 12;
/** Rows further away are removed: each drawn row costs the browser time. */
const KEPT = 24;
/** While the list rests, so many are enough: a message costs as much for an unseen row as for a visible one. */
const AT_REST = 2;
const REST_AFTER_MS = 1000;

/** Draws visible rows at once, and removes those further away than `kept`; the same range when nothing changes. */
export function coverRange(drawn: RowRange, seen: RowRange, kept = KEPT): RowRange {
  if (seen.from > drawn.to || seen.to < drawn.from) return seen;
  const from = Math.max(Math.min(drawn.from, seen.from), seen.from - kept);
  const to = Math.min(Math.max(drawn.to, seen.to), seen.to + kept);
  return from === drawn.from && to === drawn.to ? drawn : { from, to };
}

/** How many rows are missing around the visible ones. */
const missingAround = (drawn: RowRange, seen: RowRange, margin: number) => ({
  above: Math.max(0, drawn.from - Math.max(0, seen.from - margin)),
  below: Math.max(0, seen.to + margin - drawn.to),
});

/**
 * Draws of a long list what one sees and a little around it. All rows have one height, so what isn't drawn takes its
 * room all the same: the scroll bar stays true, and a kept position is there at once.
 */
export function useDrawnRows(
  /** Holds all rows and the room of those that aren't drawn; the scroll area is its parent. */
  rows: RefObject<HTMLElement | null>,
  chosen: ChosenChats,
  /** Where the list was left, in pixels; 0 for its top. */
  startOffset: number,
): RowRange {
  const { chats } = chosen;
  const [range, setRange] = useState(firstRange);
  const drawn = useRef(range);
  const view = useRef<ListView>({ seen: range, rowHeight: 0 });
  const drift = useDrift(rows, chosen, view);
  const [followed, setFollowed] = useState(drift);
  if (drift !== followed) {
    setFollowed(drift);
    setRange(({ from, to }) => ({ from: Math.max(0, from + drift - followed), to: to + drift - followed }));
  }
  useLayoutEffect(() => {
    drawn.current = range;
  }, [range]);
  const total = chats.length;
  const hasRows = total > 0;
  const newest = useRef(chats);
  useLayoutEffect(() => {
    newest.current = chats;
  });

  // biome-ignore lint/correctness/useExhaustiveDependencies: the list begins there once
  useLayoutEffect(() => {
    const list = rows.current;
    const area = list?.parentElement;
    if (!area || !list || !hasRows) return;
    const findSeen = (): RowRange | null => {
      // all rows are of one height, and one is always drawn
      const rowHeight = list.querySelector<HTMLElement>(":scope > li")?.offsetHeight;
      if (!rowHeight) return null; // hidden
      const top = area.scrollTop - list.offsetTop;
      const toRow = (y: number) => Math.max(0, Math.min(y, list.offsetHeight)) / rowHeight;
      const seen = { from: Math.floor(toRow(top)), to: Math.ceil(toRow(top + area.clientHeight)) };
      view.current = { seen, rowHeight };
      return seen;
    };
    const draw = (next: RowRange) => {
      drawn.current = next;
      setRange(next);
    };
    let margin = AT_REST;
    let kept = KEPT;
    const cover = () => {
      const seen = findSeen();
      if (!seen) return;
      draw(coverRange(drawn.current, seen, kept));
    };
    const findMissing = () => {
      const seen = findSeen();
      return seen ? missingAround(drawn.current, seen, margin) : { above: 0, below: 0 };
    };
    const growth = new Growth({
      wanted: findMissing,
      grow: (above, below) => draw({ from: drawn.current.from - above, to: drawn.current.to + below }),
      least: 2,
      most: 8,
    });
    let stopWaiting = after(REST_AFTER_MS, () => rest());
    const rest = () => {
      margin = AT_REST;
      // moving by arrow keys needs the rows around the focused one
      kept = list.querySelector(":focus-visible") ? KEPT : AT_REST;
      startTransition(cover);
    };
    const isShort = () => {
      const { above, below } = findMissing();
      return above > 0 || below > 0;
    };
    const look = () => {
      cover();
      if (isShort()) growth.goOn();
    };
    let known = newest.current;
    const onScroll = () => {
      // after a change of order the browser scrolls to hold the visible rows still: the user isn't scrolling
      const isBrowsers = known !== newest.current;
      known = newest.current;
      if (!isBrowsers && isShort()) {
        margin = AHEAD;
        kept = KEPT;
        stopWaiting();
        stopWaiting = after(REST_AFTER_MS, rest);
      }
      look();
    };
    // only for a list that doesn't begin at its top: otherwise the right rows are drawn already
    if (startOffset > 0) look();
    const cleanup = new Cleanup();
    cleanup.add(growth.stop);
    cleanup.add(() => stopWaiting());
    cleanup.add(listen(area, "scroll", onScroll, { passive: true }));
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
