/*
 * Checks the pure arithmetic behind video notes with plain numbers, so that no element, player or
 * page layout is needed.
 */
import { expect, it } from "vitest";
import { flightOf, isFlung, opacityAt } from "./flinging";
import { formatNoteTime } from "./player";
import { rimFraction } from "./rim";
import { bigNoteSize } from "./sizes";

it("writes times with two digits each", () => {
  // A fraction is cut off, not rounded, minutes run on past 59, and null or a negative time reads
  // as zero.
  expect([5, 65.9, 6000, null, -3].map(formatNoteTime)).toEqual([
    "00:05",
    "01:05",
    "100:00",
    "00:00",
    "00:00",
  ]);
});

it.each([
  ["a short flick", { x: 50, y: 0 }, 60, true],
  ["the same way, slowly", { x: 50, y: 0 }, 600, false],
  ["a long way", { x: 0, y: -80 }, 2000, true],
])("throws the widget away by %s or not", (_what, offset, elapsedMs, isGone) => {
  expect(isFlung(offset, elapsedMs)).toBe(isGone);
});

it("lets it fly on in its direction, fainter with the way", () => {
  // The offset is 50 long and the flight 600: both parts grow twelvefold, which keeps the
  // direction.
  expect(flightOf({ x: 30, y: -40 })).toEqual({ x: 360, y: -480 });
  expect([opacityAt({ x: 160, y: 0 }), opacityAt({ x: 900, y: 0 })]).toEqual([0.5, 0]);
});

it("enlarges a note by the room beside it", () => {
  const area = { left: 0, right: 800 };
  expect(bigNoteSize({ left: 12, right: 188 }, area)).toBe(420);
  // The note stands at the right, so it grows leftwards: 388 - 0 is more than 400 - 212, and 388 -
  // 16 gives 372.
  expect(bigNoteSize({ left: 212, right: 388 }, { left: 0, right: 400 })).toBe(372);
  expect(bigNoteSize({ left: 0, right: 150 }, { left: 0, right: 160 })).toBe(176);
  // a phone on its side
  expect([300, 150].map((height) => bigNoteSize({ left: 12, right: 188 }, area, height))).toEqual([284, 176]);
});

it("finds the nearest place on the rim, and none in the middle of the note", () => {
  const points = Array.from({ length: 10 }, (_, x) => ({ x: x * 20, y: 0 }));
  // Point 3 at (60, 0) is about 30.07 away, within the reach of 36, and 3 / 10 is 0.3.
  expect(rimFraction(points, 62, 30)).toBe(0.3);
  expect(rimFraction(points, 62, 37)).toBeNull();
});
