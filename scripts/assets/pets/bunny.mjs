/** The little lop-eared bunny, round as a bun. One of his ears won't hang down; hers do both. */
import { fill, line, solid } from "./figure.mjs";
import { furry, posesOfTwo } from "./furry.mjs";
import { text } from "./manifest.mjs";
import { sway } from "./motion.mjs";
import { blob, curve, oval, pair, twin } from "./paths.mjs";

/**
 * Marks name colours by these keys. bodyFrom lays the palette over THING_COLOURS, so a key that is
 * absent here, such as "shine", has to exist there. No two values are equal: ink and eye differ by
 * one step of red.
 */
const palette = {
  ink: "#5A4650",
  fur: "#FFF7F0",
  eye: "#5B4650",
  nose: "#F78FA0",
  face: "#FFFDFA",
  ear: "#FFC9CF",
  belly: "#FFFFFD",
};

/** @param {import("./body.mjs").Mouth} mouth */
function face(mouth) {
  // All five sets of marks are built on each call and one is picked, so a new Mouth needs an entry
  // here, or spreading it below throws. Zero is the neck joint and y grows downwards: the mouth at
  // about -12 lies under the eyes at -35.
  const lips = {
    smile: [
      line([curve([0, -17], [0, -12]), curve([-8, -14], [-4, -9], [0, -12, 0.2], [4, -9], [8, -14])], 3.5),
    ],
    chew: [line([curve([0, -17], [0, -12]), curve([-7, -12], [0, -8], [7, -12])], 3.5)],
    laugh: [solid(twin([0, -14], [8, -14], [6, -4], [0, -2]), "ink", 3.5), fill(oval(0, -5, 8, 5), "nose")],
    sad: [line(curve([-7, -7], [0, -12], [7, -7]), 3.5)],
    flat: [line(curve([-6, -10], [0, -12], [6, -9]), 3.5)],
  };
  // Painted in this order: the pale cheeks go under the lips, and the nose comes last to cover the
  // top of the line that starts at y -17.
  return [
    fill(pair(oval(9, -12, 24, 20)), "face"),
    ...lips[mouth],
    fill(blob([-6, -22, 0.8], [0, -24], [6, -22, 0.8], [0, -15, 0.6]), "nose"),
  ];
}

/**
 * The joint is at (0, 0) and the ear reaches down to y 63 from it. It is drawn for the right side
 * only, as addHead mirrors the marks for the left.
 */
const lop = blob(
  [-13, 8],
  [-9, -8],
  [6, -15],
  [20, -4],
  [31, 20],
  [36, 46],
  [29, 63],
  [16, 60],
  [9, 40],
  [2, 20],
);
const hanging = [
  solid(lop, "fur"),
  fill(blob([12, 6], [22, 24], [28, 46], [23, 55], [16, 46], [11, 26]), "ear"),
];
/**
 * This ear rises to y -44 before its tip bends outwards. The furry outline must stay first in the
 * list, because the view from behind takes just that one with slice(0, 1).
 */
const raised = [
  solid(blob([-12, 6], [-10, -20], [4, -44], [24, -42], [34, -28, 0.7], [22, -24], [14, -8], [10, 8]), "fur"),
  fill(blob([-3, -4], [0, -22], [9, -34], [14, -26], [7, -12], [4, 0]), "ear"),
];
/**
 * Centres of the puff, measured from the joint that addTail is given: the seat's or loaf's root,
 * or the body of the profile. Negative x is behind a pet that looks right. Every TailPlace needs
 * an entry, since addTail looks its place up without a fallback.
 */
const PUFFS = {
  sit: [38, -15],
  sad: [38, -13],
  walk: [-56, -44],
  up: [-54, -48],
  back: [54, -14],
  lie: [-60, -18],
  sleep: [-60, -18],
  behind: [0, -16],
};

/**
 * Called once for each sex, as eyes, ears and wear differ in place and not only in colour. An
 * empty `lashes` still draws them, since addHead compares with undefined; for him the key is
 * absent. `second` replaces just the left ear, so his raised one is always there. `hops` makes
 * addProfile draw forelegs and one thigh instead of four legs. With a head of 120 and the
 * profile's share of 92, that head is scaled to 110.4.
 */
const bodyOf = (/** @type {"m" | "f"} */ sex) =>
  furry({
    palette,
    skull: twin([0, -84], [27, -80], [48, -62], [56, -37], [54, -14], [34, 1], [14, 2], [0, 1]),
    headMarks: [fill(pair(oval(41, -16, 17, 11)), "nose", 0.42)], // below the ears
    eyes: { x: sex === "f" ? 25 : 29, y: -35, width: 20, height: 25, shine: "shine" },
    ...(sex === "f" && { lashes: "" }),
    face,
    ears: {
      at: [sex === "f" ? 41 : 40, -66],
      front: hanging,
      back: [solid(lop, "fur")],
      isOver: true,
      sad: 4,
      happy: -10,
      ...(sex === "m" && { second: { front: raised, back: raised.slice(0, 1) } }),
    },
    // In a front seat the tail is added before the torso, which hides part of it. From behind it
    // is added after the haunches and shows whole, at 34 instead of 27.
    addTail(figure, on, place) {
      const size = place === "behind" ? 34 : 27;
      figure.add({
        on,
        at: PUFFS[place],
        turn: sway(8, 2),
        draw: [solid(oval(0, 0, size), "belly"), line(curve([-6, 4], [0, 7], [6, 3]), 3, "ink", 0.25)],
      });
    },
    chest: "belly",
    paws: "fur",
    neck: sex === "f" ? ["beads", "collar"] : ["bow_tie", "collar"],
    hats: {
      ...(sex === "f" && { bow_head: { at: [28, -78], turn: 18 }, flower: { at: [30, -74], size: 120 } }),
      crown: { at: [0, -79] },
    },
    food: "lettuce",
    pace: 0.9,
    hops: true,
    size: 86,
    head: 120,
  });

/** @type {import("./manifest.mjs").Species} */
export const bunny = {
  species: "bunny",
  revision: 11,
  name: text("Крольчонок", "Bunny", "아기 토끼"),
  defaultName: text("Кекс", "Cupcake", "몽실이"),
  defaultNameOfGirls: text("Зефирка", "Marshmallow", "솜이"),
  tap: text(
    { m: "{name} доволен — +1 к вайбу", f: "{name} довольна — +1 к вайбу" },
    "{name} snuggles up: +1 vibe",
    "{name}: 기분이 좋습니다 — 바이브 +1",
  ),
  sounds: { tap: "synth:chatter" },
  speed: 22,
  palette,
  coats: {
    white: [text("Белый", "White", "하양")],
    snow: [
      text("Снежный", "Snow", "눈꽃"),
      { ink: "#4A5B78", fur: "#F2F8FF", eye: "#4E8FD9", ear: "#BBD8F7", belly: "#FFFFFF" },
    ],
    grey: [
      text("Серый", "Grey", "회색"),
      { ink: "#3C4152", fur: "#BDC3D1", eye: "#343949", face: "#E9ECF2", ear: "#E9B3C0", belly: "#E4E8EF" },
    ],
    brown: [
      text("Коричневый", "Brown", "갈색"),
      { ink: "#4C2F20", fur: "#C98F66", eye: "#412719", face: "#F1D6BD", ear: "#F2B7A0", belly: "#EBCDB2" },
    ],
    black: [
      text("Чёрный", "Black", "검정"),
      { ink: "#1F1C29", fur: "#5C596D", eye: "#FFCF66", face: "#757288", ear: "#B98597", belly: "#6E6B81" },
    ],
    cream: [
      text("Кремовый", "Cream", "크림"),
      { ink: "#6B4E3A", fur: "#FFE6C4", eye: "#5A402E", face: "#FFF8EC", ear: "#FFBFA8", belly: "#FFF6E6" },
    ],
    pink: [
      text("Розовый", "Pink", "분홍"),
      { ink: "#783B5C", fur: "#FFCFDF", eye: "#662E4D", face: "#FFF1F6", ear: "#F98FB4", belly: "#FFEDF3" },
    ],
    lilac: [
      text("Сиреневый", "Lilac", "연보라"),
      { ink: "#4E3B6B", fur: "#DACDF3", eye: "#42305E", face: "#F6F1FD", ear: "#B596E3", belly: "#F3EDFC" },
    ],
    mint: [
      text("Мятный", "Mint", "민트"),
      { ink: "#2F5F58", fur: "#C3F2E0", eye: "#264F49", face: "#F1FDF8", ear: "#7FD6BB", belly: "#ECFBF5" },
    ],
  },
  wears: {
    bow_tie: { sex: ["m"], default: true },
    beads: { sex: ["f"] },
    collar: {},
    bow_head: { sex: ["f"], default: true },
    flower: { sex: ["f"] },
    crown: {},
  },
  poses: posesOfTwo(bodyOf("m"), bodyOf("f")),
  alike: { belly: "sleep" },
  hasGirls: true,
};
