/*
 * Checks the crop geometry with plain numbers, without rendering anything. The cases share one
 * picture and one starting frame, whose lower right corner is at 300, 200.
 */
import { expect, it } from "vitest";
import { dragCrop, type Grip, gripAt, largestIn, type Rectangle } from "./cropping";

const PICTURE = { width: 400, height: 300 };
const START: Rectangle = { x: 100, y: 100, width: 200, height: 100 };
const TOP_LEFT = { isRight: false, isBottom: false };
const BOTTOM_RIGHT = { isRight: true, isBottom: true };

// The columns are name, grip, drag distance, ratio, and the expected x, y, width and height. With
// ratio 1 and a drag of 500 there is room for 300 by 200, so the height limits the square to 200.
// With ratio 2 the shortest width is 96, which keeps the height at 48.
it.each<[string, Grip, [number, number], number | null, [number, number, number, number]]>([
  ["moves up to the border", "whole", [-500, 500], null, [0, 200, 200, 100]],
  ["grows up to the border", BOTTOM_RIGHT, [500, 500], null, [100, 100, 300, 200]],
  ["never turns over", BOTTOM_RIGHT, [-500, -500], null, [100, 100, 48, 48]],
  ["keeps the far corner", TOP_LEFT, [50, 20], null, [150, 120, 150, 80]],
  ["keeps its ratio", BOTTOM_RIGHT, [80, 0], 2, [100, 100, 280, 140]],
  ["keeps its ratio where the height ends", BOTTOM_RIGHT, [500, 0], 1, [100, 100, 200, 200]],
  ["keeps its ratio when small", BOTTOM_RIGHT, [-500, 0], 2, [100, 100, 96, 48]],
])("%s", (_, grip, [x, y], ratio, expected) => {
  const { x: left, y: top, width, height } = dragCrop(START, grip, { x, y }, PICTURE, ratio);
  expect([left, top, width, height]).toEqual(expected);
});

it("never reaches beyond the picture, however little room a corner has", () => {
  // Only 30 pixels are left to the right edge, fewer than the shortest side of 48, so the room has
  // to win. At 16 / 9 that makes 30 by 16.875.
  const narrow = { x: 370, y: 0, width: 30, height: 60 };
  for (const ratio of [null, 16 / 9, 9 / 16]) {
    const { x, y, width, height } = dragCrop(narrow, BOTTOM_RIGHT, { x: -10, y: 0 }, PICTURE, ratio);
    expect(x + width).toBeLessThanOrEqual(PICTURE.width);
    expect(y + height).toBeLessThanOrEqual(PICTURE.height);
  }
});

it("takes hold of the corner near the finger, or of what is inside", () => {
  // The second point is exactly 28 from its corner on both axes, which still counts. The last is
  // 40 to the left of the frame and takes hold of nothing.
  const grips = [
    [80, 120],
    [328, 228],
    [200, 150],
    [60, 150],
  ].map(([x = 0, y = 0]) => gripAt(START, { x, y }));
  expect(grips).toEqual([TOP_LEFT, BOTTOM_RIGHT, "whole", null]);
});

it("begins in the middle, as large as the ratio allows", () => {
  // Full width gives a height of 400 / (16 / 9) = 225, and half of the remaining 75 goes above.
  expect(largestIn(PICTURE, 16 / 9)).toEqual({ x: 0, y: 37.5, width: 400, height: 225 });
  expect(largestIn(PICTURE, 1)).toEqual({ x: 50, y: 0, width: 300, height: 300 });
  expect(largestIn(PICTURE, null)).toEqual({ x: 0, y: 0, ...PICTURE });
});
