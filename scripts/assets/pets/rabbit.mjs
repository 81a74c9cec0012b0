/** The rabbit: long upright ears, two front teeth and large feet. It leaps for joy, stands up to look about, and washes. */
import { band, FLOOR, fill, line, mirrored, solid } from "./figure.mjs";
import { furry } from "./furry.mjs";
import { text } from "./manifest.mjs";
import { beats, blink, late, squash, sway } from "./motion.mjs";
import { blob, curve, oval, pair, twin } from "./paths.mjs";

/**
 * Builds the record of one species. A single call of furry takes the face, ears, tail and colours
 * and returns the shared poses together with a body; three functions then draw further poses with
 * that body. The exported record joins both sets under poses, and its extras refer to the three by
 * name, so the names must stay equal. Drawing calls name colours by palette key. The pack test
 * requires palette and thing colours to differ by at least 0.0015 in some channel, which is why
 * ink and eye may be one step of red apart but not equal.
 */
const palette = {
  ink: "#4B4154",
  fur: "#FCFAFF",
  eye: "#4C4154",
  glint: "#FFFFFF",
  face: "#FFF4EF",
  nose: "#F48CA0",
  ear: "#FFBFCB",
  teeth: "#FFFFFA",
  pad: "#FFAFBE",
  petal: "#FFD65C",
  petal2: "#F5953D",
  band: "#E9505F",
};

/** @param {import("./body.mjs").Mouth} mouth */
function face(mouth) {
  // Both teeth are one block with its upper edge at y, parted by a line: teeth(-14) fills -14 to
  // -5 and the line runs from -13 to -6.
  const teeth = (/** @type {number} */ y) => [
    solid(blob([-5, y, 0.3], [5, y, 0.3], [4.5, y + 9, 0.5], [-4.5, y + 9, 0.5]), "teeth", 2.5),
    line(curve([0, y + 1], [0, y + 8]), 1.8),
  ];
  const lips = line(curve([-11, -17], [-6, -12], [0, -16, 0.2], [6, -12], [11, -17]), 3.5);
  // All five mouths are built on each call and one is picked. The keys must cover every Mouth,
  // since spreading a missing entry throws.
  const lipsOf = {
    smile: [...teeth(-14), lips],
    chew: [...teeth(-13), line(curve([-9, -13], [0, -15], [9, -13]), 3.5)],
    laugh: [
      solid(twin([0, -16], [10, -15], [8, -4], [0, 0]), "ink", 3.5),
      fill(oval(0, -3, 9, 5), "nose"),
      ...teeth(-15),
      lips,
    ],
    sad: [...teeth(-13), line(curve([-9, -9], [0, -15], [9, -9]), 3.5)],
    flat: [...teeth(-13), line(curve([-9, -12], [0, -14], [9, -11]), 3.5)],
  };
  // Later marks lie over earlier ones, so the muzzle comes first and the nose last. The two muzzle
  // ovals are 24 wide and centred at 9 and -9, so they overlap by 6 in the middle and leave no
  // gap.
  return [
    fill(pair(oval(9, -15, 24, 19)), "face"),
    fill(pair(oval(35, -20, 14, 9)), "nose", 0.42),
    ...lipsOf[mouth],
    fill(blob([-6, -25, 0.8], [0, -27], [6, -25, 0.8], [0, -18, 0.6]), "nose"),
  ];
}

/**
 * Drawn around the point where the ear hangs, with its tip at y = -62. Front and back share it, so
 * the ear keeps its outline when the animal turns round.
 */
const outer = blob([-12, 12], [-15, -18], [-8, -50], [3, -62], [13, -48], [16, -16], [12, 14]);
const sole = blob([24, -4], [26, -21], [38, -30], [52, -22], [55, -7], [49, 0], [30, 0]);
/**
 * Where the tail hangs for each place that addTail can be given; a new place needs an entry here,
 * or the tail has no position.
 */
const PUFFS = {
  sit: [39, -33],
  sad: [39, -31],
  walk: [-55, -46],
  up: [-53, -50],
  back: [54, -14],
  lie: [-60, -20],
  sleep: [-62, -22],
  behind: [0, -16],
};

/**
 * The lists in wearColours follow the colour parameters in ACCESSORIES: for the flower these are
 * petals, heart and rim. The keys of hats match those of wears in the record below, and food is a
 * key of FOODS.
 */
const { poses, body } = furry({
  palette,
  skull: twin([0, -72], [22, -73], [41, -58], [49, -36], [46, -14], [26, 1], [0, 3]),
  eyes: { x: 24, y: -38, width: 18, height: 24, shine: "glint" },
  lashes: "sex:f",
  face,
  ears: {
    at: [19, -64],
    front: [
      solid(outer, "fur"),
      fill(blob([-5, 2], [-8, -20], [-2, -43], [3, -51], [8, -41], [9, -16], [5, 4]), "ear"),
    ],
    back: [solid(outer, "fur")],
    sad: 74,
    happy: 10,
  },
  addTail(figure, on, place) {
    const size = place === "behind" ? 30 : 24;
    figure.add({
      on,
      at: PUFFS[place],
      turn: sway(8, 2),
      draw: [solid(oval(0, 0, size), "face"), line(curve([-5, 4], [0, 6], [5, 3]), 3, "ink", 0.25)],
    });
  },
  chest: "face",
  paws: "fur",
  feet: [
    solid(pair(sole), "fur"),
    fill(pair(oval(40, -9, 15, 12), oval(32, -20, 6, 7), oval(39.5, -23, 6, 7), oval(47, -20, 6, 7)), "pad"),
  ],
  neck: [],
  hats: { headband: { at: [0, -58] }, flower: { at: [32, -73], size: 108 } },
  wearColours: { headband: ["band"], flower: ["petal", "petal2", "ink"] },
  food: "carrot",
  pace: 0.7,
  hops: true,
  size: 94,
});

/** A leap with a twist. */
function binky() {
  const figure = body.start(1);
  // Times are shares of the loop and negative y is up: the body stays down until 0.16, peaks 15 up
  // at 0.44 and lands at 0.74. The size track dips at 0.16 before the leap and again at 0.84 after
  // the landing. Each track returns to its first value so that the loop closes without a jump.
  const fly = beats([0, 0], [0.16, 0, "rise"], [0.44, -15, "fall"], [0.74, 0]);
  const twist = beats([0, 0], [0.16, 4], [0.32, -13], [0.5, 11], [0.72, 2]);
  // One track serves three of the four legs, two of them delayed by 0.05 and 0.1 of the loop so
  // that they don't move as one. The empty entry keeps the remaining leg's place in the list.
  const kick = beats([0, 0], [0.16, -6], [0.38, 70], [0.55, 40], [0.74, 0]);
  body.addProfile(figure, {
    body: {
      y: fly,
      turn: twist,
      size: squash(beats([0, 0], [0.16, -0.08], [0.34, 0.04], [0.72, 0], [0.84, -0.08])),
    },
    legs: [{ turn: kick }, { turn: late(kick, 0.05) }, {}, { turn: late(kick, 0.1) }],
    head: {
      eyes: "happy",
      mouth: "laugh",
      turn: late(twist, 0.06),
      flick: beats([0, 0], [0.3, 10], [0.5, 24], [0.74, -8], [0.86, 10]),
    },
  });
  return figure;
}

/** Stands up and looks about. */
function periscope() {
  const figure = body.start(3);
  // The origin lies on the floor, so y = 0 is the ground for all that hangs here. At size 80 the
  // top of the trunk, -112, ends up 89.6 above it.
  const root = figure.add({ at: [100, FLOOR], size: 80 });
  const stretch = beats([0, 0], [0.45, 0.03], [0.6, -0.01], [0.8, 0.02]);
  const trunk = twin([0, -112], [20, -104], [30, -74], [36, -36], [32, -8], [0, -2]);
  figure.add({ on: root, at: [34, -26], draw: [solid(oval(0, 0, 24), "face")] });
  const standing = figure.add({
    on: root,
    size: squash(stretch),
    draw: [solid(trunk, "fur"), fill(twin([0, -92], [18, -84], [24, -44], [18, -14], [0, -10]), "face")],
  });
  // The feet hang on the root and not on the trunk, so they stay planted while the trunk
  // stretches.
  figure.add({
    on: root,
    draw: [
      solid(pair(blob([6, -5], [12, -14], [32, -14], [44, -6], [40, 0], [10, 0])), "fur"),
      line(pair(curve([30, -1], [30, -6]), curve([37, -1], [37, -5])), 3),
    ],
  });
  const paw = [band(curve([22, -82], [18, -68], [11, -62]), "fur", 13), solid(oval(9, -60, 16, 15), "fur")];
  const dangle = sway(2, 2);
  figure.add({
    on: standing,
    y: dangle,
    draw: [...paw, ...mirrored(paw)],
  });
  // Turn and look share their times: held one way until 0.28, the other way from 0.4 to 0.72, and
  // back by 0.86. The blinks at 0.33 and 0.78 fall within the two swings.
  body.addHead(figure, {
    on: standing,
    at: [0, -96],
    share: 104,
    turn: beats([0, -4], [0.28, -4], [0.4, 5], [0.72, 5], [0.86, -4]),
    look: { x: beats([0, -7], [0.28, -7], [0.4, 7], [0.72, 7], [0.86, -7]), y: -2 },
    lids: blink(0.33, 0.78),
    flick: beats([0, -4], [0.34, -4], [0.44, 8], [0.55, -4], [0.6, 5], [0.8, 0]),
  });
  return figure;
}

/** Washes its face with both paws. */
function groom() {
  const figure = body.start(1.8);
  const { body: trunk } = body.addSeat(figure, { breath: squash(sway(0.02, 2)) });
  const rub = sway(6, 3);
  const head = body.addHead(figure, {
    on: trunk,
    at: [0, -60],
    eyes: "happy",
    turn: sway(5, 1),
    y: late(sway(2, 3), 0.05),
    droop: 16,
    flick: late(sway(6, 3), 0.1),
  });
  // These points are measured from the head, on which both paws hang, so the paws stay at the face
  // as it turns and bobs.
  const paw = [band(curve([24, 16], [37, 8], [28, -4]), "fur", 13), solid(oval(24, -8, 20, 18), "fur")];
  figure.add({ on: head, y: rub, x: late(sway(3, 3), 0.1), draw: paw });
  // The delay is on y here and on x for the other paw, which keeps the two out of step.
  figure.add({ on: head, y: late(rub, 0.12), x: sway(3, 3), draw: mirrored(paw) });
  return figure;
}

/**
 * The name must be a key of poses in the record below. For example, pose("groom", [4, 6], "owner",
 * 1) gives min 4 and max 6.
 */
const pose = (
  /** @type {string} */ name,
  /** @type {number[]} */ [min, max],
  /** @type {string} */ target,
  /** @type {number} */ w,
) => ({ pose: name, min, max, target, w });

/** @type {import("./manifest.mjs").Species} */
export const rabbit = {
  species: "rabbit",
  name: text("Кролик", "Rabbit", "토끼"),
  defaultName: text("Прыг", "Clover", "깡총이"),
  defaultNameOfGirls: text("Ромашка", "Daisy", "토순이"),
  tap: text(
    { m: "{name} шевелит ушами — +1 к вайбу", f: "{name} шевелит ушками — +1 к вайбу" },
    { m: "{name} wiggles his ears: +1 vibe", f: "{name} wiggles her ears: +1 vibe" },
    "{name}: 귀를 쫑긋거립니다 — 바이브 +1",
  ),
  sounds: { tap: "synth:chatter" },
  speed: 40,
  palette,
  coats: {
    white: [text("Белый", "White", "하양")],
    grey: [
      text("Серый", "Grey", "회색"),
      { ink: "#3A3F50", fur: "#B9C0CF", eye: "#333848", face: "#E9ECF2", ear: "#EDB2BF" },
    ],
    brown: [
      text("Коричневый", "Brown", "갈색"),
      { ink: "#4C2F20", fur: "#C48B62", eye: "#412719", face: "#F0D7BF", ear: "#F3B69F" },
    ],
    black: [
      text("Чёрный", "Black", "검정"),
      { ink: "#1E1B28", fur: "#5B586A", eye: "#D98F4E", face: "#8A8699", ear: "#C78B9C" },
    ],
    cream: [
      text("Кремовый", "Cream", "크림"),
      { ink: "#6B4E3A", fur: "#FFE8C8", eye: "#5A402E", ear: "#FFBCA6" },
    ],
  },
  wears: {
    headband: { sex: ["m"], default: true },
    flower: { sex: ["f"], default: true },
  },
  extras: {
    happy: [pose("binky", [2, 3], "owner", 2), pose("groom", [4, 6], "owner", 1)],
    content: [pose("groom", [4, 7], "any", 2), pose("periscope", [3, 5], "any", 1)],
    bored: [pose("periscope", [3, 6], "any", 3)],
  },
  poses: { ...poses, binky, periscope, groom },
};
