/** The frog's body, seen from several sides. */
import { band, Figure, FLOOR, fill, line, mirrored, solid } from "./figure.mjs";
import { blob, crescent, curve, oval, pair, twin } from "./paths.mjs";
import { ACCESSORIES, addNeckwear, THING_COLOURS } from "./things.mjs";

/**
 * @typedef {import("./figure.mjs").Piece} Piece
 * @typedef {import("./figure.mjs").Joint} Joint
 * @typedef {import("./figure.mjs").Mark} Mark
 * @typedef {import("./motion.mjs").Track} Track
 */

export const palette = {
  ink: "#24502F",
  skin: "#86D45C",
  spot: "#56AE45",
  glint: "#FFFFFF",
  eye: "#25502F",
  mouth: "#F27C8A",
};

/**
 * The frog's palette is spread last, so it wins over a thing's colour of the same name. A mark
 * whose colour is in neither makes `Figure.colour` throw.
 */
export const start = (/** @type {number} */ seconds) => new Figure({ ...THING_COLOURS, ...palette }, seconds);

/**
 * The right half, from the dip between the eyes down to the chin, with both ends at x = 0. Zero is
 * at the neck, the point that the head turns and scales around.
 */
const skull = twin(
  [0, -71],
  [15, -75],
  [22, -92],
  [38, -99],
  [54, -91],
  [58, -72],
  [68, -50],
  [67, -28],
  [50, -8],
  [25, 0],
  [0, 2],
);
const eyeball = oval(37, 0, 31, 32);

/**
 * Each key needs an entry in `LASHES` too, since `addHead` looks up both by one name. Zero is the
 * middle of the eye. `open` has no pupils, because those move on a joint of their own.
 */
const EYES = {
  open: [solid(pair(eyeball), "glint", 4)],
  happy: [line(pair(curve([27, 5], [37, -6], [47, 5])), 5.5)],
  shut: [line(pair(curve([27, -3], [37, 5], [47, -3])), 5.5)],
  sore: [line(pair(curve([27, -8, 0], [45, 0, 0], [27, 8, 0])), 5.5)],
};

/** Lashes beside each kind of eye. */
const LASHES = {
  open: curve([23, -11], [37, -19], [52, -11], [61, -16]),
  happy: curve([48, 4], [57, 0]),
  shut: curve([43, 3], [50, 10]),
  sore: curve([50, -9], [57, -13]),
  lidded: curve([52, -6], [61, -9]),
};

const MOUTHS = {
  smile: [line(curve([-42, -36], [-24, -24], [0, -20], [24, -24], [42, -36]))],
  laugh: [
    solid(twin([0, -33], [24, -34], [36, -38, 0.3], [23, -16], [0, -9]), "ink"),
    fill(twin([0, -22], [13, -19], [12, -14], [0, -11]), "mouth"),
  ],
  sad: [line(curve([-26, -14], [-14, -24], [0, -27], [14, -24], [26, -14]))],
  flat: [line(curve([-28, -22], [-10, -25], [10, -20], [28, -25]))],
  calm: [line(curve([-32, -30], [-16, -23], [0, -21], [16, -23], [32, -30]))],
};

/**
 * The head on its neck, with what it wears.
 * @param {Figure} figure
 * @param {Piece & {
 *   eyes?: keyof typeof EYES, lids?: ReturnType<typeof blink>, look?: Piece, brow?: number[], aside?: number,
 *   mouth?: keyof typeof MOUTHS | [keyof typeof MOUTHS, Track][], isSeenFromBehind?: boolean
 * }} piece `brow` lowers the lids of open eyes, to one height at the nose and another outside; `aside` turns the face to the right
 */
export function addHead(
  figure,
  { eyes = "open", mouth = "smile", lids, look, brow, aside = 0, isSeenFromBehind, ...piece },
) {
  const head = figure.add({
    ...piece,
    draw: [
      solid(skull, "skin", 5.5),
      fill(crescent(skull, 6, 15, 13), "spot", 0.45),
      fill([...pair(oval(57, -54, 11, 15)), oval(-9, -62, 13, 8), oval(7, -66, 8, 5)], "spot"),
      ...(isSeenFromBehind
        ? [fill([oval(-22, -38, 24, 16), oval(20, -28, 18, 13), oval(22, -52, 11, 8)], "spot")]
        : []),
    ],
  });
  if (!isSeenFromBehind) {
    figure.add({
      on: head,
      at: [aside, 0],
      draw: [
        fill(pair(oval(48, -27, 17, 11)), "mouth", 0.85),
        fill(pair(oval(6, -48, 4, 4.5)), "ink"),
        ...(typeof mouth === "string" ? MOUTHS[mouth] : []),
      ],
    });
    // Opacity belongs to a joint, so mouths that take turns need one each. These tracks run from 0
    // to 100, not from 0 to 1 as in a mark, and have to complement each other or two mouths show
    // at once.
    if (typeof mouth !== "string") {
      for (const [name, opacity] of mouth)
        figure.add({ on: head, at: [aside, 0], draw: MOUTHS[name], opacity });
    }
    // A blink scales this joint, and with it the pupils and the lowered lids that hang on it.
    const eye = figure.add({ on: head, at: [0, -77], draw: EYES[eyes], size: lids?.size });
    if (eyes === "open") {
      // Both large glints sit 4 to the left of their pupil's middle (31 against 35, -39 against
      // -35), so they are listed singly instead of going through `pair`.
      figure.add({
        on: eye,
        ...look,
        draw: [
          fill(pair(oval(35, 1, 21, 24)), "eye"),
          fill([oval(31, -5, 9), oval(-39, -5, 9), oval(39, 6, 5), oval(-31, 6, 5)], "glint"),
        ],
      });
    }
    if (brow) {
      const [inner, outer] = brow;
      // Heights grow downwards. A brow of `[1, -9]` runs from 1 at the nose through (1 - 9) / 2 +
      // 1 = -3 to -9 outside and looks cross; `[-17, -3]` passes through -9 and slopes the other
      // way. The cover below repeats these heights, so change both together.
      const edge = curve([21, inner], [37, (inner + outer) / 2 + 1], [53, outer]);
      const cover = blob(
        [20, inner, 0.3],
        [23, -13],
        [37, -19],
        [51, -13],
        [54, outer, 0.3],
        [37, (inner + outer) / 2 + 1],
      );
      figure.add({ on: eye, draw: [fill(pair(cover), "skin"), line(pair(edge), 4.5)] });
    }
    // The closed lid hangs on the head, not on `eye`, so it keeps its full size while the blink
    // scales the eye.
    if (lids) {
      const cover = [fill(pair(oval(37, 0, 35, 34)), "skin"), ...EYES.shut];
      figure.add({ on: head, at: [0, -77], draw: cover, opacity: lids.shut });
    }
    // With a brow the lashes follow the lowered lid, whatever `eyes` says.
    figure.add({
      on: head,
      name: "sex:f",
      at: [0, -77],
      draw: [line(pair(brow ? LASHES.lidded : LASHES[eyes]), 5)],
    });
  }
  // All three are added to each head, also from behind. The part of the name after `acc:` matches
  // a key of the frog's `wears`.
  figure.add({ on: head, name: "acc:hat", at: [0, -74], turn: -7, draw: ACCESSORIES.hat() });
  figure.add({ on: head, name: "acc:crown", at: [0, -70], draw: ACCESSORIES.crown() });
  figure.add({ on: head, name: "acc:flower", at: [0, -76], size: 120, draw: ACCESSORIES.flower() });
  return head;
}

/** @param {Figure} figure @param {Piece} piece */
export const addNeck = (figure, piece, width = 64, isSeenFromBehind = false) =>
  addNeckwear(figure, piece, { ids: ["beads", "bow_tie"], width, isSeenFromBehind });

const foot = blob(
  [28, -2],
  [37, -12],
  [52, -15],
  [70, -11],
  [82, -4],
  [75, 0],
  [66, -3],
  [59, 0],
  [50, -3],
  [42, 0],
);
const thigh = blob([34, -26], [46, -42], [62, -40], [70, -24], [64, -8], [46, -5]);
const trunk = twin([0, -76], [26, -70], [42, -44], [44, -16], [28, -1], [0, 0]);
const bib = twin([0, -60], [22, -54], [29, -30], [22, -8], [0, -5]);
const hand = blob([9, -3], [14, -12], [22, -14], [30, -12], [35, -3], [29, 0], [22, -2], [15, 0]);
/**
 * Drawn in the space of a root, with the hand at zero on the ground. Hung there and not on the
 * body, the hands keep still while the body breathes. The hand comes second to cover the end of
 * the band.
 */
export const arm = [band(curve([25, -46], [29, -28], [21, -11]), "skin", 12, 4.5), solid(hand, "skin", 4.5)];
export const arms = [...arm, ...mirrored(arm)];

/** Thighs, feet and trunk of a frog that sits. @param {Figure} figure @param {Piece} [breath] */
export function addSeat(figure, breath, isSeenFromBehind = false) {
  const root = figure.add({ at: [100, FLOOR] });
  const legs = [
    solid(pair(thigh), "skin"),
    fill(pair(oval(57, -30, 12, 9)), "spot"),
    solid(pair(foot), "skin"),
  ];
  const belly = isSeenFromBehind
    ? fill([oval(-14, -38, 20, 14), oval(15, -26, 16, 12), oval(-12, -14, 12, 8)], "spot")
    : fill(bib, "glint", 0.55);
  const shadow = isSeenFromBehind ? [] : [fill(twin([0, -70], [26, -66], [36, -54], [0, -47]), "ink", 0.14)];
  // Later joints lie above earlier ones: from the front the trunk covers the legs, from behind the
  // legs cover the trunk. They hang on the root, so breathing doesn't stretch them.
  if (!isSeenFromBehind) figure.add({ on: root, draw: legs });
  const body = figure.add({ on: root, ...breath, draw: [solid(trunk, "skin"), belly, ...shadow] });
  if (isSeenFromBehind) figure.add({ on: root, draw: legs });
  return { root, body };
}

const flank = blob(
  [-64, -16],
  [-58, -42],
  [-34, -60],
  [0, -66],
  [32, -60],
  [40, -34],
  [28, -14],
  [-10, -7],
  [-46, -6],
);

/** A frog from the side, looking right. @param {Figure} figure @param {{ body?: Piece, leg?: Piece, shin?: Piece, arm?: Piece, head?: any }} moves */
export function addProfile(figure, moves) {
  const root = figure.add({ at: [94, FLOOR] });
  // A size in `moves.body` replaces the 94 and isn't multiplied with it: `walk` passes its own,
  // `bury` keeps the 94.
  const body = figure.add({ on: root, size: 94, ...moves.body });
  // Zero is the shoulder, so a turn swings the arm from there. Both arms share this drawing and
  // `moves.arm`; the far one is added before the flank, the near one after the leg.
  const reach = [
    band(curve([0, 0], [6, 16], [0, 32]), "skin", 12, 4.5),
    solid(blob([-10, 38], [-6, 30], [4, 28], [14, 32], [19, 39], [12, 42], [4, 40], [-4, 42]), "skin", 4.5),
  ];
  figure.add({ on: body, at: [40, -41], ...moves.arm, draw: reach });
  figure.add({
    on: body,
    draw: [
      solid(flank, "skin"),
      fill(blob([-46, -9], [-10, -20], [28, -32], [36, -28], [26, -16], [-10, -9]), "glint", 0.5),
      fill([oval(-38, -46, 16, 11), oval(-18, -55, 10, 7)], "spot"),
    ],
  });
  // The hip, a joint without a drawing. Shin and thigh hang on it, so the shin's turn comes on top
  // of the leg's. The shin is added first, which lets the thigh cover its upper end.
  const leg = figure.add({ on: body, at: [-30, -24], ...moves.leg });
  figure.add({
    on: leg,
    at: [-14, 10],
    ...moves.shin,
    draw: [
      solid(
        blob([-14, 10], [-12, 0], [4, -2], [26, 2], [40, 9], [34, 14], [25, 11], [16, 14], [0, 13]),
        "skin",
      ),
    ],
  });
  figure.add({
    on: leg,
    draw: [
      solid(blob([-26, 4], [-20, -16], [2, -20], [18, -8], [14, 10], [-8, 17]), "skin"),
      fill(oval(-4, -10, 14, 9), "spot"),
    ],
  });
  figure.add({ on: body, at: [20, -42], ...moves.arm, draw: reach });
  addNeck(figure, { on: body, at: [24, -54], turn: -6 }, 58);
  // The head is added while this object is built, after the neckwear, and so lies above it.
  return {
    root,
    body,
    head: addHead(figure, { on: body, at: [24, -60], size: 92, aside: 6, ...moves.head }),
  };
}

const flat = twin([0, -54], [34, -50], [60, -34], [66, -12], [48, -1], [0, 0]);

/** A frog flat on the ground, its chin on its hands. @param {Figure} figure @param {Piece} breath @param {any} head */
export function addRest(figure, breath, head) {
  const root = figure.add({ at: [100, FLOOR] });
  const legs = blob([48, -6], [50, -30], [66, -42], [84, -32], [88, -12], [78, -2]);
  figure.add({
    on: root,
    draw: [
      solid(pair(legs), "skin"),
      fill(pair(oval(73, -28, 14, 10)), "spot"),
      solid(pair(blob([56, 0], [62, -9], [78, -11], [94, -6], [96, 0], [80, 0])), "skin"),
    ],
  });
  figure.add({ on: root, ...breath, draw: [solid(flat, "skin")] });
  // The head hangs on the root, out of reach of the body's squash. A caller that wants it to ride
  // on the breath passes a `y`, as `sleep` does.
  const top = addHead(figure, { on: root, at: [0, -11], ...head });
  const palms = [
    solid(
      pair(blob([14, -4], [18, -12], [32, -14], [46, -10], [50, -3], [42, 0], [32, -2], [22, 0])),
      "skin",
      4.5,
    ),
  ];
  // Added after the head, so the hands cover the chin.
  figure.add({ on: root, draw: palms });
  addNeck(figure, { on: root, at: [0, -19], size: 90 }, 62);
  return { root, head: top };
}
