/** The puppy: a patch over one eye and a tail that never rests. He has folded ears and a sickle tail, she has long wavy ones and a plume. */
import { band, fill, line, solid } from "./figure.mjs";
import { furry, posesOfTwo } from "./furry.mjs";
import { text } from "./manifest.mjs";
import { swish } from "./motion.mjs";
import { blob, curve, oval, pair, twin } from "./paths.mjs";

/**
 * "pink", "deeppink" and "shine", which the face uses, are not here and have to come from
 * THING_COLOURS. Ink, eye and nose differ by a single step in one channel, and so do face and bib,
 * yet they are separate keys: the black coat gives the eye a colour far from the ink.
 */
const palette = {
  ink: "#4E3629",
  fur: "#FFF8EE",
  eye: "#4F3629",
  nose: "#4E3729",
  face: "#FFFFFF",
  spot: "#D8935A",
  bib: "#FFFEFF",
};

/** @param {import("./body.mjs").Mouth} mouth */
function face(mouth) {
  // Kept apart because three of the mouths share it and each places it differently among its other
  // marks.
  const lips = line(curve([-17, -15], [-9, -9], [0, -16, 0.2], [9, -9], [17, -15]), 4);
  // The tip lies at y = length - 10: 10 ends at 0, while the laugh's 16 hangs down to 6. The
  // crease runs from -10 to length - 18, so a length of 8 or less would leave no crease or turn it
  // upwards.
  const tongue = (/** @type {number} */ length) => [
    solid(twin([0, -11], [7, -11], [7, length - 15], [0, length - 10]), "pink", 3.5, "deeppink"),
    line(curve([0, -10], [0, length - 18]), 2, "deeppink"),
  ];
  // The lips follow the tongue so that their line covers its upper edge at y -11. In "chew" the
  // pink lump lies over the lips instead.
  const lipsOf = {
    smile: [...tongue(10), lips],
    chew: [lips, fill(oval(0, -7, 9, 7), "pink")],
    laugh: [solid(twin([0, -15], [13, -14], [10, -3], [0, 1]), "ink", 4), ...tongue(16), lips],
    sad: [line(curve([-11, -5], [0, -13], [11, -5]), 4)],
    flat: [line(curve([-11, -9], [0, -13], [11, -9]), 4)],
  };
  // The pale blaze starts at y -50, above the eyes at -42, and widens to the muzzle. The nose is
  // painted over the lips, and its highlight has to come after it to be seen.
  return [
    fill(twin([0, -50], [9, -44], [12, -32], [26, -22], [25, -8], [12, -2], [0, -1]), "face"),
    ...lipsOf[mouth],
    fill(blob([-9, -30], [0, -33], [9, -30], [7, -22], [0, -18], [-7, -22]), "nose"),
    fill(oval(-3, -28, 7, 4), "shine", 0.75),
  ];
}

/**
 * The outline is written out twice, so a change to the front has to be made to the back as well,
 * or the ear changes shape when the puppy turns. Only the front has the line of the fold.
 */
const folded = {
  front: [
    solid(blob([-14, 8], [-12, -12], [4, -20], [20, -14], [33, 4], [35, 20, 0.6], [22, 16], [12, 4]), "spot"),
    line(curve([-4, -2], [8, -4], [18, 4]), 3, "ink", 0.35),
  ],
  back: [
    solid(blob([-14, 8], [-12, -12], [4, -20], [20, -14], [33, 4], [35, 20, 0.6], [22, 16], [12, 4]), "spot"),
  ],
};
/**
 * Hangs from the joint at (0, 0) down to y 58. Both views of her ear use this one outline, and the
 * wavy strands are added to the front alone.
 */
const WAVY_EAR = blob(
  [-10, -4],
  [4, -14],
  [20, -4],
  [27, 16],
  [25, 32],
  [30, 46],
  [20, 58],
  [8, 54],
  [3, 40],
  [6, 24],
  [-2, 8],
);
const wavy = {
  front: [
    solid(WAVY_EAR, "spot"),
    line([curve([13, 8], [16, 22], [14, 34]), curve([19, 38], [20, 46], [16, 50])], 3, "ink", 0.35),
  ],
  back: [solid(WAVY_EAR, "spot")],
};
/**
 * What differs between the two beyond a few numbers in bodyOf. `tail` is the width of the band, 13
 * for his and 19 for her plume. An empty `tuft` adds no marks for him. Hers rises to y -97 over a
 * skull that ends at -80, and its plain oval comes second, to cover the outline along the base so
 * that the hair merges with the head.
 */
const BODIES = {
  m: { ears: { at: [38, -68], ...folded, isOver: true, sad: 28, happy: -8 }, tail: 13, tuft: [] },
  f: {
    ears: { at: [44, -66], ...wavy, isOver: true, sad: 6, happy: -10 },
    tail: 19,
    tuft: [
      solid(
        blob([-18, -73, 0.4], [-22, -84], [-9, -90], [0, -97], [11, -90], [22, -85], [18, -73, 0.4]),
        "fur",
        4.5,
      ),
      fill(oval(0, -76, 31, 13), "fur"),
    ],
  },
};

/**
 * One entry for each TailPlace, with `from` measured from the joint that addTail receives. Both
 * sexes share these; only the width comes from BODIES. "sad" and "sleep" give no `times` and have
 * the smallest swings, 3 and 2, against 12 to 24 elsewhere.
 */
const TAILS = {
  sit: { from: [24, -10], heading: 0, bends: [-30, -35, -20], link: 17, swing: 22, times: 3 },
  sad: { from: [24, -13], heading: 8, bends: [0, -4, -8], link: 15, swing: 3 },
  walk: { from: [-46, -50], heading: 225, bends: [10, 30, 35], link: 13, swing: 16, times: 2 },
  up: { from: [-46, -50], heading: 240, bends: [10, 20, 30], link: 13, swing: 24, times: 2 },
  back: { from: [46, -10], heading: 0, bends: [-10, -30, -30], link: 13, swing: 12, times: 2 },
  lie: { from: [-52, -12], heading: 200, bends: [10, 35, 40], link: 14, swing: 14, times: 3 },
  sleep: { from: [-50, -10], heading: 60, bends: [-20, -40, -5], link: 16, swing: 2 },
  behind: { from: [0, -12], heading: 0, bends: [-20, -35, -25], link: 17, swing: 12, times: 1 },
};

/**
 * Called once for each sex, and posesOfTwo joins the results. Her crown is 6 lower than his
 * because the tuft sits on it, and the `crown` she wears is 5 lower to match: move one and the
 * other has to follow. The patch is a single shape around the eye at positive x, not a pair, so it
 * must still cover that eye at both x 24 and x 27. A head of 114 is scaled to 104.88 in profile,
 * where the share is 92.
 */
const bodyOf = (/** @type {"m" | "f"} */ sex) => {
  const { ears, tail, tuft } = BODIES[sex];
  return furry({
    palette,
    skull: twin(
      [0, sex === "m" ? -86 : -80],
      [26, -81],
      [47, -66],
      [55, -42],
      [56, -20],
      [42, -3],
      [20, 2],
      [0, 3],
    ),
    headMarks: [
      ...tuft,
      fill(blob([14, -62], [30, -66], [44, -54], [46, -34], [34, -22], [18, -26], [11, -42]), "spot"),
      fill(pair(oval(41, -20, 14, 9)), "pink", 0.55), // below the ears
    ],
    napeMarks: [
      ...tuft,
      fill(blob([-6, -66], [20, -72], [40, -56], [40, -34], [18, -26], [-2, -40]), "spot"),
    ],
    eyes: { x: sex === "f" ? 24 : 27, y: -42, width: 17, height: 21, shine: "shine" },
    ...(sex === "f" && { lashes: "" }),
    face,
    ears,
    // The same shape is drawn for both sexes at their own width, and the coloured end has that
    // width too, so that it covers the band from side to side.
    addTail(figure, on, place) {
      const { link, bends } = TAILS[place];
      // Places the coloured end by the tail's own links, so it moves along when a place has longer
      // ones. For "sit", with three bends and a link of 17, the gap is 34 and the "spot" dash runs
      // 34 from there; for "walk", with 13, both are 26. The last gap of 200 keeps the pattern
      // from repeating.
      const end = { line: "spot", width: tail, dashes: [0.01, link * (bends.length - 1), link * 2, 200] };
      figure.add({ on, draw: [band(swish(TAILS[place]), "fur", tail, 5, end)] });
    },
    chest: "bib",
    paws: "face",
    flank: [fill(blob([-34, -60], [-14, -62], [-4, -50], [-12, -38], [-30, -40], [-40, -50]), "spot")],
    spine: [fill(blob([-24, -44], [-6, -52], [10, -44], [8, -28], [-10, -22], [-26, -30]), "spot")],
    neck: ["collar", "bandana", sex === "f" ? "beads" : "bow_tie"],
    hats: {
      ...(sex === "f" && { bow_head: { at: [30, -80], turn: 18 }, flower: { at: [30, -76], size: 120 } }),
      crown: { at: [0, sex === "m" ? -81 : -76] },
    },
    food: "bone",
    tilt: 2.6,
    pace: 0.8,
    size: 90,
    head: 114,
  });
};

/** @type {import("./manifest.mjs").Species} */
export const dog = {
  species: "dog",
  name: text("Щенок", "Puppy", "강아지"),
  defaultName: text("Бублик", "Biscuit", "초코"),
  defaultNameOfGirls: text("Булочка", "Honey", "보리"),
  tap: text(
    { m: "{name} счастлив — +1 к вайбу", f: "{name} счастлива — +1 к вайбу" },
    "{name} wags happily: +1 vibe",
    "{name}: 꼬리를 흔듭니다 — 바이브 +1",
  ),
  sounds: { tap: "synth:pant" },
  speed: 18,
  palette,
  coats: {
    patch: [text("С пятнами", "Patched", "얼룩이")],
    white: [text("Белый", "White", "하양"), { spot: "#F1E4D6" }],
    beagle: [text("Бигль", "Beagle", "비글"), { ink: "#4A2F22", fur: "#E9A662", spot: "#7B4A30" }],
    golden: [
      text("Золотистый", "Golden", "골든"),
      { ink: "#6E4420", fur: "#FFD58A", spot: "#F0AE55", face: "#FFF0D2", bib: "#FFF0D2" },
    ],
    chocolate: [
      text("Шоколадный", "Chocolate", "초콜릿"),
      { ink: "#3A2319", fur: "#A8704F", spot: "#7A4A33", face: "#D9AE8C", bib: "#D9AE8C" },
    ],
    black: [
      text("Чёрный", "Black", "검정"),
      {
        ink: "#1F1C26",
        fur: "#5B5869",
        eye: "#C98A45",
        spot: "#434050",
        face: "#D9A878",
        bib: "#D9A878",
        nose: "#1F1C26",
      },
    ],
    grey: [
      text("Серый", "Grey", "회색"),
      { ink: "#343A49", fur: "#C3C9D5", spot: "#8A93A6", nose: "#343A49" },
    ],
    pink: [
      text("Розовый", "Pink", "분홍"),
      { ink: "#763A57", fur: "#FFD9E5", spot: "#F99FBE", face: "#FFF6F9" },
    ],
    mint: [
      text("Мятный", "Mint", "민트"),
      { ink: "#2D5B54", fur: "#D2F5E7", spot: "#86D6BE", face: "#F6FEFB" },
    ],
  },
  wears: {
    collar: { default: true },
    bandana: {},
    bow_tie: { sex: ["m"] },
    beads: { sex: ["f"] },
    bow_head: { sex: ["f"], default: true },
    flower: { sex: ["f"] },
    crown: {},
  },
  poses: posesOfTwo(bodyOf("m"), bodyOf("f")),
  alike: { belly: "sleep" },
  hasGirls: true,
};
