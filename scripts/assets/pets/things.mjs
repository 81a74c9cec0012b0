/** What pets wear and what lies around them. Each thing is drawn around the point it hangs on. */
import { band, dotted, fill, line, merged, solid } from "./figure.mjs";
import { beats, late, sway } from "./motion.mjs";
import { blob, crescent, curve, oval, pair, twin } from "./paths.mjs";

/** Colours of the things themselves, which no coat changes: none may equal a colour of a pet. */
export const THING_COLOURS = {
  red: "#E4485B",
  deepred: "#B92F45",
  pink: "#FF9DBB",
  deeppink: "#E9688F",
  gold: "#FFC83D",
  deepgold: "#E39A1C",
  sky: "#58B6F0",
  deepsky: "#2F86C9",
  straw: "#F4D58A",
  pearl: "#FFF6EA",
  pearlshade: "#E5CFC0",
  petal: "#FFF9F4",
  leaf: "#63B76C",
  water: "#7CCBF5",
  shine: "#FEFFFF",
  soil: "#A9805F",
  deepsoil: "#7E5B41",
  steel: "#DCE3EC",
  fish: "#F7A072",
  dream: "#8E9BC4",
  carrot: "#FF9A4A",
};

/** @param {string} body @param {string} shade */
const bow = (body, shade) => [
  solid(pair(blob([3, 0, 0.3], [20, -14, 0.8], [26, 0], [20, 14, 0.8])), body, 4.5),
  line(pair(curve([11, -2], [18, -5]), curve([11, 4], [18, 7])), 2.5, shade),
  solid(oval(0, 0, 13, 15), body, 4.5),
];

const petals = Array.from({ length: 5 }, (_, turn) => {
  const angle = (turn / 5) * 2 * Math.PI - Math.PI / 2;
  return oval(Math.cos(angle) * 9, Math.sin(angle) * 9, 13);
});

/** @param {number} width of the neck or head they go round */
export const ACCESSORIES = {
  bow_tie: (_width = 0, colour = "red", shade = "deepred") => bow(colour, shade),
  bow_head: (_width = 0, colour = "pink", shade = "deeppink") => bow(colour, shade),
  beads: (width = 60) => {
    const string = curve([-width / 2, -4], [-width / 4, 6], [0, 9], [width / 4, 6], [width / 2, -4]);
    return [dotted(string, "pearl", 10.5, 12.5)];
  },
  collar: (width = 60) => {
    const half = width / 2;
    return [
      band(curve([-half, -5], [-half * 0.5, 4], [0, 7], [half * 0.5, 4], [half, -5]), "sky", 8, 4),
      solid(oval(0, 15, 17), "gold", 4),
      line(curve([-4, 16], [4, 16]), 2.5, "deepgold"),
    ];
  },
  bandana: (width = 60) => {
    const half = width / 2;
    const cloth = twin([0, 0], [half * 0.6, -3], [half, -9, 0.4], [half * 0.72, 9], [0, 32, 0.5]);
    return [
      solid(cloth, "red", 4.5),
      fill([oval(0, 9, 5), oval(-13, 6, 5), oval(13, 6, 5), oval(0, 20, 5)], "shine"),
    ];
  },
  flower: (_width = 0, colour = "petal", heart = "gold", rim = "deepgold") => [
    merged(petals, colour, 4),
    solid(oval(0, 0, 11), heart, 3, rim),
  ],
  crown: () => {
    const gold = twin([0, -27, 0.2], [8, -13, 0.3], [20, -24, 0.2], [19, 0, 0.5], [0, 3]);
    return [
      solid(gold, "gold", 4.5),
      fill(crescent(gold, 2, 5, 7), "deepgold", 0.8),
      solid(oval(0, -6, 8, 9), "red", 2, "deepred"),
      fill([oval(0, -28, 7), oval(20, -25, 6), oval(-20, -25, 6)], "gold"),
    ];
  },
  headband: (_width = 0, colour = "red") => [
    solid(blob([38, -4], [52, -14], [58, -8], [44, 2]), colour, 3.5),
    solid(blob([38, -2], [54, 2], [54, 10], [42, 4]), colour, 3.5),
    band(curve([-42, 0], [-22, -7], [0, -9], [22, -7], [42, 0]), colour, 8, 3.5),
  ],
  hat: () => [
    solid(twin([0, -31], [11, -30], [15, -22], [16, -3], [0, 0]), "straw", 4.5),
    fill(blob([-15, -10, 0.3], [0, -7], [15, -10, 0.3], [17, -3], [0, 0], [-17, -3]), "red"),
    solid(blob([-26, -3], [0, -1], [26, -3], [25, 3], [0, 5], [-25, 3]), "straw", 4.5),
  ],
};

/** What hangs in front and shows only its strap from behind. @type {Record<string, string>} */
const STRAPS = { bow_tie: "red", bandana: "red", collar: "sky" };

/**
 * Everything a species can wear around its neck.
 * @param {import("./figure.mjs").Figure} figure @param {import("./figure.mjs").Piece} piece
 * @param {{ ids: string[], width: number, isSeenFromBehind?: boolean, colours?: Record<string, string[]> }} how
 */
export function addNeckwear(figure, piece, { ids, width, isSeenFromBehind, colours = {} }) {
  const neck = figure.add(piece);
  for (const id of ids) {
    const draw =
      isSeenFromBehind && STRAPS[id]
        ? strap(width, colours[id]?.[0] ?? STRAPS[id])
        : ACCESSORIES[/** @type {"beads"} */ (id)](width, .../** @type {[]} */ (colours[id] ?? []));
    const drop = id === "bow_tie" && !isSeenFromBehind ? 9 : 0;
    figure.add({ on: neck, name: `acc:${id}`, at: [0, drop], draw });
  }
}

/** What a tie or a kerchief shows from behind. @param {number} width @param {string} colour */
const strap = (width, colour) => {
  const round = curve([-width / 2, -4], [0, 7], [width / 2, -4]);
  return [band(round, colour, 6, 4)];
};

/** Letters of sleep, rising one after another. @param {import("./figure.mjs").Figure} figure @param {number} x @param {number} y */
export function addDreams(figure, x, y) {
  const letter = curve([-6, -6, 0], [6, -6, 0], [-6, 6, 0], [6, 6, 0]);
  for (const [size, delay] of [
    [110, 0.5],
    [80, 0.95],
  ]) {
    figure.add({
      at: [x, y],
      draw: [line(letter, 4.5, "dream")],
      x: late(beats([0, 0, "even"], [0.98, 22]), delay),
      y: late(beats([0, 0, "even"], [0.98, -42]), delay),
      size: late(beats([0, [size * 0.5, size * 0.5], "even"], [0.98, [size * 1.2, size * 1.2]]), delay),
      opacity: late(beats([0, 0], [0.2, 100], [0.7, 100], [0.98, 0]), delay),
    });
  }
}

/** Hearts that rise from whoever is stroked. @param {import("./figure.mjs").Figure} figure @param {number[][]} places */
export function addHearts(figure, ...places) {
  const heart = twin([0, 9, 0.2], [11, -2], [8, -10], [2, -8], [0, -4, 0]);
  places.forEach(([x, y], at) => {
    const delay = 0.35 + at * 0.35; // two of them show at once
    figure.add({
      at: [x, y],
      draw: [fill(heart, "deeppink")],
      y: late(beats([0, 8, "even"], [0.98, -22]), delay),
      turn: sway(8, 1, delay),
      size: late(beats([0, [30, 30], "spring"], [0.25, [110, 110]], [0.98, [90, 90]]), delay),
      opacity: late(beats([0, 0], [0.15, 100], [0.65, 100], [0.98, 0]), delay),
    });
  });
}

/** A tear running down from an eye. @param {import("./figure.mjs").Figure} figure @param {import("./figure.mjs").Joint} on @param {number[]} at @param {number} fall */
export function addTear(figure, on, at, fall, delay = 0) {
  const drop = twin([0, -9, 0.2], [5, 1], [0, 7]);
  figure.add({
    on,
    at,
    draw: [solid(drop, "water", 2.5, "deepsky")],
    y: late(beats([0, 0], [0.3, 3, "fall"], [0.8, fall], [0.98, fall]), delay),
    size: late(beats([0, [20, 20]], [0.3, [100, 100]], [0.98, [100, 100]]), delay),
    opacity: late(beats([0, 100], [0.72, 100], [0.8, 0], [0.98, 0]), delay),
  });
}

/** A thermometer that sticks out of a mouth. @returns {import("./figure.mjs").Mark[]} */
export const thermometer = () => [
  band(curve([0, 0], [30, -9]), "shine", 6, 3),
  line(curve([2, -0.6], [18, -5.4]), 3, "red"),
];

/** What looks out of a full bowl: each with the colour of its crumbs. @type {Record<string, { colour: string, draw: import("./figure.mjs").Mark[] }>} */
export const FOODS = {
  fish: {
    colour: "fish",
    draw: [
      solid(
        blob([8, -20], [16, -35], [13, -46, 0.4], [25, -42], [37, -43, 0.4], [29, -31], [24, -18]),
        "fish",
        4.5,
      ),
    ],
  },
  carrot: {
    colour: "carrot",
    draw: [
      solid(blob([-24, -38], [-30, -48], [-20, -46], [-16, -52], [-12, -44], [-14, -34]), "leaf", 4),
      solid(blob([-22, -36], [-12, -42], [6, -32], [16, -20], [-10, -20]), "carrot", 4.5),
    ],
  },
  lettuce: {
    colour: "leaf",
    draw: [
      solid(blob([-26, -20], [-25, -36], [-13, -43], [-3, -36], [7, -44], [20, -40], [25, -20]), "leaf", 4.5),
      line([curve([-14, -24], [-14, -35]), curve([9, -24], [11, -36])], 2.5, "shine", 0.6),
    ],
  },
  bone: {
    colour: "soil",
    draw: [
      merged(
        [oval(8, -42, 12), oval(18, -34, 12), blob([-6, -22], [9, -42], [18, -34], [6, -18])],
        "pearl",
        4,
      ),
    ],
  },
};

/** A bowl whose front stands on the ground. @param {{ colour: string, draw: import("./figure.mjs").Mark[] }} food @returns {import("./figure.mjs").Mark[]} */
export const bowl = ({ colour, draw }) => [
  ...draw,
  solid(blob([-26, -18], [-14, -27], [0, -30], [14, -27], [26, -18], [0, -14]), colour, 4.5),
  solid(blob([-34, -20, 0.5], [0, -17], [34, -20, 0.5], [28, -2, 0.8], [0, 0], [-28, -2, 0.8]), "sky", 4.5),
  fill(blob([-30, -8], [0, -7], [30, -8], [27, -3], [0, -2], [-27, -3]), "deepsky", 0.8),
  fill(oval(-18, -12, 10, 5), "shine", 0.8),
];

/** Crumbs thrown up from a place, each on its own bow. @param {import("./figure.mjs").Figure} figure @param {number[][]} throws x, y, how far, how high, when, size @param {string} colour */
export function addCrumbs(figure, colour, ...throws) {
  for (const [x, y, far, high, when, size] of throws) {
    figure.add({
      at: [x, y],
      draw: [solid(oval(0, 0, size, size * 0.85), colour, 2.5)],
      x: late(beats([0, 0, "even"], [0.5, far], [0.98, far]), when),
      y: late(beats([0, 0, "rise"], [0.22, -high, "fall"], [0.5, 0], [0.98, 0]), when),
      opacity: late(beats([0, 100, "hold"], [0.5, 0, "hold"], [0.98, 0]), when),
    });
  }
}

/** A heap behind a digger, and the soil that its foot throws there. @param {import("./figure.mjs").Figure} figure @param {import("./figure.mjs").Joint} on @param {number} x */
export function addHeap(figure, on, x) {
  figure.add({
    on,
    at: [x, 0],
    draw: [
      solid(blob([-22, 0, 0.4], [-14, -14], [0, -24], [14, -16], [22, 0, 0.4], [0, 1]), "soil"),
      fill([oval(-4, -11, 10, 6), oval(8, -7, 8, 5)], "deepsoil", 0.7),
    ],
  });
  addCrumbs(
    figure,
    "soil",
    [58, 190, -34, 44, 0.42, 11],
    [54, 192, -22, 62, 0.48, 8],
    [62, 190, -44, 30, 0.5, 7],
  );
}

/** A sick pet's bed: a pillow, and the hump of somebody under a blanket. @param {import("./figure.mjs").Figure} figure @param {import("./figure.mjs").Joint} on @param {import("./figure.mjs").Track} breath */
export function addBed(figure, on, breath) {
  const cloth = blob(
    [-44, 0, 0.3],
    [-48, -30],
    [-34, -56],
    [0, -62],
    [40, -52],
    [72, -36],
    [88, -20],
    [92, 0, 0.3],
    [30, 1],
  );
  const pillow = blob([-94, -2], [-98, -22], [-80, -30], [-30, -28], [-12, -20], [-14, -2], [-50, 0]);
  figure.add({ on, draw: [solid(pillow, "shine"), fill(crescent(pillow, 4, 7, 8), "dream", 0.3)] });
  figure.add({
    on,
    size: breath,
    draw: [
      solid(cloth, "sky"),
      fill(crescent(cloth, 6, 9, 10), "deepsky", 0.6),
      fill(
        [oval(2, -44, 11), oval(34, -32, 11), oval(62, -20, 10), oval(-2, -16, 11), oval(30, -9, 10)],
        "shine",
        0.75,
      ),
    ],
  });
}

/** Three scratches below each place, each made when its paw comes down. @param {import("./figure.mjs").Figure} figure @param {number[][]} places x and when */
export function addClawMarks(figure, ...places) {
  for (const [x, when] of places) {
    figure.add({
      at: [x, 205],
      draw: [
        line(
          [-8, 0, 8].map((side) => curve([side + 2, 0], [side - 2, 13])),
          3.5,
          "dream",
        ),
      ],
      size: late(beats([0, [100, 20]], [0.3, [100, 100], "hold"], [0.98, [100, 100]]), when),
      opacity: late(beats([0, 90, "hold"], [0.4, 90], [0.95, 0], [0.98, 0]), when),
    });
  }
}

/** The scribble over somebody who is cross. @param {import("./figure.mjs").Figure} figure @param {number} x @param {number} y */
export function addGrumble(figure, x, y) {
  const scribble = curve(
    [-14, 4],
    [-10, -8],
    [0, -2],
    [-5, 8],
    [-4, -10],
    [9, -9],
    [5, 8],
    [14, 3],
    [13, -6],
  );
  figure.add({
    at: [x, y],
    draw: [line(scribble, 4, "dream")],
    turn: sway(9, 3),
    size: beats([0, [95, 95]], [0.35, [90, 90]], [0.45, [118, 118]], [0.7, [95, 95]]),
  });
}
