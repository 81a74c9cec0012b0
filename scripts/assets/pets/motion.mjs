import { curve } from "./paths.mjs";

/**
 * Movements that repeat for ever: keys of [when, value, easing], where `when` is a share of the loop. Whatever is made here
 * ends where it begins, also when it is delayed, so no loop jumps.
 * @typedef {keyof typeof EASINGS} Easing
 * @typedef {{ keys: [number, any, Easing?][] }} Track
 */

/** How a value leaves one key and arrives at the next: the two handles of the curve. */
export const EASINGS = {
  soft: [0.4, 0, 0.6, 1],
  even: [0, 0, 1, 1],
  fall: [0.5, 0, 0.9, 0.7],
  rise: [0.1, 0.4, 0.5, 1],
  spring: [0.3, 0, 0.4, 1.6],
  hold: [],
};

/** @param {[number, any, Easing?][]} keys @returns {Track} */
export const beats = (...keys) => ({ keys });

/** Swings between `middle - reach` and `middle + reach`. */
export function sway(/** @type {number} */ reach, times = 1, delay = 0, middle = 0) {
  /** @type {[number, number][]} */
  const keys = [];
  for (let turn = 0; turn < times; turn++) {
    keys.push([(turn + 0.25) / times, middle + reach], [(turn + 0.75) / times, middle - reach]);
  }
  return late({ keys }, delay);
}

/** The same movement, later: what hangs on something follows it. @param {Track} track @param {number} delay @returns {Track} */
export function late({ keys }, delay) {
  const moved = keys.map(([when, ...rest]) => [(((when + delay) % 1) + 1) % 1, ...rest]);
  return { keys: /** @type {Track["keys"]} */ (moved.sort((a, b) => Number(a[0]) - Number(b[0]))) };
}

/** @param {Track} track @param {(value: any) => any} change @returns {Track} */
export const shaped = ({ keys }, change) => ({
  keys: keys.map(([when, value, easing]) => [when, change(value), easing]),
});

/** Stretches upwards by `value`, and grows as much slimmer: what lives keeps its volume. @param {Track} track */
export const squash = (track) => shaped(track, (value) => [100 * (1 - value * 0.7), 100 * (1 + value)]);

/** Follows a function of time (0..1), looked at a few times a loop. @param {(time: number) => any} at @returns {Track} */
export const flow = (at, looks = 8) => ({
  keys: Array.from({ length: looks }, (_, look) => [look / looks, at(look / looks), "even"]),
});

/** Eyes that close for a moment at each of the given times: how high they stand open, and when a closed lid shows in their place. @param {number[]} times */
export const blink = (...times) => ({
  size: beats(
    ...times.flatMap(
      (time) =>
        /** @type {Track["keys"]} */ ([
          [time, [100, 100], "fall"],
          [time + 0.04, [104, 25], "even"],
          [time + 0.08, [104, 25], "rise"],
          [time + 0.12, [100, 100]],
        ]),
    ),
  ),
  shut: beats(
    ...times.flatMap(
      (time) =>
        /** @type {Track["keys"]} */ ([
          [time + 0.03, 100, "hold"],
          [time + 0.09, 0, "hold"],
        ]),
    ),
  ),
});

/**
 * A tail: a chain that leaves its root in a direction and swings, each link a little after the one before.
 * @param {{ heading: number, bends: number[], link: number, swing?: number, times?: number, from?: number[] }} tail angles in degrees, 0 is right and 90 down
 * @returns {{ bends: Track }}
 */
export function swish({ heading, bends, link, swing = 10, times = 1, from = [0, 0] }) {
  const drawAt = (/** @type {number} */ time) => {
    let [angle, x, y] = [heading, ...from];
    const points = [from];
    bends.forEach((bend, joint) => {
      angle += bend + swing * Math.sin(2 * Math.PI * (time * times - joint * 0.13)) * (0.5 + joint / 3);
      x += link * Math.cos((angle * Math.PI) / 180);
      y += link * Math.sin((angle * Math.PI) / 180);
      points.push([x, y]);
    });
    return curve(...points);
  };
  if (times === 1) return { bends: flow(drawAt, 6) };
  // wagging is too quick for more than its two ends
  const ends = Array.from({ length: times * 2 }, (_, end) => (end + 0.5) / (times * 2));
  return { bends: beats(...ends.map((time) => /** @type {[number, any]} */ ([time, drawAt(time)]))) };
}
