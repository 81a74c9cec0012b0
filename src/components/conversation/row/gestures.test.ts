/*
 * Drives a fresh `RowGestures` with invented presses and checks which row callbacks ran, in order.
 * Each fake row writes its calls to `done` and its last offset to `shift`. Time is simulated:
 * `now` stamps the presses while fake timers run the holds, and `wait` moves both together.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { type Press, type PressedRow, RowGestures } from "./gestures";

let gestures: RowGestures;
let done: string[];
/** How far the row was drawn aside, last. */
let shift: number;
let now: number;

beforeEach(() => {
  vi.useFakeTimers();
  gestures = new RowGestures();
  [done, shift, now] = [[], 0, 10_000];
});
afterEach(() => vi.useRealTimers());

const row = (key: string, isSent = true): PressedRow => ({
  key,
  isSent,
  shift: (dx) => {
    shift = dx;
  },
  capture: () => done.push("capture"),
  openMenu: () => done.push(`menu ${key}`),
  reply: () => done.push(`reply ${key}`),
  react: () => done.push(`react ${key}`),
  copy: () => done.push(`copy ${key}`),
});
const press = (clientX: number, clientY = 300, pointerType = "touch"): Press => ({
  pointerId: 1,
  pointerType,
  isPrimary: true,
  clientX,
  clientY,
  timeStamp: now,
});
/**
 * Taps and flicks are measured by time stamps, holds by timers; moving just one of the two would
 * let them disagree.
 */
const wait = (ms: number) => {
  now += ms;
  vi.advanceTimersByTime(ms);
};
/**
 * Two taps in a row start 140 ms apart, within the 320 ms that add them up, and each lifts after
 * 40 ms, long before a hold.
 */
const tap = (target: PressedRow) => {
  gestures.down(target, press(200));
  wait(40);
  gestures.up(press(200));
  wait(100);
};
/** One finger's way, a step every 20 ms. */
const draw = (...points: Array<[x: number, y?: number]>) => {
  gestures.down(row("a"), press(...points[0]!));
  for (const point of points.slice(1)) {
    wait(20);
    gestures.move(press(...point));
  }
};

it.each([
  ["one tap does nothing by itself", [row("a")], []],
  ["two react", [row("a"), row("a")], ["react a"]],
  ["three copy as well", [row("a"), row("a"), row("a")], ["react a", "copy a"]],
  ["on different rows they don't add up", [row("a"), row("b"), row("a")], []],
  ["what is still on its way takes no reaction", [row("a", false), row("a", false)], []],
])("%s", (_, rows, expected) => {
  for (const target of rows) tap(target);
  // Long enough for a hold to fire, had lifting the finger not stopped its timer.
  wait(1000);
  expect(done).toEqual(expected);
});

it("leaves two quick taps on a control to it, which can still be held", () => {
  for (let time = 0; time < 2; time++) {
    gestures.down(row("a"), press(200), true);
    gestures.up(press(200));
    wait(100);
  }
  // The taps on the control left the count at zero, so this one counts as the first and brings no
  // reaction.
  tap(row("a"));
  expect(done).toEqual([]);
  gestures.down(row("a"), press(200), true);
  wait(450);
  expect(done).toEqual(["menu a"]);
});

it("opens the menu for a finger that rests, and knows the browser's second word about it", () => {
  gestures.down(row("a"), press(200));
  // A finger trembles: 4 px across and 5 px along stay below the limits for a swipe (8) and a
  // scroll (10), so the hold goes on.
  gestures.move(press(204, 305));
  wait(449);
  expect(done).toEqual([]);
  wait(1);
  expect(done).toEqual(["menu a"]);
  expect([gestures.isRepeated(now + 60), gestures.isRepeated(now + 1100)]).toEqual([true, false]);
});

it("answers a message that is drawn aside far enough, or flicked", () => {
  // The step to 212 is 12 px across and starts the swipe; 250 makes it 50 px, past the 45 that
  // reply at any speed.
  draw([200], [212], [250]);
  expect(shift).toBe(50);
  gestures.up(press(250));
  expect([shift, ...done]).toEqual([0, "capture", "reply a"]);
  expect([gestures.hasJustSwiped(now + 300), gestures.hasJustSwiped(now + 400)]).toEqual([true, false]);

  done = [];
  // A flick: 35 px is short of 45 but beyond 28, and in 40 ms it makes about 0.9 px per ms, above
  // the 0.5 needed.
  draw([200], [185], [165]);
  gestures.up(press(165));
  expect(done).toEqual(["capture", "reply a"]);

  done = [];
  draw([200], [185], [165]);
  // The same 35 px now take 440 ms, under 0.1 px per ms, so the row goes back without a reply.
  wait(400);
  gestures.up(press(165));
  expect(done).toEqual(["capture"]);
  // The finger goes 180 px, but the row stops at 90.
  draw([200], [185], [20]);
  expect(shift).toBe(-90);
});

it.each<[string, Array<[number, number?]>]>([
  [
    "scrolls",
    [
      [200, 300],
      [204, 340],
      [260, 345],
    ],
  ],
  ["goes back from the screen's edge", [[20], [60], [140]]],
])("leaves a finger alone that %s", (_, way) => {
  // In the first way, 40 px along against 4 across lets the finger go, and the later move across
  // can't take it back. In the second, the press starts at 20, inside the 32 px edge, so its first
  // move across cancels it.
  draw(...way);
  wait(1000);
  gestures.up(press(260));
  expect([shift, ...done]).toEqual([0]);
});

it("takes two quick scrolls for no double tap", () => {
  gestures.down(row("a"), press(200));
  // Cancelling clears the count, so the next press is a first tap and not the second that would
  // react.
  gestures.cancel();
  wait(100);
  gestures.down(row("a"), press(200));
  expect(done).toEqual([]);
});

it("leaves the mouse its own ways", () => {
  gestures.down(row("a"), press(200, 300, "mouse"));
  // A mouse press is never held, so neither this move nor the long wait finds anything to act on.
  gestures.move(press(290, 300, "mouse"));
  wait(1000);
  expect([gestures.isTouch, shift, ...done]).toEqual([false, 0]);
});
