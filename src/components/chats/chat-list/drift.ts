import { type RefObject, useLayoutEffect, useRef, useState } from "react";
import type { Chat } from "@/server/api/records";

/** Rows from `from` up to, but not including, `to`. */
export interface RowRange {
  from: number;
  to: number;
}

export interface ChosenChats {
  chats: readonly Chat[];
  /** The filter and the query: when they change, the list is another one and nothing is held still. */
  choice: string;
}

/** What one sees of the list, as it was last measured. */
export interface ListView {
  seen: RowRange;
  rowHeight: number;
}

/**
 * By how many places the visible rows have moved down, since other chats rose past them. Always 0 at the list's top:
 * following there would hide each new chat.
 */
export function findDrift(before: readonly Chat[], now: readonly Chat[], seen: RowRange): number {
  if (seen.from === 0) return 0;
  const places = new Map(now.map((chat, at) => [chat, at]));
  // a chat with news has a new record, and isn't found: the view mustn't follow it to the top
  const drifts = before.slice(seen.from, seen.to).flatMap((chat, at) => {
    const place = places.get(chat);
    return place === undefined ? [] : place - (seen.from + at);
  });
  return drifts.reduce((least, drift) => (Math.abs(drift) < Math.abs(least) ? drift : least), drifts[0] ?? 0);
}

/**
 * Holds the visible rows still while others rise past them: scrolls along, and gives the places moved so far. Left to
 * itself, the browser would follow the first visible row, even to the top of the list.
 */
export function useDrift(
  rows: RefObject<HTMLElement | null>,
  { chats, choice }: ChosenChats,
  view: RefObject<ListView>,
): number {
  const [shown, setShown] = useState({ chats, choice, drift: 0 });
  if (shown.chats !== chats) {
    const rise = shown.choice === choice ? findDrift(shown.chats, chats, view.current.seen) : 0;
    setShown({ chats, choice, drift: shown.drift + rise });
  }
  const { drift } = shown;
  const followed = useRef(drift);
  useLayoutEffect(() => {
    const { seen, rowHeight } = view.current;
    const rise = drift - followed.current;
    const top = rise * rowHeight;
    followed.current = drift;
    view.current = { seen: { from: seen.from + rise, to: seen.to + rise }, rowHeight };
    // in the frame that shows the rows: done here, the page would be laid out once more
    if (top !== 0)
      requestAnimationFrame(() => rows.current?.parentElement?.scrollBy({ top, behavior: "instant" }));
  }, [rows, drift, view]);
  return drift;
}
