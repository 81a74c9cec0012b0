/*
 * Draws small things to hold, wear or scatter as vector parts: paths with fills and lines, put
 * together by group. Parts are drawn about their own zero for the caller to place, while the
 * headband and ear cups already stand where they belong in the picture. Within a group, later
 * parts cover earlier ones, so their order matters. Movement comes from drift, which sends place,
 * turn and visibility through startAt; confetti and steam give their pieces different starts so
 * that they don't travel in step.
 */
import { both } from "./creatures";
import { HEART, STAR } from "./faces";
import { evenly, group, type Keys, type Moving, oval, type Part, type Point, swing } from "./lottie";

/**
 * Expects rising moments from 0 to 1, both ends included; startAt relies on this to find a step on
 * either side of its cut.
 */
type Steps<T> = ReadonlyArray<readonly [at: number, value: T]>;

/** The same steps, begun at another moment of the loop. */
function startAt<T>(start: number, steps: Steps<T>, blend: (from: T, to: T, share: number) => T): Keys<T> {
  // With start 0 no step lies after moment 1, so the search below would find nothing to cut
  // between.
  if (start === 0) return evenly(...steps);
  // The loop opens at moment 1 - start of the old steps. COMES_AND_GOES begun at 0.5 is cut
  // between 0.12 and 0.72 and becomes 0:1, 0.22:1, 0.5:0, 0.5001:0, 0.6201:1, 1:1. Both ends hold
  // the same cut value, which closes the loop without a jump. A start has to stay below 1.
  const next = steps.findIndex(([at]) => at > 1 - start);
  const [from, to] = [steps[next - 1]!, steps[next]!];
  const cut = blend(from[1], to[1], (1 - start - from[0]) / (to[0] - from[0]));
  return evenly<T>(
    [0, cut],
    ...steps.slice(next).map(([at, value]) => [at + start - 1, value] as const),
    // a moment later: the end and the new beginning are two places
    ...steps.slice(0, next).map(([at, value]) => [at + start + 0.0001, value] as const),
    [1, cut],
  );
}

const between = (from: number, to: number, share: number): number => from + (to - from) * share;
const along = (from: Point, to: Point, share: number): Point => [
  between(from[0], to[0], share),
  between(from[1], to[1], share),
];
/** Nobody sees it begin anew. */
const COMES_AND_GOES: Steps<number> = [
  [0, 0],
  [0.12, 1],
  [0.72, 1],
  [1, 0],
];

/** Something that travels from here to there over the whole loop, turning on its way. */
export function drift(start: number, from: Point, to: Point, thing: Part, turn: Point = [0, 0]): Part {
  const way = <T>(one: T, other: T): Steps<T> => [
    [0, one],
    [1, other],
  ];
  const at = startAt(start, way(from, to), along);
  const turning = startAt(start, way(...turn), between);
  // All three tracks need the same start. The leap from the end of the way back to its beginning
  // then falls where visibility is 0; with start 0.25 that is a quarter into the loop.
  return group({ at, turn: turning, shown: startAt(start, COMES_AND_GOES, between) }, thing);
}

export const heart = (size: number): Part =>
  group(
    { size: [size, size] },
    {
      path: HEART,
      fill: { from: "#ff7d92", to: "#e5305a", start: [0, -30], end: [0, 20] },
      line: "#b7204a",
      width: 4,
    },
    { path: "M-18 -14C-18 -22 -12 -25 -7 -23", line: "#ffffffcc", width: 5 },
  );

export const spark = (size: number, colour = "#ffd23e", edge = "#d59a12"): Part =>
  group({ size: [size, size] }, { path: STAR, fill: colour, line: edge, width: 5 });

export const drop = (size: number): Part =>
  group(
    { size: [size, size] },
    {
      path: "M0 -22C8 -8 16 0 16 10C16 20 8 26 0 26C-8 26 -16 20 -16 10C-16 0 -8 -8 0 -22Z",
      fill: "#7cc8ff",
      line: "#3d8fd1",
      width: 4,
    },
    { path: "M-7 10C-7 15 -4 18 0 19", line: "#ffffffcc", width: 4 },
  );

/**
 * The wide line goes first and the narrow one over it, which leaves (24 - 12) / 2 = 6 units of
 * edge on either side.
 */
export const letter = (path: string, size: number, colour: string, edge: string): Part =>
  group({ size: [size, size] }, { path, line: edge, width: 24 }, { path, line: colour, width: 12 });
export const Z = "M-16 -18L16 -18L-16 18L16 18";
/**
 * The last stroke is one unit long and becomes the dot through the width of the line that letter
 * gives it.
 */
export const QUESTION = "M-16 -18C-16 -40 18 -40 18 -18C18 -4 0 -4 0 12M0 32L0 33";
export const CRY = "M0 -34L0 8M0 30L0 31";

export const note = (size: number, colour = "#6f7cf2"): Part =>
  group(
    { size: [size, size] },
    { path: "M-6 18L-6 -26L22 -32L22 10", line: colour, width: 8 },
    { path: oval(-15, 20, 11, 9), fill: colour },
    { path: oval(13, 12, 11, 9), fill: colour },
  );

/**
 * Takes no size, unlike its neighbours, and is a bare path: wrap it in a group to move or scale
 * it.
 */
export const cloud = (colour: string, edge: string): Part => ({
  path: "M-66 26C-96 26 -96 -14 -64 -12C-62 -44 -14 -52 2 -28C20 -48 62 -36 58 -8C92 -10 92 26 62 26Z",
  fill: colour,
  line: edge,
  width: 6,
});

export const puff = (size: number): Part =>
  group(
    { size: [size, size] },
    {
      path: "M-26 14C-42 14 -40 -8 -24 -8C-20 -28 14 -28 18 -8C36 -10 38 14 22 14Z",
      fill: "#f4f6fb",
      line: "#b4bccd",
      width: 5,
    },
  );

const CONFETTI = ["#ff5f7a", "#ffd23e", "#4fc3f7", "#7ed957", "#b388ff", "#ff9f43"];
/** Paper that comes down all over the picture. */
export const confetti = (count = 18): Part[] =>
  Array.from({ length: count }, (_, i) => {
    // Scatters without chance, so a drawing comes out the same each time: 30, 203, 376, then 97,
    // and never beyond 481.
    const x = 30 + ((i * 173) % 452);
    const colour = CONFETTI[i % CONFETTI.length]!;
    // Shapes repeat every three pieces and colours every six, so a colour keeps to one shape: the
    // first and the fourth are always dots.
    const piece: Part =
      i % 3 === 0
        ? { path: oval(0, 0, 8), fill: colour }
        : {
            path:
              i % 3 === 1 ? "M-6 -11L6 -11L6 11L-6 11Z" : "M-10 -4C-3 -12 3 4 10 -4L10 4C3 12 -3 -4 -10 4Z",
            fill: colour,
          };
    // Even pieces go left by 14 or 30, odd ones right by 22 or 38.
    const sway = (i % 2 ? 1 : -1) * (14 + (i % 4) * 8);
    // 7 and the usual count of 18 share no divisor, so all 18 starts differ: 0, 7/18, 14/18, 3/18.
    // A count divisible by 7 would bunch the pieces together. Each makes one and a half turns, 540
    // degrees.
    return drift(((i * 7) % count) / count, [x, -20], [x + sway, 500], piece, [
      i * 40,
      i * 40 + (i % 2 ? 540 : -540),
    ]);
  });

/** On a head whose crown is the zero. */
export const partyHat = (): Part =>
  group(
    { at: [16, -4], turn: 10 },
    {
      path: "M-46 6L0 -92L46 6C24 18 -24 18 -46 6Z",
      fill: { from: "#ff7ab8", to: "#8a6bf2", start: [-20, -90], end: [20, 10] },
      line: "#5a3f9f",
      width: 7,
    },
    { path: "M-30 -22C-10 -12 8 -14 22 -38M-14 -58C-6 -52 4 -52 12 -62", line: "#ffe066", width: 8 },
    { path: oval(0, -94, 15), fill: "#ffe066", line: "#c98a00", width: 6 },
  );

/**
 * The bobble hangs from the tip of the cap and swings about it, so its place [136, 44] has to
 * follow the path whenever that point moves.
 */
export const nightcap = (): Part =>
  group(
    {},
    {
      path: "M-92 16C-84 -54 -20 -74 40 -56C92 -42 128 -4 136 44C104 22 92 14 92 16Z",
      fill: { from: "#7d9bf5", to: "#4e68cf", start: [0, -60], end: [0, 30] },
      line: "#34479b",
      width: 7,
    },
    {
      path: "M-98 18C-60 2 60 2 98 18C102 30 98 36 92 38C58 22 -58 22 -92 38C-98 36 -102 30 -98 18Z",
      fill: "#f4f6ff",
      line: "#34479b",
      width: 7,
    },
    group(
      { at: [136, 44], turn: swing(-8, 10) },
      { path: oval(0, 14, 19), fill: "#f4f6ff", line: "#34479b", width: 6 },
    ),
  );

/** The band lies behind the face, since some carry their eyes up there. */
export const headband: Part = group(
  {},
  { path: "M120 214C106 18 406 18 392 214", line: "#2b3350", width: 27 },
  { path: "M120 206C108 24 404 24 392 206", line: "#ff5f7a", width: 12 },
);
/**
 * Belongs to the headband, whose ends lie at 120 and 392: half of that distance is 136. Move the
 * two together.
 */
export const earCups = both(136, 216, () => ({
  path: oval(0, 0, 25, 39),
  fill: "#ff5f7a",
  line: "#2b3350",
}));

export const mug = (): Part =>
  group(
    {},
    { path: "M34 -14C66 -20 66 30 30 24", line: "#3c5a7d", width: 22 },
    { path: "M34 -14C66 -20 66 30 30 24", line: "#ffffff", width: 9 },
    {
      path: "M-38 -32L38 -32C40 10 34 40 22 44C8 48 -8 48 -22 44C-34 40 -40 10 -38 -32Z",
      fill: { from: "#ffffff", to: "#d9e6f5", start: [0, -30], end: [0, 46] },
      line: "#3c5a7d",
      width: 7,
    },
    { path: oval(0, -32, 38, 10), fill: "#8a5a3a", line: "#3c5a7d", width: 7 },
    group({ size: [0.62, 0.62], at: [0, 12] }, heart(1)),
  );

/** Wavy warmth over a cup. */
export const steam = (x: number, y: number): Part[] =>
  [-20, 4, 26].map((dx, i) =>
    drift(i / 3, [x + dx, y], [x + dx, y - 62], {
      path: "M0 18C-12 8 12 -4 0 -18",
      line: "#c9d3e3",
      width: 8,
    }),
  );

/**
 * One movement drives glow, yellow glass and rays, which keeps them in step. The grey glass
 * beneath isn't faded, so an unlit bulb remains at 0. Both glasses repeat the same path and have
 * to be changed together.
 */
export const bulb = (lit: Moving<number>): Part =>
  group(
    {},
    group({ shown: lit }, { path: oval(0, -10, 56), fill: "#ffe97a66" }),
    {
      path: "M-28 -12C-28 -50 28 -50 28 -12C28 4 14 10 13 26L-13 26C-14 10 -28 4 -28 -12Z",
      fill: "#e3e8f2",
      line: "#8a93a8",
      width: 6,
    },
    group(
      { shown: lit },
      {
        path: "M-28 -12C-28 -50 28 -50 28 -12C28 4 14 10 13 26L-13 26C-14 10 -28 4 -28 -12Z",
        fill: "#ffdc4a",
        line: "#c08a10",
        width: 6,
      },
    ),
    { path: "M-12 36L12 36M-7 46L7 46", line: "#78809a", width: 8 },
    group(
      { shown: lit },
      ...[-70, -35, 0, 35, 70].map((turn) =>
        group({ at: [0, -12], turn }, { path: "M0 -50L0 -64", line: "#ffc21a", width: 8 }),
      ),
    ),
  );

/** A fist with its thumb up, for an arm that is held out. */
export const thumbUp = (fill: string, line: string): Part =>
  group(
    {},
    { path: "M-8 -16C-26 -24 -56 -24 -60 -8C-63 6 -44 12 -10 12Z", fill, line },
    { path: oval(0, 6, 29, 26), fill, line },
    { path: "M8 -2L26 -4M10 10L28 9", line, width: 6 },
  );
