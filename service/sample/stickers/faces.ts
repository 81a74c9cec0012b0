/*
 * Turns an expression into parts that lie over a head. Eyes and mouths are drawn around their own
 * zero at a common scale, and face() then moves and sizes them by the measurements of the
 * creature, so one set of shapes serves small heads and big round dots alike. What moves by
 * itself, such as a blink or a trembling lip, is timed here in shares of the loop; gaze, blush and
 * the choice of shapes come from the caller.
 */
import { both, type Creature } from "./creatures";
import { group, keys, type Moving, oval, type Part, type Point, swing } from "./lottie";

export const INK = "#35263a";

export type Eye = "open" | "wide" | "happy" | "shut" | "squeezed" | "heart" | "tired" | "wet" | "star";
type Mouth = "smile" | "grin" | "laugh" | "frown" | "gasp" | "wobble" | "flat" | "sip" | "snooze";

/**
 * Lies around zero, so whoever uses it can scale or turn it without shifting it.
 */
export const HEART = "M0 20C-14 8 -28 -2 -28 -16C-28 -32 -8 -36 0 -20C8 -36 28 -32 28 -16C28 -2 14 8 0 20Z";
export const STAR = "M0 -26C3 -10 10 -4 26 0C10 4 3 10 0 26C-3 10 -10 4 -26 0C-10 -4 -3 -10 0 -26Z";

/** Shut for a moment, once or twice a loop. */
const BLINK = keys<Point>(
  [0, [1, 1]],
  [0.3, [1, 1]],
  [0.325, [1.1, 0.08]],
  [0.35, [1, 1]],
  [0.78, [1, 1]],
  [0.805, [1.1, 0.08]],
  [0.83, [1, 1]],
  [1, [1, 1]],
);

/**
 * The gaze matters to "open" and "wide" alone; the other kinds ignore it. Nothing here knows which
 * eye it draws: place, scale and mirroring are added by face().
 */
function drawEye(kind: Eye, gaze: Moving<Point>): Part {
  switch (kind) {
    case "open":
      // The blink squashes pupil and gleams together. Only the gleams follow the gaze here, since
      // the dark oval is the whole eye; in "wide" the pupil itself travels over the white.
      return group(
        { size: BLINK },
        { path: oval(0, 0, 16, 20), fill: INK },
        group(
          { at: gaze },
          { path: oval(-5, -7, 6.5, 7), fill: "#ffffff" },
          { path: oval(5, 8, 3.5), fill: "#ffffffcc" },
        ),
      );
    case "wet":
      return group(
        {},
        { path: oval(0, 0, 21, 24), fill: INK },
        { path: oval(-6, -9, 8.5, 9), fill: "#ffffff" },
        group(
          { size: swing<Point>([1, 1], [1.15, 0.9], 2), at: [0, 11] },
          {
            path: oval(0, 0, 12, 7),
            fill: "#8fc4ffcc",
          },
        ),
        { path: oval(8, 2, 4), fill: "#ffffffdd" },
      );
    case "wide":
      return group(
        {},
        { path: oval(0, 0, 27, 29), fill: "#ffffff", line: INK, width: 6 },
        group(
          { at: gaze },
          { path: oval(0, 0, 11, 12), fill: INK },
          { path: oval(-3, -4, 4), fill: "#ffffff" },
        ),
      );
    case "happy":
      return { path: "M-20 8C-14 -14 14 -14 20 8", line: INK, width: 10 };
    case "shut":
      return { path: "M-20 -3C-12 10 12 10 20 -3", line: INK, width: 9 };
    case "squeezed":
      // Points to the right, which is towards the nose for the eye on the left of the picture. The
      // other one has to be mirrored to give "> <".
      return { path: "M-15 -16L14 0L-15 16", line: INK, width: 10 };
    case "heart":
      return group(
        { size: swing<Point>([1, 1], [1.22, 1.22], 4) },
        {
          path: HEART,
          fill: { from: "#ff6b81", to: "#e0264f", start: [0, -30], end: [0, 20] },
          line: "#b01840",
          width: 4,
        },
        { path: oval(-12, -16, 5, 4), fill: "#ffffffbb" },
      );
    case "star":
      return group({ turn: swing(-14, 14, 2) }, { path: STAR, fill: "#ffd23e", line: "#c98a00", width: 5 });
    case "tired":
      // The flat top of the half disc lies at y 0, and the lid is painted last so that its thick
      // line covers that edge.
      return group(
        {},
        { path: "M-17 0C-17 26 17 26 17 0Z", fill: INK },
        { path: oval(-4, 8, 4.5, 4), fill: "#ffffff" },
        { path: "M-23 -1C-12 3 12 3 23 -1", line: INK, width: 9 },
      );
  }
}

function drawMouth(kind: Mouth): Part {
  const dark = "#7a2139";
  const tongue = "#ff8095";
  switch (kind) {
    case "smile":
      return { path: "M-22 -3C-18 11 -3 11 0 -1C3 11 18 11 22 -3", line: INK, width: 7 };
    case "grin":
      return group(
        {},
        {
          path: "M-27 -6C-12 0 12 0 27 -6C27 16 14 28 0 28C-14 28 -27 16 -27 -6Z",
          fill: dark,
          line: INK,
          width: 6,
        },
        { path: "M-14 19C-8 9 8 9 14 19C8 27 -8 27 -14 19Z", fill: tongue },
      );
    case "laugh":
      // Teeth and tongue sit inside the scaled group, so they open and close with the lips, four
      // times a loop.
      return group(
        { size: swing<Point>([1, 0.8], [1, 1.08], 4) },
        {
          path: "M-40 -10C-16 -3 16 -3 40 -10C42 24 22 42 0 42C-22 42 -42 24 -40 -10Z",
          fill: dark,
          line: INK,
          width: 6,
        },
        { path: "M-30 -5C-12 0 12 0 30 -5L28 4C12 8 -12 8 -28 4Z", fill: "#ffffff" },
        { path: "M-22 30C-12 16 12 16 22 30C12 41 -12 41 -22 30Z", fill: tongue },
      );
    case "frown":
      return { path: "M-18 12C-12 -3 12 -3 18 12", line: INK, width: 8 };
    case "gasp":
      // Widest at 0.2, shortly after the feet leave the ground in a jump that starts at 0.1.
      return group(
        { size: keys<Point>([0, [1, 1]], [0.12, [1, 1]], [0.2, [1.2, 1.25]], [0.3, [1, 1]], [1, [1, 1]]) },
        { path: oval(0, 10, 15, 19), fill: dark, line: INK, width: 6 },
        { path: "M-9 20C-5 12 5 12 9 20C5 26 -5 26 -9 20Z", fill: tongue },
      );
    case "wobble":
      return {
        path: swing("M-24 6C-18 -6 -8 -6 0 4C8 14 18 12 24 2", "M-24 2C-18 12 -8 14 0 4C8 -6 18 -6 24 6", 3),
        line: INK,
        width: 8,
      };
    case "flat":
      return { path: "M-16 4C-8 0 8 8 18 2", line: INK, width: 8 };
    case "sip":
      return { path: oval(0, 5, 8, 6), line: INK, width: 7, fill: dark };
    case "snooze":
      return group(
        { size: swing<Point>([0.7, 0.6], [1.1, 1.2]), at: [0, 6] },
        { path: oval(0, 0, 11, 9), fill: dark, line: INK, width: 6 },
      );
  }
}

export interface Face {
  eyes: Eye | readonly [left: Eye, right: Eye];
  mouth: Mouth;
  /** Where the eyes look, in a few units. */
  gaze?: Moving<Point>;
  /** Degrees by which the inner ends of the brows sink; none without it. */
  brows?: number;
  /** 0 to 1. */
  blush?: Moving<number>;
}

/**
 * Takes the places from the creature and the expression from the second argument. Cheeks without a
 * height of their own go 36 units below the eyes, and a missing blush means a steady 0.75, not
 * none.
 */
export function face(creature: Creature, { eyes, mouth, gaze = [0, 0], brows, blush = 0.75 }: Face): Part[] {
  const { apart, y, size = 1 } = creature.eyes;
  const { mouthY, mouthSize = 1, cheeksY = y + 36 } = creature;
  // One name serves both eyes; a pair makes a wink, its first entry on the left of the picture, at
  // 256 - apart.
  const [left, right] = typeof eyes === "string" ? [eyes, eyes] : eyes;
  // the gleam in an eye comes from one side: only what isn't symmetrical is mirrored
  const eye = (kind: Eye, side: 1 | -1) =>
    group(
      { at: [256 - side * apart, y], size: [kind === "squeezed" ? side * size : size, size] },
      drawEye(kind, gaze),
    );
  // Painted in this order, so eyes and mouth cover the cheeks. The colour in warm must be
  // "#rrggbb", because "aa" is added to it: about 67% opaque, and 50% after the default blush.
  // Brows rise with the eye size: for a dot, 212 - 36 * 2.3 puts them at y 129.2. Brows of 0 are
  // drawn level; only undefined leaves them out.
  return [
    group(
      { shown: blush },
      ...both(apart + 36, cheeksY, () => ({ path: oval(0, 0, 22, 14), fill: `${creature.warm}aa` })),
    ),
    eye(left, 1),
    eye(right, -1),
    ...(brows === undefined
      ? []
      : both(apart, y - 36 * size, () =>
          group({ turn: brows }, { path: "M-19 2C-10 -5 10 -5 19 2", line: INK, width: 9 }),
        )),
    group({ at: [256, mouthY], size: [mouthSize, mouthSize] }, drawMouth(mouth)),
  ];
}
