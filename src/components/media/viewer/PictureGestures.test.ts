/*
 * Drives PictureGestures with made-up fingers and times, without a page. A fake viewer writes what
 * it is told into `told`, while `placed` reads where the picture, the strip and the drop stand.
 * Fake timers carry the waiting taps and slides to their end, so each test compares the calls and
 * the final view. Event times are passed in by hand and are independent of those timers.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { PictureGestures, type Step, type ViewerSide } from "./PictureGestures";

const AREA = { width: 400, height: 800 };
/**
 * Fills the width and leaves room above and below. At a scale of 2.5 it measures 1000 by 750, so
 * it can be moved 300 pixels to either side but not up or down.
 */
const PICTURE = { width: 400, height: 300 };

let told: string[];
let neighbours: Step[];
let takesDoubleTap: boolean;
let gestures: PictureGestures;

/**
 * Measured anew at each call, so a test can put in another shape after the gestures have been
 * created.
 */
let picture = PICTURE;

const viewer: ViewerSide = {
  measure: () => ({ area: AREA, picture }),
  hasNeighbour: (step) => neighbours.includes(step),
  turn: (step) => {
    told.push(`turn ${step}`);
    // The real viewer resets the gestures once the index has changed; here it happens straight
    // away.
    gestures.reset();
  },
  tap: (isOnPicture) => told.push(isOnPicture ? "tap" : "tap beside"),
  doubleTap: () => {
    if (takesDoubleTap) told.push("heart");
    return takesDoubleTap;
  },
  close: () => told.push("close"),
};

beforeEach(() => {
  vi.useFakeTimers();
  told = [];
  neighbours = [1, -1];
  takesDoubleTap = false;
  picture = PICTURE;
  gestures = new PictureGestures(viewer);
});
afterEach(() => vi.useRealTimers());

let clock = 0;
function drag(x: number, y: number, ms: number): void {
  // A full second between gestures keeps taps of separate calls from counting as one double tap.
  clock += 1000;
  gestures.down(1, { x: 0, y: 0 }, clock);
  gestures.move(1, { x, y });
  gestures.up(1, clock + ms);
  vi.runAllTimers();
}
function tapTwice(x = 0, y = 0): void {
  clock += 1000;
  // The second tap is 200 ms after the first, within the 300 allowed. Timers run only after both,
  // so the first one is cancelled before it can count as a single tap.
  for (const time of [clock, clock + 200]) {
    gestures.down(1, { x, y }, time);
    gestures.up(1, time + 20);
  }
  vi.runAllTimers();
}
const placed = () => {
  const { picture, strip, drop } = gestures.view.get();
  // Adding 0 turns -0 into 0, since toEqual tells the two apart.
  return [picture.scale, picture.x, picture.y, strip, drop].map((value) => Math.round(value * 100) / 100 + 0);
};

// Speed decides between the lengths: 50 pixels in 80 ms is 0.625 per ms and above the 0.5 needed
// to turn, while in 200 ms it is 0.25. Downwards, 45 pixels in 50 ms is 0.9, above the 0.6 needed
// to close.
it.each<[string, number, number, number, string[]]>([
  ["a quick short swipe turns", -50, 0, 80, ["turn 1"]],
  ["the same slowly springs back", -50, 0, 200, []],
  ["a long one turns at any speed", 60, 0, 5000, ["turn -1"]],
  ["a quick flick down closes", 3, 45, 50, ["close"]],
  ["a slow one doesn't", 0, 100, 900, []],
  ["a long one always does", 0, 111, 5000, ["close"]],
  ["upwards nothing happens", 0, -200, 100, []],
  ["a trembling finger taps", 4, 4, 50, ["tap"]],
])("%s", (_, x, y, ms, expected) => {
  drag(x, y, ms);
  expect(told).toEqual(expected);
  // Closing leaves the drop where the finger let go, so the resting place is checked for the other
  // cases only.
  if (expected[0] !== "close") expect(placed()).toEqual([1, 0, 0, 0, 0]);
});

it("follows at a third of the way towards a side without a picture, and springs back", () => {
  neighbours = [];
  gestures.down(1, { x: 0, y: 0 }, 0);
  gestures.move(1, { x: -90, y: 0 });
  expect(placed()).toEqual([1, 0, 0, -30, 0]);
  gestures.up(1, 100);
  vi.runAllTimers();
  expect([placed(), told]).toEqual([[1, 0, 0, 0, 0], []]);
});

it("moves a strip along itself first, and turns from its end", () => {
  // The strip is 600 pixels wider than the area, so it can move 300 each way. The first drag
  // reaches -250 and the second stops at -300; the third finds no room left and turns instead.
  picture = { width: 1000, height: 80 };
  drag(-250, 0, 50);
  expect([placed(), told]).toEqual([[1, -250, 0, 0, 0], []]);
  drag(-250, 0, 50);
  drag(-60, 0, 50);
  expect([placed(), told]).toEqual([[1, 0, 0, 0, 0], ["turn 1"]]);
  drag(0, 120, 50);
  expect(told).toEqual(["turn 1", "close"]);
});

it("starts no other change while a picture slides", () => {
  gestures.down(1, { x: 0, y: 0 }, 0);
  gestures.move(1, { x: -100, y: 0 });
  gestures.up(1, 50);
  expect(placed()[3]).toBe(-AREA.width);
  gestures.down(1, { x: 0, y: 0 }, 60);
  gestures.move(1, { x: -100, y: 0 });
  gestures.up(1, 90);
  vi.runAllTimers();
  expect(told).toEqual(["turn 1"]);
});

it("turns on with a finger that came down before the picture stood still", () => {
  // A slide takes 240 ms. The second finger comes down 200 ms into it, so its move to -30 is
  // ignored; 60 ms later the picture has turned, and the move to -80 counts in full.
  for (const time of [0, 200]) {
    gestures.down(1, { x: 0, y: 0 }, time);
    gestures.move(1, { x: -30, y: 0 });
    vi.advanceTimersByTime(60);
    gestures.move(1, { x: -80, y: 0 });
    gestures.up(1, time + 60);
    vi.advanceTimersByTime(200);
  }
  vi.runAllTimers();
  expect(told).toEqual(["turn 1", "turn 1"]);
});

describe("zoomed in", () => {
  it("toggles with double taps about the finger, or leaves them to the caller", () => {
    tapTwice(100, 50);
    // the height still fits, so the picture keeps to the middle there
    expect(placed()).toEqual([2.5, -150, 0, 0, 0]);
    tapTwice();
    expect(placed()).toEqual([1, 0, 0, 0, 0]);
    takesDoubleTap = true;
    tapTwice();
    // The picture reaches 150 pixels down from the middle, so 350 is beside it, and a double tap
    // there neither zooms nor reaches the caller.
    tapTwice(0, 350); // beside the picture
    expect([placed(), told]).toEqual([[1, 0, 0, 0, 0], ["heart"]]);
  });

  it("pans up to the picture's edge, and neither turns nor closes", () => {
    tapTwice();
    drag(-1000, 500, 10);
    expect([placed(), told]).toEqual([[2.5, -300, 0, 0, 0], []]);
  });

  it("pinches about the middle between the fingers, and the finger left over does nothing", () => {
    gestures.down(1, { x: -50, y: 0 }, 0);
    gestures.down(2, { x: 50, y: 0 }, 5);
    gestures.move(1, { x: -140, y: 0 });
    gestures.move(2, { x: 160, y: 0 });
    // The fingers go from 100 to 300 pixels apart, which makes the scale 3, and their middle moves
    // from 0 to 10, which takes the picture along.
    expect(placed()).toEqual([3, 10, 0, 0, 0]);
    gestures.move(2, { x: 2000, y: 0 });
    expect(placed()[0]).toBe(5);
    gestures.up(1, 20);
    // The second finger ended the drag and lifting the first ended the pinch, so this move has
    // nothing to act on.
    gestures.move(2, { x: 0, y: 300 });
    gestures.up(2, 30);
    vi.runAllTimers();
    expect(told).toEqual([]);
  });

  it("comes back to exactly the whole picture with the wheel", () => {
    gestures.wheel({ x: 0, y: 0 }, -400);
    expect(placed()[0]).toBe(2.72);
    // The first turn of the wheel gives e, about 2.72. This one brings it to about 1.013, below
    // the 1.02 at which the picture snaps back to whole, its offset included.
    gestures.wheel({ x: 30, y: 0 }, 395);
    expect(placed()).toEqual([1, 0, 0, 0, 0]);
  });
});
