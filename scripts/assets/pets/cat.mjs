/** The cat: grown up, green-eyed, with a long ringed tail. */
import { band, fill, line, solid } from "./figure.mjs";
import { furry } from "./furry.mjs";
import { text } from "./manifest.mjs";
import { swish } from "./motion.mjs";
import { blob, curve, oval, pair, twin } from "./paths.mjs";

/**
 * "glint", "bow" and "ribbon" are the cat's own: the eyes and `wearColours` below refer to them by
 * name, so renaming a key means changing those strings too. No coat replaces these three or
 * "nose", so they look the same on all cats.
 */
const palette = {
  ink: "#4A3F5C",
  fur: "#FFFDFB",
  eye: "#8FDB8A",
  glint: "#FFFFFF",
  face: "#FFF3EA",
  nose: "#F58FA3",
  tip: "#D6CFE6",
  bow: "#5A8DEE",
  ear: "#FFC2CC",
  ribbon: "#F0648C",
};

/**
 * Half an outline, from the crown to the chin on the axis x = 0, which twin completes. The ears'
 * joint at (36, -74) has to stay just inside it, because the ears are drawn behind the skull and
 * their bases must be covered. addHead also shades from a quarter to three quarters of the way
 * through the points, so adding or removing points shifts the shade.
 */
const skull = twin([0, -88], [26, -84], [48, -68], [57, -42], [64, -24, 0.5], [46, -8], [22, 0], [0, 2]);

/** @param {import("./body.mjs").Mouth} mouth */
function face(mouth) {
  // Order matters within a mouth: in "laugh" the dark opening comes first, the tongue lies in it
  // and the upper lip is drawn across both. The keys have to match Mouth, as the choice below has
  // no fallback.
  const lips = {
    smile: [line(curve([-12, -20], [-7, -14], [0, -19, 0.2], [7, -14], [12, -20]), 4)],
    chew: [
      line(curve([-10, -18], [-6, -13], [0, -18, 0.2], [6, -13], [10, -18]), 4),
      fill(oval(0, -11, 9, 7), "nose"),
    ],
    laugh: [
      solid(twin([0, -18], [9, -17], [7, -8], [0, -5]), "ink", 4),
      fill(oval(0, -9, 9, 6), "nose"),
      line(curve([-13, -21], [-7, -15], [0, -19, 0.2], [7, -15], [13, -21]), 4),
    ],
    sad: [line(curve([-9, -10], [0, -16], [9, -10]), 4)],
    flat: [line(curve([-9, -14], [0, -15], [9, -13]), 4)],
  };
  // The whiskers run out to x 68, past the skull's widest point at 64. They can do so because the
  // face is added to the figure after the skull and is not cut to its shape.
  return [
    fill(twin([0, -32], [14, -28], [22, -16], [12, -5], [0, -3]), "face"),
    fill(pair(oval(41, -22, 14, 9)), "nose", 0.45),
    ...lips[mouth],
    solid(blob([-6, -27, 0.7], [6, -27, 0.7], [0, -20, 0.5]), "nose", 3.5),
    line(pair(curve([50, -24], [68, -29]), curve([50, -17], [68, -15])), 2.5, "ink", 0.7),
  ];
}

/**
 * Shared by the front and back views, so the silhouette stays the same when the cat turns round;
 * only the inner mark differs.
 */
const outer = blob([-18, 12], [-14, -14], [4, -36, 0.3], [17, -10], [20, 16]);
/**
 * One entry for each TailPlace, with `from` measured from the joint that addTail receives. "walk"
 * and "up" have the same shape and differ only in swing, 7 against 12, so a change to one shape
 * usually belongs in both. Sleeping and sad tails move least, with 2 and 3.
 */
const TAILS = {
  sit: { from: [22, -10], heading: 10, bends: [-22, -45, -35, 20, 40], link: 17, swing: 9 },
  sad: { from: [22, -11], heading: 8, bends: [0, -4, -12, -20, -20], link: 13, swing: 3 },
  walk: { from: [-46, -52], heading: 235, bends: [10, 25, 15, -25, -45], link: 15, swing: 7 },
  up: { from: [-44, -52], heading: 235, bends: [10, 25, 15, -25, -45], link: 15, swing: 12 },
  back: { from: [46, -10], heading: 0, bends: [-20, -35, -40, -30, 20], link: 9, swing: 10 },
  lie: { from: [-50, -8], heading: 190, bends: [10, 40, 50, 20, -50], link: 14, swing: 9 },
  sleep: { from: [-56, -18], heading: 60, bends: [-25, -40, -2, 0, 5], link: 16, swing: 2 },
  behind: { from: [0, -8], heading: 20, bends: [-10, -25, -40, -30, 20], link: 17, swing: 12 },
};

/**
 * One body serves both sexes, unlike the bunny and the dog: the lashes go into a part named
 * "sex:f", and without `hasGirls` a single file is written for each pose. So nothing here may
 * depend on the sex passed to a pose. `isOver` is left out, which puts the ears behind the skull,
 * and the default head of 100 is scaled to 92 in profile.
 */
const { poses } = furry({
  palette,
  skull,
  headMarks: [
    fill(
      [
        blob([-4, -81], [4, -81], [2, -64], [-2, -64]),
        ...pair(blob([12, -81], [20, -80], [15, -67], [12, -68])),
      ],
      "tip",
    ),
  ],
  napeMarks: [
    fill(
      [
        blob([-4, -81], [4, -81], [2, -54], [-2, -54]),
        ...pair(blob([12, -81], [22, -79], [16, -58], [12, -60])),
      ],
      "tip",
    ),
  ],
  eyes: { x: 26, y: -42, width: 26, height: 26, hasIris: true, shine: "glint" },
  lashes: "sex:f",
  face,
  ears: {
    at: [36, -74],
    front: [solid(outer, "fur"), fill(blob([-9, 6], [-7, -10], [4, -24, 0.3], [11, -6], [12, 10]), "ear")],
    back: [solid(outer, "fur"), fill(blob([-6, -20], [4, -33, 0.3], [12, -18], [4, -12]), "tip")],
    sad: 42,
    happy: 8,
  },
  addTail(figure, on, place) {
    // Dashes and gaps alternate, so marks start at about 0, 30, 47, 64 and 80 along the tail. The
    // first four are almost without length and need the line's caps to show as rings; the fifth is
    // 30 long and colours the end. The gap of 200 keeps the pattern from starting over. These
    // distances are fixed while `link` varies from 9 to 17, so a shorter tail shows fewer rings.
    const rings = { line: "tip", width: 13, dashes: [0.01, 30, 0.01, 17, 0.01, 17, 0.01, 16, 30, 200] };
    figure.add({ on, draw: [band(swish(TAILS[place]), "fur", 13, 5, rings)] });
  },
  chest: "face",
  paws: "fur",
  flank: [
    fill(
      [
        blob([-34, -59], [-26, -61], [-26, -46], [-30, -46]),
        blob([-14, -63], [-6, -63], [-8, -48], [-12, -48]),
        blob([6, -62], [13, -62], [10, -50], [7, -50]),
      ],
      "tip",
    ),
  ],
  spine: [
    fill(
      [-58, -42, -26].flatMap((y) => pair(blob([29, y - 5], [30, y + 3], [13, y + 2], [13, y - 1]))),
      "tip",
    ),
  ],
  neck: ["bow_tie"],
  hats: { bow_head: { at: [30, -82], turn: 18 } },
  wearColours: { bow_tie: ["bow", "ink"], bow_head: ["ribbon", "ink"] },
  food: "fish",
  pace: 0.52,
});

/** @type {import("./manifest.mjs").Species} */
export const cat = {
  species: "cat",
  name: text("Кошка", "Cat", "고양이"),
  defaultName: text("Барсик", "Smokey", "나비"),
  defaultNameOfGirls: text("Мурка", "Misty", "미미"),
  tap: text(
    "{name} мурчит — +1 к вайбу",
    "{name} purrs: +1 vibe",
    "{name}: 기분 좋게 그르렁거립니다 — 바이브 +1",
  ),
  sounds: { tap: "synth:purr", purr: "synth:purr" },
  speed: 34,
  palette,
  coats: {
    white: [text("Белый", "White", "하양")],
    ginger: [
      text("Рыжий", "Ginger", "치즈"),
      { ink: "#6B3A1F", fur: "#FFB765", face: "#FFF0DC", tip: "#EE8A38", ear: "#FFCDB8" },
    ],
    grey: [
      text("Серый", "Grey", "회색"),
      { ink: "#373B4C", fur: "#B3B9C9", face: "#E6E9F0", tip: "#838BA1", ear: "#F0B9C2" },
    ],
    black: [
      text("Чёрный", "Black", "검정"),
      { ink: "#1D1B28", fur: "#565469", face: "#66637B", tip: "#403E52", ear: "#C98A9B", eye: "#FFD55C" },
    ],
    cream: [
      text("Кремовый", "Cream", "크림"),
      { ink: "#6B4E3A", fur: "#FFE9C9", face: "#FFF8EC", tip: "#F2C590", eye: "#6FBBE8" },
    ],
    mint: [
      text("Мятный", "Mint", "민트"),
      { ink: "#2C5C55", fur: "#BDF0DD", face: "#EFFCF6", tip: "#7DD3B9", eye: "#F7B955" },
    ],
    pink: [
      text("Розовый", "Pink", "분홍"),
      { ink: "#74375A", fur: "#FFCADD", face: "#FFF0F5", tip: "#F795BA", eye: "#8E7BE8" },
    ],
  },
  wears: { bow_tie: { sex: ["m"], default: true }, bow_head: { sex: ["f"], default: true } },
  poses,
};
