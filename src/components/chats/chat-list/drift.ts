import { type RefObject, useLayoutEffect, useRef, useState } from "react";
import type { Chat } from "@/server/api/records";

/** Rows from `from` up to, but not including, `to`. */
export interface RowRange {
  from: number;
  to: number;
}

export interface ChosenChats {
  chats: readonly Chat[];
  /** What was searched for: with something else the list begins anew. */
  choice: string;
}

/** What one sees of the list, as it was last measured. */
export interface ListView {
  seen: RowRange;
  rowHeight: number;
}

/**
 * So many places further down stands what one reads, since others have risen past it. Where the newest chat is in sight
 * nothing drifts: to follow would hide the next one, and lead further down with each.
 */
export function findDrift(before: readonly Chat[], now: readonly Chat[], seen: RowRange): number {
  if (seen.from === 0) return 0;
  const places = new Map(now.map((chat, at) => [chat, at]));
  // a chat with news is another record: it goes to the top, and nobody wants to be taken along
  const drifts = before.slice(seen.from, seen.to).flatMap((chat, at) => {
    const place = places.get(chat);
    return place === undefined ? [] : place - (seen.from + at);
  });
  return drifts.reduce((least, drift) => (Math.abs(drift) < Math.abs(least) ? drift : least), drifts[0] ?? 0);
}

/**
 * Holds still what one reads while other rows rise past it: gives its drift since the list is there, and scrolls along.
 * The browser would follow the first row that one sees, also to the top of the list.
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
    // in the frame that shows the rows: here, the page would be laid out once more for it
    if (top !== 0)
      requestAnimationFrame(() => rows.current?.parentElement?.scrollBy({ top, behavior: "instant" }));
  }, [rows, drift, view]);
  return drift;
}
