/*
 * Tables for three rules of the feed: whether a scroll ends or begins following the newest
 * message, which message is the first unread, and which rows stay drawn when the list changes.
 * Each case changes little from a usual one, and its title or comment says what makes the
 * difference. The last test feeds each window into the next call, as its rule works over many
 * messages.
 */
import { describe, expect, it } from "vitest";
import type { Row } from "@/stores/conversation";
import { followAfterScroll, type Scrolled } from "./after-scroll";
import { keepWindow, sliceOf } from "./row-window";
import type { Folded } from "./rows";
import { findFirstUnread } from "./unread";

describe("whether the view follows the newest message", () => {
  // A user scrolling away from a followed end; each case below overrides what differs. The limit
  // of 80 px itself no longer counts as near.
  const usual: Scrolled = {
    distance: 300,
    endsWithNewest: true,
    isPinned: true,
    isByUser: true,
    isGuarded: false,
  };
  it.each<[string, Partial<Scrolled>, boolean | "back"]>([
    ["ends when the user leaves it", {}, false],
    ["goes on when nobody meant to leave it", { isByUser: false }, "back"],
    ["goes on while the page itself scrolls", { isGuarded: true }, true],
    ["begins near the end", { isPinned: false, distance: 79 }, true],
    ["doesn't begin before", { isPinned: false, distance: 80 }, false],
    [
      "doesn't begin at the end of an old page",
      { isPinned: false, distance: 0, endsWithNewest: false },
      false,
    ],
  ])("%s", (_, fields, expected) => {
    expect(followAfterScroll({ ...usual, ...fields })).toBe(expected);
  });
});

/** "." is read, "!" isn't; a "|" stands where a page begins. */
function readMarks(marks: string): [rows: Row[], edges: Set<string>] {
  const rows: Row[] = [];
  const edges = new Set<string>();
  for (const mark of marks) {
    // Taken before anything is pushed, so "|" marks the row that comes next: in "....|!!!!!" the
    // edge is "4".
    const _key = `${rows.length}`;
    if (mark === "|") edges.add(_key);
    else rows.push({ _key, is_read: mark === "." } as Row);
  }
  return [rows, edges];
}

// In the first case the count points to 10 - 7 = 3, but the read marks end at 5, and the later one
// wins. With an edge at 4 the marks aren't believed, and 9 - 7 = 2 stands. With fewer rows than
// the count, only a change from read to unread gives an answer.
it.each<[string, number, number | undefined]>([
  [".....!!!!!", 7, 5], // it counted what nobody sees
  ["..!!!!!!!!!!", 7, 5], // more have come since
  ["..........", 7, 3], // opening has marked them as read
  ["!!!", 3, 0],
  ["....|!!!!!", 7, 2], // opening has marked the older page as read
  ["....!|!!!!", 7, 4], // it came before that
  ["...!!", 9, 3],
  [".....", 9, undefined],
  ["!!!!!", 9, undefined],
  ["", 2, undefined],
])("finds in %s with %i unread the first one", (marks, count, expected) => {
  const [rows, edges] = readMarks(marks);
  const found = findFirstUnread(rows, count, edges);
  expect(found && Number(found._key)).toBe(expected);
});

const folded = (from: number, to: number, without?: number): Folded[] =>
  Array.from({ length: to - from }, (_, at) => [`${from + at}`]).filter(([key]) => key !== `${without}`);

it.each<[string, Folded[], boolean, [first: string, last: string]]>([
  ["keeps its rows when older ones come", folded(0, 200), false, ["120", "149"]],
  ["leaves new ones for later while one reads", folded(100, 230), false, ["120", "149"]],
  ["follows the newest", folded(100, 201), true, ["120", "200"]],
  ["keeps the others when its first row is gone", folded(100, 200, 120), false, ["121", "149"]],
  ["begins at the end of another place", folded(500, 560), false, ["536", "559"]],
])("a window on rows 120 to 149 of 200 %s", (_, after, followsNewest, expected) => {
  // Counted from the end of the hundred rows: 80 back is index 20, and 50 stay below, so keys
  // "120" to "149" are drawn.
  const held = { rowWindow: 80, below: 50 };
  const [from, to] = sliceOf(after.length, keepWindow(held, folded(100, 200), after, followsNewest));
  expect([after[from]?.[0], after[to - 1]?.[0]]).toEqual(expected);
});

// Each message adds one row and drops six, so 300 becomes 295, then 290, down to 120. From there
// the window grows by one until it passes 120 and drops again.
it("lets go of rows far above, a few with each new one", () => {
  let [window, feed] = [{ rowWindow: 300, below: 0 }, folded(0, 300)];
  const sizes = Array.from({ length: 60 }, (_, at) => {
    const next = folded(0, 301 + at);
    window = keepWindow(window, feed, next, true);
    feed = next;
    return window.rowWindow;
  });
  // The first size has no predecessor in the list and is compared with the 300 at the start.
  expect(Math.max(...sizes.map((size, at) => (sizes[at - 1] ?? 300) - size))).toBeLessThan(10);
  expect(sizes.at(-1)).toBeLessThanOrEqual(121);
});
