/*
 * Describes five creatures as vector parts and builds the body they have in common. A Creature
 * brings colours, face measures and functions for ears and tail, while `torso`, `skull` and `arm`
 * paint fixed outlines in its colours. Everything is laid out around the vertical axis x = 256,
 * and `both` mirrors a left-hand drawing across it. Movement comes from outside: callers pass
 * animated angles to ears, tail and arm, so the creatures hold no timing themselves.
 */
import { group, keys, type Moving, oval, type Paint, type Part, type Point } from "./lottie";

/** What makes a creature itself; its bones and its face are everybody's. */
export interface Creature {
  /**
   * Ends of a gradient running from light at the top to deep at the bottom. The feet take the deep
   * colour alone.
   */
  coat: [light: string, deep: string];
  belly: string;
  /**
   * Outlines the shared body, head and arms. Ears and tails spell out their own colours, so a
   * change here doesn't reach them.
   */
  line: string;
  /** Inside of ears, cheeks. */
  warm: string;
  /**
   * Has to agree with the drawing around it: the frog's eyes at 70 and 110 sit on bulbs placed at
   * 70 and 112.
   */
  eyes: { apart: number; y: number; size?: number };
  mouthY: number;
  /** Behind the head; `flop` leans them, in degrees. */
  ears(flop: Moving<number>): Part[];
  /**
   * Bear and frog have none, so callers have to cope with its absence.
   */
  tail?(sway: Moving<number>): Part[];
  /** On the face, under the eyes. */
  marks?: readonly Part[];
  mouthSize?: number;
  cheeksY?: number;
  /** Where hats sit, and how large. */
  crown?: { y: number; size: number };
}

/**
 * Lies on the mirror axis near the middle of the skull, whose outline runs from y 90 to 298.
 */
export const HEAD: Point = [256, 196];
const SKULL =
  "M256 90C334 90 388 138 388 202C388 266 332 298 256 298C180 298 124 266 124 202C124 138 178 90 256 90Z";
/**
 * Begins at y 270, above the skull's lower edge at 298, so head and body overlap by 28 units.
 */
const BODY =
  "M256 270C314 270 340 326 346 390C350 440 314 456 256 456C198 456 162 440 166 390C172 326 198 270 256 270Z";
const BELLY =
  "M256 312C292 312 308 348 310 388C312 426 292 440 256 440C220 440 200 426 202 388C204 348 220 312 256 312Z";
/**
 * Drawn around its own origin at the shoulder, hanging down; `arm` moves it to its place on the
 * body.
 */
const ARM = "M-17 2C-22 34 -28 58 -22 78C-16 98 18 98 23 78C28 58 22 32 16 2C12 -14 -13 -14 -17 2Z";

/**
 * The x stays at 256, so the colour changes with height alone. The span may exceed the shape: the
 * skull is painted from 90 to 330 but ends at 298, so its lower edge gets about 87% of the way to
 * the deep colour.
 */
const down = ([from, to]: readonly [string, string], top: number, bottom: number): Paint => ({
  from,
  to,
  start: [256, top],
  end: [256, bottom],
});

/** The other side of the face or body: drawn for the left, mirrored for the right. */
export const both = (x: number, y: number, draw: (side: 1 | -1) => Part): Part[] => [
  group({ at: [256 - x, y] }, draw(1)),
  group({ at: [256 + x, y], size: [-1, 1] }, draw(-1)),
];

export interface Arm {
  /** Degrees from hanging down, outwards; above 90 it points up. */
  turn: Moving<number>;
  /** Bent ones look shorter. */
  reach?: number;
  /**
   * Drawn around its own origin. It sits inside the arm's group, so it turns with the arm and is
   * shortened by `reach` too.
   */
  hand?: Part;
}

export function arm({ coat, line }: Creature, side: 1 | -1, { turn, reach = 1, hand }: Arm): Part {
  // Given in the arm's own coordinates, so the shading travels with the arm as it turns.
  const fill: Paint = { from: coat[0], to: coat[1], start: [0, -10], end: [0, 100] };
  // Side 1 puts the shoulder at x 184, side -1 at 328. The second is also mirrored, which is why
  // the same positive turn leads outwards on either side.
  return group(
    { at: [256 - side * 72, 322], size: [side, 1] },
    group({ turn, size: [1, reach] }, { path: ARM, fill, line }, hand && group({ at: [0, 78] }, hand)),
  );
}

export function torso({ coat, belly, line }: Creature): Part[] {
  // Back to front: feet, then the body over them, then the belly on top. The feet are centred at x
  // 212 and 300, and as plain ovals they can ignore which side they are drawn for.
  return [
    ...both(44, 448, () => ({ path: oval(0, 0, 38, 21), fill: coat[1], line })),
    { path: BODY, fill: down(coat, 270, 470), line },
    { path: BELLY, fill: belly },
  ];
}

export const skull = ({ coat, line }: Creature): Part => ({ path: SKULL, fill: down(coat, 90, 330), line });

const cat: Creature = {
  coat: ["#ffc266", "#f79a3b"],
  belly: "#fff0d6",
  line: "#a8571c",
  warm: "#ff8f7a",
  eyes: { apart: 56, y: 200 },
  mouthY: 240,
  // Each ear is drawn around its own root and then placed at x 174 or 338. Mirroring makes one
  // flop lean the two in opposite directions.
  ears: (flop) =>
    both(82, 122, () =>
      group(
        { turn: flop },
        {
          path: "M-44 34C-50 -10 -46 -52 -34 -62C-22 -68 22 -34 46 -2C40 30 -20 50 -44 34Z",
          fill: "#fba648",
          line: "#a8571c",
        },
        { path: "M-28 18C-32 -10 -30 -34 -24 -38C-16 -38 8 -16 20 0C10 18 -14 26 -28 18Z", fill: "#ff9d8a" },
      ),
    ),
  // The points are relative to the root at [330, 428], near the body's edge, so the sway swings
  // the tail from there. The second path retraces the end of the first to colour the tip.
  tail: (sway) => [
    group(
      { at: [330, 428], turn: sway },
      {
        path: "M-10 8C40 20 92 0 92 -56C92 -84 62 -90 58 -62C54 -34 30 -26 -4 -26Z",
        fill: "#f79a3b",
        line: "#a8571c",
      },
      {
        path: "M60 -66C62 -90 92 -84 92 -56C92 -48 91 -42 89 -36C78 -38 64 -42 58 -50C59 -54 59 -60 60 -66Z",
        fill: "#fff0d6",
      },
    ),
  ],
  marks: [
    { path: "M256 96L256 128M228 98L232 120M284 98L280 120", line: "#e07d25", width: 11 },
    { path: "M128 214L154 218M130 238L156 236M384 214L358 218M382 238L356 236", line: "#e07d25", width: 8 },
    {
      path: "M256 216C300 216 320 240 312 264C302 288 210 288 200 264C192 240 212 216 256 216Z",
      fill: "#fff0d6",
    },
    {
      path: "M242 222C246 218 266 218 270 222C272 228 262 236 256 236C250 236 240 228 242 222Z",
      fill: "#f2706b",
    },
  ],
};

const bunny: Creature = {
  coat: ["#d9ccff", "#a993f0"],
  belly: "#f7f2ff",
  line: "#5f489f",
  warm: "#ff9ec4",
  eyes: { apart: 58, y: 204 },
  mouthY: 246,
  // Same build as the cat's, but set closer to the axis, at x 202 and 310.
  ears: (flop) =>
    both(54, 118, () =>
      group(
        { turn: flop },
        {
          path: "M-28 20C-44 -30 -48 -104 -22 -112C6 -118 30 -60 30 18C26 34 -18 36 -28 20Z",
          fill: "#bfabf8",
          line: "#5f489f",
        },
        { path: "M-14 8C-26 -30 -30 -84 -18 -90C-2 -92 14 -50 14 8Z", fill: "#ffb3d1" },
      ),
    ),
  // Takes no sway: the round tail stands still, placed in the coordinates of the whole picture. It
  // reaches x 378, past the body's edge.
  tail: () => [{ path: oval(350, 414, 28, 26), fill: "#f7f2ff", line: "#5f489f" }],
  marks: [
    {
      path: "M256 222C296 222 312 244 306 264C296 286 216 286 206 264C200 244 216 222 256 222Z",
      fill: "#f7f2ff",
    },
    {
      path: "M243 228C247 224 265 224 269 228C271 234 262 241 256 241C250 241 241 234 243 228Z",
      fill: "#f27aa6",
    },
  ],
};

/**
 * Its mouth at y 250 falls inside the pale muzzle oval, which spans y 208 to 284; moving one means
 * moving the other.
 */
const bear: Creature = {
  coat: ["#c98f5e", "#9c6238"],
  belly: "#f1d3ac",
  line: "#5a3219",
  warm: "#f08a6c",
  eyes: { apart: 54, y: 198 },
  mouthY: 250,
  ears: (flop) =>
    both(92, 116, () =>
      group(
        { turn: flop },
        { path: oval(-6, -8, 39, 38), fill: "#b3774a", line: "#5a3219" },
        { path: oval(-4, -4, 21, 20), fill: "#f1c49a" },
      ),
    ),
  marks: [
    { path: oval(256, 246, 54, 38), fill: "#f6dfc0" },
    {
      path: "M236 222C242 214 270 214 276 222C280 232 266 244 256 244C246 244 232 232 236 222Z",
      fill: "#4a2a1b",
    },
    { path: oval(248, 225, 6, 3), fill: "#ffffff88" },
  ],
};

const frog: Creature = {
  coat: ["#a5e06a", "#5dbb4a"],
  belly: "#f3fbcf",
  line: "#2f6f33",
  warm: "#ffa987",
  eyes: { apart: 70, y: 110, size: 1.25 },
  mouthY: 216,
  mouthSize: 1.3,
  cheeksY: 212,
  crown: { y: 92, size: 0.5 },
  // These are the bulbs under the eyes, not ears, so they ignore the flop. They are drawn again in
  // the marks, slightly smaller and without an outline, which leaves the line visible around the
  // outside while covering the skull's edge between bulb and face.
  ears: () => both(70, 112, () => ({ path: oval(0, 0, 47, 45), fill: "#9bd962", line: "#2f6f33" })),
  marks: [
    // over the skull's edge, so that the eyes belong to the face
    ...both(70, 112, () => ({ path: oval(0, 0, 43, 41), fill: "#9bd962" })),
    { path: oval(242, 176, 4, 3), fill: "#2f6f33" },
    { path: oval(270, 176, 4, 3), fill: "#2f6f33" },
    { path: oval(160, 168, 11, 8), fill: "#7cc94f" },
    { path: oval(182, 150, 7, 5), fill: "#7cc94f" },
    { path: oval(352, 168, 11, 8), fill: "#7cc94f" },
  ],
};

/**
 * Two nested groups keep the angles apart: the outer one fixes the gill's place in the fan, and
 * the inner one adds the flop to it. It points left from its root; with length 66 the tip reaches
 * x -72 and the rib inside stops at -54.
 */
const gill = (turn: number, length: number, flop: Moving<number>): Part =>
  group(
    { at: [0, 0], turn },
    group(
      { turn: flop },
      {
        path: `M10 -13C${-length * 0.5} -22 ${-length} -22 ${-length - 6} -6C${-length} 12 ${-length * 0.4} 16 10 13Z`,
        fill: "#f2617f",
        line: "#a8304f",
      },
      { path: `M0 0L${-length + 12} -5`, line: "#ff9db0", width: 6 },
    ),
  );

const axolotl: Creature = {
  coat: ["#ffd0da", "#ff9db4"],
  belly: "#fff1f3",
  line: "#b5506c",
  warm: "#ff7f9c",
  eyes: { apart: 68, y: 206 },
  mouthY: 228,
  // Three gills fan out from one root on each side and share a flop. The longest comes last and so
  // lies over the other two.
  ears: (flop) =>
    both(112, 176, () => group({}, gill(44, 66, flop), gill(-20, 64, flop), gill(12, 76, flop))),
  tail: (sway) => [
    group(
      { at: [326, 430], turn: sway },
      {
        path: "M-10 12C36 22 84 4 104 -40C108 -52 96 -58 86 -52C56 -44 20 -40 -6 -26Z",
        fill: "#ff9db4",
        line: "#b5506c",
      },
      { path: "M16 -10C44 -14 68 -24 84 -40", line: "#f2617f", width: 7 },
    ),
  ],
  marks: [
    { path: oval(196, 132, 6, 5), fill: "#f784a0" },
    { path: oval(216, 120, 4, 3), fill: "#f784a0" },
    { path: oval(314, 130, 6, 5), fill: "#f784a0" },
  ],
};

/**
 * The values are typed as Creature, so optional parts such as tail or crown still have to be
 * checked after a lookup by name.
 */
export const CREATURES = { cat, bunny, frog, bear, axolotl };

/** A twitch now and then, for ears that have nothing to say. */
export const TWITCH = keys<number>([0, 0], [0.42, 0], [0.46, 9], [0.5, -2], [0.54, 5], [0.58, 0], [1, 0]);
