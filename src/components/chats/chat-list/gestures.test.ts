/*
 * Checks the arithmetic behind the chat list without drawing anything: where a touched row comes
 * to rest, how far a pull goes, where a lifted row and its menu stand, which rows are drawn, and
 * which hold still when the order changes. Each test calls a pure function with plain numbers or
 * short strings, in which a letter stands for a chat. Limits are tested from both sides, so a
 * changed constant shows up here.
 */
import { describe, expect, it } from "vitest";
import type { Chat } from "@/server/api/records";
import { coverRange } from "./drawn-rows";
import { findDrift, type RowRange } from "./drift";
import { type RowSide, shiftUnderFinger, sideAfterTouch } from "./gestures";
import { longestLevel, placeLifted } from "./menus/place";
import { findStaying } from "./row-places";
import { isEnoughToRefresh, pullFor } from "./usePullToRefresh";

const BOTH: RowSide[] = ["left", "right"];

// Columns: the side open before, the finger's travel across and down, the side open after. The
// pairs 45/46 and 25/26 fix the limits: the lower number changes nothing, the next one does.
it.each<[RowSide | null, number, number, RowSide | null]>([
  [null, -46, 0, "left"],
  [null, -45, 0, null],
  [null, 46, 0, "right"],
  // closing takes less than opening
  ["left", 26, 0, null],
  ["left", 25, 0, "left"],
  // a long pull back closes and doesn't open the other side
  ["left", 90, 0, null],
  ["right", -30, 0, null],
  ["right", -50, 0, "left"],
  // not horizontal enough
  [null, -50, 40, null],
  ["left", 50, 40, "left"],
])("a row open to %s, touched by %i/%i, stands %s", (side, dx, dy, after) =>
  expect(sideAfterTouch(side, { dx, dy })).toBe(after),
);

// A row open to the left starts at -80, so 50 back gives -30. Past 80 the row lags: 200 of travel
// moves it less than 105, and towards a side without a button less than 25.
it("follows the finger up to its button, then ever less", () => {
  expect(shiftUnderFinger(null, -60, BOTH)).toBe(-60);
  expect(shiftUnderFinger("left", 50, BOTH)).toBe(-30);
  const beyond = shiftUnderFinger(null, -200, BOTH);
  expect(beyond).toBeLessThan(-80);
  expect(beyond).toBeGreaterThan(-105);
  expect(shiftUnderFinger(null, 200, ["left"])).toBeLessThan(25);
});

// Only the expected pull is rounded; the refresh check gets the exact value. Its limit lies
// somewhere between the pulls of the first two cases, and an upward travel gives no pull at all.
it.each([
  [150, 68, false],
  [160, 73, true],
  [300, 110, true],
  [-20, 0, false],
])("pulls the list %i px down as %i px", (travel, pull, refreshes) => {
  expect(Math.round(pullFor(travel))).toBe(pull);
  expect(isEnoughToRefresh(pullFor(travel))).toBe(refreshes);
});

describe("the lifted row", () => {
  // The margin of 12 comes on top of the insets: the highest place is 47 + 12 = 59, the lowest
  // edge 844 - 34 - 12 = 798.
  const room = { width: 390, height: 844, insetTop: 47, insetBottom: 34, textScale: 1 };
  const row = (top: number) => ({ top, left: 0, width: 390, height: 76 });
  const menu = { menuRows: 5, hasPeek: true };

  // The menu takes 5 * 44 + 40 = 260 and ends at 798, so it starts at 538. Row and peek end at 74
  // + 76 + 380 = 530, which leaves 8 for the gaps.
  it("has a look into the chat below it, and its menu on the screen", () => {
    const place = placeLifted(row(700), room, menu);
    expect([place.top, place.peekHeight]).toEqual([74, 380]);
    expect(place.menuTop + 5 * 44 + 40).toBe(room.height - room.insetBottom - 12);
    const onSmallPhone = placeLifted(row(500), { ...room, height: 700 }, menu);
    expect([onSmallPhone.top, onSmallPhone.peekHeight]).toEqual([59, 251]);
  });

  it("moves no further than it must", () => {
    const place = placeLifted(row(300), room, { ...menu, hasPeek: false });
    expect([place.from, place.top, place.peekHeight]).toEqual([300, 300, 0]);
    expect(placeLifted(row(10), room, { ...menu, hasPeek: false }).top).toBe(59);
  });

  // The lowest edge is 514 here. Without the menu's 260, the top 59 and the row's 76, at most 119
  // would be left for the peek, and that is given up.
  it("shows no peek where it would be a slit", () => {
    expect(placeLifted(row(100), { ...room, height: 560 }, menu).peekHeight).toBe(0);
  });

  // Five items of 88 need 440, but between the row's end at 135 and the edge at 454 there are only
  // 319. The row goes to the top and the menu's height is capped.
  it("gives a menu of large text the room that is left, to scroll in", () => {
    const place = placeLifted(row(300), { ...room, height: 500, textScale: 2 }, { ...menu, itemHeight: 88 });
    expect([place.top, place.peekHeight]).toEqual([59, 0]);
    expect(place.menuTop + place.menuMaxHeight).toBe(500 - room.insetBottom - 12);
  });

  // A nested level counts one more than its entries: 4 give 5, which beats the 3 above it.
  it("keeps room for the longest level of its menu", () => {
    expect(longestLevel([{}, { sub: [1, 2, 3, 4] }, {}])).toBe(5);
    expect(longestLevel([{}, {}, {}])).toBe(3);
  });
});

// Columns: drawn, seen, expected. In the third case `to` is cut to 110 + 24 = 134 by the default
// `kept`, while `from` only moves up to 99. In the last one the ranges don't touch, so the old
// rows are dropped at once.
it.each<[string, RowRange, RowRange, RowRange]>([
  ["nothing to do", { from: 0, to: 30 }, { from: 0, to: 12 }, { from: 0, to: 30 }],
  ["all that a tall window shows", { from: 0, to: 16 }, { from: 0, to: 40 }, { from: 0, to: 40 }],
  [
    "a row above, without those far below",
    { from: 100, to: 150 },
    { from: 99, to: 110 },
    { from: 99, to: 134 },
  ],
  ["a jump", { from: 0, to: 30 }, { from: 500, to: 512 }, { from: 500, to: 512 }],
])("draws of a long list what is seen at once: %s", (_, drawn, seen, next) =>
  expect(coverRange(drawn, seen)).toEqual(next),
);

it.each([
  ["one rises to the top", "eabcdf", "abcdf"],
  ["one sinks", "bcdeaf", "bcdef"],
  ["two rise, one of them past the other", "fcabde", "abde"],
  ["nothing has changed", "abcdef", "abcdef"],
])("when rows change places, as few as possible move: %s", (_, after, staying) => {
  // Turns letters into their old places: "eabcdf" is 4, 0, 1, 2, 3, 5, of which 0, 1, 2, 3, 5
  // stay, the longest run that still rises.
  const places = (ids: string) => [...ids].map((id) => "abcdef".indexOf(id));
  expect([...findStaying(places(after))]).toEqual(places(staying));
});

// A capital letter is the same chat with a new record. In the first case d, e and f are seen; d
// and e moved by 2, f by -5, and the smallest move wins.
it.each([
  ["others rise past it", "fgabcde", 3, 2],
  ["the first of them rises itself", "Dabcefg", 3, 0],
  ["all have news", "DEFGabc", 3, 0],
  ["one further up was deleted", "bcdefg", 3, -1],
  ["the newest chat is in sight", "fgabcde", 0, 0],
])("finds how far what one reads has moved down the list: %s", (_, after, from, drift) => {
  // One object for each letter, shared by both lists, because `findDrift` looks chats up by
  // identity: fresh objects would never be found, and each drift would be 0.
  const records = new Map([..."abcdefgDEFG"].map((id) => [id, { id } as Chat]));
  const list = (ids: string) => [...ids].map((id) => records.get(id)!);
  expect(findDrift(list("abcdefg"), list(after), { from, to: from + 3 })).toBe(drift);
});
