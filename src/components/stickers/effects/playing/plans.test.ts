/*
 * Checks the plans EffectPlanner makes for a window of 390 by 844. Seeded randomness makes each
 * run give the same places, while start and end times follow from constants alone and are compared
 * exactly.
 */
import { expect, it } from "vitest";
import { seededRandom } from "@/platform/markup";
import { EffectPlanner } from "./plans";

const room = { width: 390, height: 844 };
const planner = (text: { width: number; height: number } | null = null, seed = 7) =>
  new EffectPlanner(room, text, seededRandom(seed));

it("lets the rain pile up at the bottom, never above the middle", () => {
  const { pieces, taps, fadeAtMs, endAtMs } = planner().plan("rain");
  expect(pieces).toHaveLength(24);
  // The gaps fall from 184 ms to 70 ms and add up to 2750; every third of the 24 drops taps, which
  // makes 8. The fade comes 2200 ms after the last start, the end 1000 ms after that.
  expect([pieces.at(-1)!.startMs, taps.length, taps[1], fadeAtMs, endAtMs]).toEqual([
    2750,
    8,
    pieces[3]!.startMs + 620,
    4950,
    5950,
  ]);
  const tops = pieces.map(({ y }) => y);
  expect(Math.min(...tops)).toBeGreaterThanOrEqual(0.55 * room.height);
  // later drops lie on earlier ones
  const mean = (list: number[]) => list.reduce((sum, top) => sum + top, 0) / list.length;
  expect(mean(tops.slice(12))).toBeLessThan(mean(tops.slice(0, 12)) - 30);
});

it("throws a big one among the others of a burst, and all of them onto the screen", () => {
  // The big copy's turn and all places are random, so one seed would prove little.
  for (let seed = 0; seed < 40; seed++) {
    const { pieces, endAtMs } = planner(null, seed).plan("burst");
    const big = pieces.filter(({ w }) => w === Math.round(390 * 0.95));
    // The eleven listed gaps make 2990 ms and nine more of 85 ms make 3755; 700 ms until the fade
    // and 1000 ms after it give 5455.
    expect([pieces.length, pieces[1]!.startMs, pieces.at(-1)!.startMs, endAtMs]).toEqual([
      20, 1000, 3755, 5455,
    ]);
    expect(big).toHaveLength(1);
    expect(big[0]!.id).toSatisfy((id: number) => id >= 8 && id <= 15);
    for (const { x, y, w, h } of pieces) expect(x >= 0 && y >= 0 && x + w <= 390 && y + h <= 844).toBe(true);
  }
});

// A picture's side is 90% of 390, so 351, and for rage 76% of that, 267. The wide text would grow
// 1.9 times, but 92% of the window's width stops it at about 1.28.
it.each([
  ["scream", null, { x: 20, y: 247, w: 351, h: 351 }, 1700],
  ["rage", null, { x: 62, y: 289, w: 267, h: 267 }, 2400],
  ["scream", { width: 50, height: 40 }, { w: 125, h: 100, k: 2.5 }, 1700],
  // as wide as the screen lets it be
  ["rage", { width: 280, height: 60 }, { w: 358.8, k: (0.92 * 390) / 280 }, 2400],
] as const)("shows one %s in the middle, for a text of %j", (kind, text, place, endAtMs) => {
  const { pieces, ...rest } = planner(text).plan(kind);
  // The rest holds no fadeAtMs: these copies end by themselves.
  expect(rest).toEqual({ taps: [], endAtMs });
  expect(pieces).toMatchObject([
    Object.fromEntries(Object.entries(place).map(([key, value]) => [key, expect.closeTo(value, 1)])),
  ]);
});
