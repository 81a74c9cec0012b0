/*
 * Checks how a pet's next pose and place are chosen and how a bubble's edge is cut around
 * obstacles. Chance is replaced by rolls fixed in advance, so every choice has one right answer. A
 * set of dice is used up as it is rolled: where several calls share one, their order matters.
 */
import { expect, it } from "vitest";
import { choosePlace, choosePose, weightedPick } from "./choosing";
import { cutPieces } from "./perches";

const day = new Date(2026, 4, 10, 12);
const night = new Date(2026, 4, 10, 2);
const poses = { sit: { file: "" }, lie: { file: "" }, sleep: { file: "" }, walk: { file: "" } };
/** Gives these numbers one after another. */
const dice =
  (...numbers: number[]) =>
  () =>
    numbers.shift() ?? 0;

it("picks by weight", () => {
  const choices = [1, 3].map((w) => ({ pose: `p${w}`, min: 1, max: 2, target: "any" as const, w }));
  // The weights add up to 4, so `p1` owns the first quarter: 0 and 0.2 fall in it, 0.3 does not. A
  // roll of 1, which `Math.random` never gives, must still find the last choice.
  expect([0, 0.2, 0.3, 1].map((roll) => weightedPick(choices, () => roll)?.pose)).toEqual([
    "p1",
    "p1",
    "p3",
    "p3",
  ]);
});

it("does what its species can, sleeps at night and never walks for who wants stillness", () => {
  const situation = { mood: "content", pack: { poses }, isGroup: false, isStill: false, time: day };
  expect(choosePose({ ...situation, time: night }, dice(0.5))).toMatchObject({
    pose: "sleep",
    target: "owner",
  });
  expect(choosePose({ ...situation, mood: "hungry", time: night }, dice(0)).pose).toBe("walk");
  // Every plain object inherits `constructor`, so a careless lookup by mood would find a function
  // here.
  expect(choosePose({ ...situation, mood: "constructor" }, dice(0)).pose).toBe("sit");
  // Three calls draw from this one queue; once its four numbers are gone, every roll is 0.
  const walks = dice(0.6, 0.6, 0.6, 0.5);
  expect(choosePose(situation, walks)).toMatchObject({ pose: "walk", target: "any" });
  expect(choosePose({ ...situation, isStill: true }, walks).pose).toBe("sit");
  expect(choosePose({ ...situation, isGroup: true }, walks)).toMatchObject({ pose: "walk", target: "owner" });
});

it("walks to the far end of its message, and rests with those whom its pose is meant for", () => {
  const [own, other] = [
    { own: true, left: 100, right: 200 },
    { own: false, left: 0, right: 50 },
  ];
  const current = { perch: own, x: 120 };
  // From 120 the left end is 20 px away and the right end 80, so the walk goes to 200.
  expect(choosePlace({ pose: "walk", target: "any" }, [own, other], current, dice(0))).toEqual({
    perch: own,
    x: 200,
  });
  expect(choosePlace({ pose: "scratch", target: "other" }, [own, other], current, dice(0, 0.5))).toEqual({
    perch: other,
    x: 25,
  });
  // Nobody else's perch is there, so its own has to do.
  expect(choosePlace({ pose: "lie", target: "other" }, [own], null, dice(0, 0))).toEqual({
    perch: own,
    x: 100,
  });
});

it("cuts obstacles out of an edge", () => {
  const cut = (...cuts: Array<[number, number]>) =>
    cutPieces(
      { left: 0, right: 100 },
      cuts.map(([left, right]) => ({ left, right })),
    ).map(({ left, right }) => [left, right]);
  expect(cut([120, 150])).toEqual([[0, 100]]);
  // The first cut leaves 0–30 and 40–100. The second misses the left piece and turns the other
  // into 40–35, which is dropped for being inside out, and 60–100.
  expect(cut([30, 40], [35, 60])).toEqual([
    [0, 30],
    [60, 100],
  ]);
  expect(cut([-10, 110])).toEqual([]);
});
