/** The kitten: a large head with dark round eyes on a small body. He has a cowlick, she has fluffy cheeks and a plume for a tail. */
import { band, fill, line, solid } from "./figure.mjs";
import { furry, posesOfTwo } from "./furry.mjs";
import { text } from "./manifest.mjs";
import { swish } from "./motion.mjs";
import { blob, curve, oval, pair, twin } from "./paths.mjs";

/**
 * The drawings name colours by these keys, and a coat replaces only the keys it lists. `nose`
 * stays the same in every coat but the Siamese, and the white coat replaces nothing.
 */
const palette = {
  ink: "#54414F",
  fur: "#FFFCF8",
  eye: "#55414F",
  face: "#FFEFE6",
  nose: "#F7929F",
  tip: "#E3D6DA",
};

/** @param {import("./body.mjs").Mouth} mouth */
function face(mouth) {
  // Needs an entry for each mouth the poses ask for, since spreading a missing one below would
  // throw. `chew` is the smile moved down by 1, with an open mouth added.
  const lips = {
    smile: [line(curve([-9, -15], [-5, -10], [0, -14, 0.2], [5, -10], [9, -15]), 3.5)],
    chew: [
      line(curve([-9, -14], [-5, -9], [0, -13, 0.2], [5, -9], [9, -14]), 3.5),
      fill(oval(0, -7, 8, 6), "nose"),
    ],
    laugh: [solid(twin([0, -14], [8, -14], [6, -5], [0, -3]), "ink", 3.5), fill(oval(0, -6, 8, 5), "nose")],
    sad: [line(curve([-8, -7], [0, -12], [8, -7]), 3.5)],
    flat: [line(curve([-7, -10], [0, -12], [7, -9]), 3.5)],
  };
  // Listed from the back forwards: the muzzle patch, the cheeks, the mouth, the nose and last the
  // whiskers.
  return [
    fill(twin([0, -36], [11, -30], [22, -16], [13, -3], [0, -1]), "face"),
    fill(pair(oval(43, -17, 16, 10)), "nose", 0.4),
    ...lips[mouth],
    solid(blob([-5, -21, 0.8], [5, -21, 0.8], [0, -15, 0.5]), "nose", 3),
    line(pair(curve([52, -20], [66, -24]), curve([52, -14], [66, -12])), 2.5, "ink", 0.6),
  ];
}

/**
 * Each skull is given as one half, from x 0 round to x 0 again. Hers reaches out to 68 at the
 * cheeks where his ends at 61. `tail` is a width, not a length. Her `tuft` is empty but has to be
 * a list, because it is spread into the nape marks.
 */
const BODIES = {
  m: {
    skull: twin([0, -80], [28, -81], [52, -66], [61, -40], [54, -14], [28, 0], [0, 2]),
    tuft: [
      solid(
        blob(
          [-10, -77, 0.3],
          [-12, -90, 0.2],
          [-2, -84, 0.2],
          [3, -96, 0.2],
          [7, -84, 0.2],
          [16, -88, 0.2],
          [11, -76, 0.3],
        ),
        "fur",
        4.5,
      ),
      fill(oval(0, -75, 24, 8), "fur"),
    ],
    tail: 12,
  },
  f: {
    skull: twin(
      [0, -85],
      [28, -81],
      [50, -66],
      [59, -45],
      [68, -27, 0.5],
      [60, -23, 0.8],
      [62, -13, 0.5],
      [48, -5],
      [27, 1],
      [0, 3],
    ),
    tuft: [],
    tail: 20,
  },
};

/**
 * Shared by the front and back views of the ear, so the outline stays the same when the kitten
 * turns round.
 */
const outer = blob([-19, 14], [-15, -10], [2, -28, 0.5], [16, -8], [20, 18]);
/**
 * The keys are the places that `addTail` is asked for. Each bend adds to the angle before it: for
 * `sit`, heading 0 with -20, -45, -30 and 15 gives resting angles of -20, -65, -95 and -80, a tail
 * that stands almost upright. `swing` is halved at the first joint and grows to 1.5 times at the
 * fourth, so 9 means 4.5 at the root and 13.5 at the end.
 */
const TAILS = {
  sit: { from: [24, -10], heading: 0, bends: [-20, -45, -30, 15], link: 17, swing: 9 },
  sad: { from: [24, -13], heading: 8, bends: [0, -4, -8, -10], link: 14, swing: 3 },
  walk: { from: [-46, -50], heading: 240, bends: [10, 20, 10, -30], link: 14, swing: 10 },
  up: { from: [-46, -50], heading: 240, bends: [10, 20, 10, -30], link: 14, swing: 16 },
  back: { from: [46, -10], heading: 0, bends: [-10, -30, -40, -30], link: 12, swing: 8 },
  lie: { from: [-50, -10], heading: 195, bends: [10, 45, 40, 10], link: 14, swing: 9 },
  sleep: { from: [-50, -10], heading: 60, bends: [-20, -40, -5, 0], link: 16, swing: 2 },
  behind: { from: [0, -10], heading: 20, bends: [-10, -30, -40, -20], link: 17, swing: 12 },
};

/**
 * Runs once for each sex when the module loads. The two bodies differ in skull, tuft, tail width,
 * lashes, neckwear and hats, and share all the rest.
 */
const bodyOf = (/** @type {"m" | "f"} */ sex) => {
  const { skull, tuft, tail } = BODIES[sex];
  // Spreading `false` adds no keys, so the boy has neither lashes nor the two girls' hats. Items
  // drawn here should agree with the `sex` lists in `wears` below.
  return furry({
    palette,
    skull,
    headMarks: tuft,
    napeMarks: [
      ...tuft,
      fill(blob([-20, -70], [0, -74], [20, -70], [12, -48], [0, -42], [-12, -48]), "tip", 0.7),
    ],
    eyes: { x: 30, y: -34, width: 21, height: 26, shine: "shine" },
    ...(sex === "f" && { lashes: "" }),
    face,
    ears: {
      at: [36, -70],
      front: [
        solid(outer, "tip"),
        fill(blob([-10, 8], [-8, -6], [2, -17, 0.5], [10, -4], [12, 12]), "nose", 0.55),
      ],
      back: [solid(outer, "tip")],
      sad: 40,
      happy: 6,
    },
    addTail(figure, on, place) {
      // An unknown place would throw here, so a new tail position needs its entry in TAILS first.
      const { link } = TAILS[place];
      // Colours the end of the tail by dashes: next to nothing, a gap of 2.7 links, then a dash of
      // 2 links. With a link of 17 the tip colour starts at 45.9 and could run to 79.9, past the
      // 68 of four links, so it reaches the end. The lengths follow `link`, which keeps the share
      // of colour the same in every place.
      const end = { line: "tip", width: tail, dashes: [0.01, link * 2.7, link * 2, 200] };
      // The swinging curve comes from `swish`, which samples it six times a loop because no entry
      // in TAILS sets `times`.
      figure.add({ on, draw: [band(swish(TAILS[place]), "fur", tail, 5, end)] });
    },
    chest: "face",
    paws: "tip",
    neck: sex === "f" ? ["beads", "collar"] : ["bow_tie", "collar"],
    hats: {
      ...(sex === "f" && { bow_head: { at: [30, -78], turn: 18 }, flower: { at: [32, -74], size: 120 } }),
      crown: { at: [0, -77] },
    },
    food: "fish",
    tilt: 1.8,
    pace: 0.8,
    size: 86,
    head: 122,
  });
};

/** @type {import("./manifest.mjs").Species} */
export const kitty = {
  species: "kitty",
  name: text("Котёнок", "Kitten", "아기 고양이"),
  defaultName: text("Пушок", "Muffin", "콩이"),
  defaultNameOfGirls: text("Пуговка", "Button", "단추"),
  tap: text(
    "{name} мурчит — +1 к вайбу",
    "{name} purrs: +1 vibe",
    "{name}: 기분 좋게 갸르릉거립니다 — 바이브 +1",
  ),
  sounds: { tap: "synth:purr", purr: "synth:purr" },
  speed: 18,
  palette,
  coats: {
    white: [text("Белый", "White", "하양")],
    ginger: [
      text("Рыжий", "Ginger", "치즈"),
      { ink: "#6E3E22", fur: "#FFC27A", eye: "#5B3219", face: "#FFF1DF", tip: "#F39A4A" },
    ],
    grey: [
      text("Серый", "Grey", "회색"),
      { ink: "#3B3F50", fur: "#BFC5D3", eye: "#343848", face: "#EBEEF4", tip: "#8F97AB" },
    ],
    black: [
      text("Чёрный", "Black", "검정"),
      { ink: "#1E1C29", fur: "#5A586D", eye: "#FFD25A", face: "#6C6980", tip: "#434155" },
    ],
    cream: [
      text("Кремовый", "Cream", "크림"),
      { ink: "#6B4E3A", fur: "#FFEDD1", eye: "#5A3F2D", face: "#FFFAF0", tip: "#F4CD9B" },
    ],
    mint: [
      text("Мятный", "Mint", "민트"),
      { ink: "#2F5F58", fur: "#C6F3E2", eye: "#264F49", face: "#F1FDF8", tip: "#86D8C0" },
    ],
    pink: [
      text("Розовый", "Pink", "분홍"),
      { ink: "#78395C", fur: "#FFD3E2", eye: "#662D4D", face: "#FFF3F7", tip: "#F99DBF" },
    ],
    siamese: [
      text("Сиамский", "Siamese", "샴"),
      { ink: "#3F2C2A", fur: "#FBEBD6", eye: "#56B4F2", face: "#B08A76", nose: "#E58C92", tip: "#7A5A4E" },
    ],
    blue: [
      text("Голубой", "Blue", "블루"),
      { ink: "#2B3E5E", fur: "#A9BEDD", eye: "#F5B64C", face: "#D9E4F3", tip: "#7C96BF" },
    ],
    lilac: [
      text("Лиловый", "Lilac", "라일락"),
      { ink: "#4E3B6B", fur: "#DCCFF2", eye: "#43315F", face: "#F6F1FD", tip: "#B29BDD" },
    ],
  },
  wears: {
    bow_tie: { sex: ["m"], default: true },
    beads: { sex: ["f"], default: true },
    collar: {},
    bow_head: { sex: ["f"], default: true },
    flower: { sex: ["f"] },
    crown: {},
  },
  poses: posesOfTwo(bodyOf("m"), bodyOf("f")),
  alike: { belly: "sleep" },
  hasGirls: true,
};
