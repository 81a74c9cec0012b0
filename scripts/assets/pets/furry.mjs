/** Every pose of a pet with fur, drawn from what its species says of its body. */
import { band, Figure, FLOOR, fill, grown, line, solid } from "./figure.mjs";
import { beats, blink, late, shaped, squash, sway } from "./motion.mjs";
import { blob, crescent, curve, flip, oval, pair, twin } from "./paths.mjs";
import {
  ACCESSORIES,
  addBed,
  addClawMarks,
  addCrumbs,
  addDreams,
  addGrumble,
  addHearts,
  addNeckwear,
  addTear,
  bowl,
  THING_COLOURS,
  thermometer,
} from "./things.mjs";

/**
 * @typedef {import("./figure.mjs").Piece} Piece
 * @typedef {import("./figure.mjs").Joint} Joint
 * @typedef {import("./figure.mjs").Mark} Mark
 * @typedef {import("./figure.mjs").Shape} Shape
 * @typedef {import("./motion.mjs").Track} Track
 * @typedef {import("./paths.mjs").Path} Path
 * @typedef {"open" | "happy" | "shut" | "sore" | "cross" | "sad" | "dreamy"} Eyes
 * @typedef {"smile" | "laugh" | "sad" | "flat" | "chew"} Mouth
 * @typedef {"sit" | "walk" | "lie" | "sleep" | "sad" | "behind" | "up" | "back"} TailPlace
 *
 * @typedef {{
 *   palette: Record<string, string>,
 *   skull: Path, headMarks?: Mark[], napeMarks?: Mark[],
 *   eyes: { x: number, y: number, width: number, height: number, hasIris?: boolean, shine: string },
 *   lashes?: "sex:f" | "",
 *   face: (mouth: Mouth) => Mark[],
 *   ears: { at: number[], front: Mark[], back: Mark[], isOver?: boolean, sad: number, happy: number, second?: { front: Mark[], back: Mark[] } },
 *   addTail: (figure: Figure, on: Joint, place: TailPlace) => void,
 *   chest: string, paws: string,
 *   flank?: Mark[], spine?: Mark[],
 *   neck: string[], hats: Record<string, Piece>, wearColours?: Record<string, string[]>,
 *   food: string, pace: number, hops?: boolean, size?: number, head?: number, feet?: Mark[]
 * }} Anatomy `size` and `head` are shares of 100: small ones have large heads on small bodies
 */

export const mirrored = (/** @type {Mark[]} */ marks) =>
  marks.map((mark) => ({
    ...mark,
    shapes: [mark.shapes].flat().map((shape) => flip(/** @type {any} */ (shape))),
  }));

/** @param {Anatomy["eyes"]} eyes @param {Eyes} kind @returns {Mark[]} */
function drawEyes({ x, width, height, hasIris, shine }, kind) {
  const [w, h] = [width / 2, height / 2];
  if (kind === "happy")
    return [line(pair(curve([x - w - 1, h * 0.4], [x, -h * 0.55], [x + w + 1, h * 0.4])), 5.5)];
  if (kind === "shut") return [line(pair(curve([x - w - 1, 0], [x, h * 0.7], [x + w + 1, 0])), 5.5)];
  if (kind === "sore")
    return [line(pair(curve([x - w, -h * 0.6, 0], [x + w * 0.8, 0, 0], [x - w, h * 0.6, 0])), 5)];
  const isCut = kind === "cross" || kind === "dreamy";
  const [inner, middle, outer] = (kind === "cross" ? [-0.1, -0.45, -0.8] : [-0.5, -0.5, 0.05]).map(
    (share) => share * h,
  );
  const lidEdge = [
    [x - w, inner],
    [x, middle],
    [x + w, outer],
  ];
  const ball = isCut
    ? blob(
        [x - w, inner, 0.3],
        [x, middle],
        [x + w, outer, 0.3],
        [x + w * 0.85, h * 0.55],
        [x, h],
        [x - w * 0.85, h * 0.55],
      )
    : oval(x, 0, width, height);
  const lights = [
    oval(x - w * 0.3, -h * (isCut ? 0 : 0.38), w * 0.8, h * (isCut ? 0.5 : 0.72)),
    oval(-x - w * 0.3, -h * (isCut ? 0 : 0.38), w * 0.8, h * (isCut ? 0.5 : 0.72)),
    ...(kind === "sad" ? [oval(x + w * 0.3, h * 0.4, w * 0.6), oval(-x + w * 0.3, h * 0.4, w * 0.6)] : []),
  ];
  const lid = line(pair(curve(...lidEdge)), kind === "cross" ? 5.5 : 4.5);
  const brow = line(pair(curve([x - w, -h - 9], [x + w * 0.9, -h - 3])), 4);
  return [
    ...(hasIris
      ? [solid(pair(ball), "eye", 4.5), fill(pair(oval(x, 0.5, w * 1.05, h * 1.5)), "ink")]
      : [fill(pair(ball), "eye"), fill(pair(oval(x, h * 0.15, w * 1.2, h * 1.3)), "ink")]),
    fill(lights, shine),
    ...(isCut ? [lid] : []),
    ...(kind === "sad" ? [brow] : []),
  ];
}

const LASHES = {
  up: (/** @type {number} */ x, /** @type {number} */ h) => curve([x - 1, -h * 0.55], [x + 6, -h * 0.95]),
  low: (/** @type {number} */ x, /** @type {number} */ h) => curve([x, -h * 0.1], [x + 8, -h * 0.3]),
};

/** @param {Anatomy} anatomy */
export function furry(anatomy) {
  const { palette, skull, eyes: eye, ears, chest, paws, size = 100, head = 100 } = anatomy;
  const start = (/** @type {number} */ seconds) => new Figure({ ...THING_COLOURS, ...palette }, seconds);
  const shade = (
    /** @type {Path} */ path,
    /** @type {number} */ from,
    /** @type {number} */ to,
    depth = 10,
  ) => fill(crescent(path, from, to, depth), "ink", 0.13);

  /**
   * @param {Figure} figure
   * @param {Piece & {
   *   eyes?: Eyes, mouth?: Mouth, lids?: ReturnType<typeof blink>, look?: { x?: number | Track, y?: number | Track },
   *   droop?: number, flick?: Track, isSeenFromBehind?: boolean, share?: number
   * }} piece `droop` turns the ears outwards, `flick` moves them, `share` makes the head smaller where it is further away
   */
  function addHead(
    figure,
    { eyes = "open", mouth = "smile", lids, look, droop = 0, flick, isSeenFromBehind, ...piece },
  ) {
    const neck = figure.add({ ...piece, size: (head * (piece.share ?? 100)) / 100 });
    const addEars = () => {
      for (const side of [1, -1]) {
        const pairOfEars = side < 0 && ears.second ? ears.second : ears;
        const marks = isSeenFromBehind ? pairOfEars.back : pairOfEars.front;
        const move = flick && late(flick, side < 0 ? 0.04 : 0);
        figure.add({
          on: neck,
          at: [ears.at[0] * side, ears.at[1]],
          turn: move ? shaped(move, (value) => (value + droop) * side) : droop * side,
          draw: side > 0 ? marks : mirrored(marks),
        });
      }
    };
    if (!ears.isOver) addEars();
    const marks = isSeenFromBehind ? anatomy.napeMarks : anatomy.headMarks;
    const last = skull.v.length;
    figure.add({
      on: neck,
      draw: [
        solid(skull, "fur", 5.5),
        ...(marks ?? []),
        shade(skull, Math.round(last * 0.25), Math.round(last * 0.75), 9),
      ],
    });
    if (ears.isOver) addEars();
    if (!isSeenFromBehind) {
      const face = figure.add({ on: neck, ...look, draw: anatomy.face(mouth) });
      const isOpen = lids && shaped(lids.shut, (value) => 100 - value);
      const open = figure.add({
        on: face,
        at: [0, eye.y],
        size: lids?.size,
        opacity: isOpen,
        draw: drawEyes(eye, eyes),
      });
      if (lids) figure.add({ on: face, at: [0, eye.y], opacity: lids.shut, draw: drawEyes(eye, "shut") });
      if (anatomy.lashes !== undefined && eyes !== "sore") {
        const x = eye.x + eye.width / 2;
        figure.add({
          on: open,
          ...(anatomy.lashes && { name: anatomy.lashes }),
          draw: [line(pair(LASHES.up(x, eye.height / 2), LASHES.low(x, eye.height / 2)), 3.5)],
        });
      }
    }
    for (const [id, where] of Object.entries(anatomy.hats)) {
      const draw = ACCESSORIES[/** @type {"crown"} */ (id)](
        0,
        .../** @type {[]} */ (anatomy.wearColours?.[id] ?? []),
      );
      figure.add({ on: neck, name: `acc:${id}`, ...where, draw });
    }
    return neck;
  }

  const addNeck = (
    /** @type {Figure} */ figure,
    /** @type {Piece} */ piece,
    width = 54,
    isSeenFromBehind = false,
  ) =>
    addNeckwear(figure, piece, { ids: anatomy.neck, width, isSeenFromBehind, colours: anatomy.wearColours });

  const torso = twin([0, -76], [20, -70], [32, -46], [37, -22], [30, -4], [0, 0]);
  const haunch = blob([24, -6], [24, -24], [36, -36], [48, -28], [52, -12], [46, -2], [32, 0]);
  const hindPaw = blob([24, -5], [30, -13], [44, -13], [53, -6], [50, 0], [28, 0]);
  const forelegs = [
    grown("fur", [4, -40], [4, -20], [1, -7], [6, 0], [19, 0], [24, -7], [20, -20], [19, -42]),
    fill(oval(12.5, -5, 17, 8), paws, 0.9),
    line([curve([9, -1], [9, -6]), curve([16, -1], [16, -6])], 3),
  ];

  /** A body that sits, seen from the front or from behind. @param {Figure} figure @param {{ breath?: any, tail?: TailPlace, isSeenFromBehind?: boolean }} how */
  function addSeat(figure, { breath, tail = "sit", isSeenFromBehind }) {
    const root = figure.add({ at: [100, FLOOR], size });
    if (!isSeenFromBehind) anatomy.addTail(figure, root, tail);
    const feet = anatomy.feet ?? [solid(pair(hindPaw), paws), line(pair(curve([38, -1], [38, -6])), 3)];
    if (!isSeenFromBehind) figure.add({ on: root, draw: [solid(pair(haunch), "fur"), ...feet] });
    const body = figure.add({
      on: root,
      size: breath,
      draw: isSeenFromBehind
        ? [solid(torso, "fur"), ...(anatomy.spine ?? []), shade(torso, 2, 8)]
        : [solid(torso, "fur"), fill(twin([0, -64], [20, -60], [22, -40], [0, -24]), chest)],
    });
    if (isSeenFromBehind) {
      figure.add({ on: root, draw: [solid(pair(haunch), "fur")] });
      anatomy.addTail(figure, root, "behind");
    }
    return { root, body };
  }

  /** @param {Figure} figure @param {Joint} on @param {Piece} [right] @param {Piece} [left] */
  function addForelegs(figure, on, right, left) {
    if (!right) return figure.add({ on, draw: [...forelegs, ...mirrored(forelegs)] });
    figure.add({ on, ...left, draw: mirrored(forelegs) });
    return figure.add({ on, ...right, draw: forelegs });
  }

  const HEAD = [0, -62];

  function sit() {
    const figure = start(2.8);
    const { root, body } = addSeat(figure, { breath: squash(sway(0.022, 1, 0.1)) });
    addForelegs(figure, root);
    addNeck(figure, { on: body, at: [0, -60] });
    addHead(figure, {
      on: body,
      at: HEAD,
      turn: beats([0, -2], [0.35, -2], [0.5, 4], [0.8, 4], [0.92, -2]),
      lids: blink(0.3, 0.82),
      look: { x: beats([0, 0], [0.36, 0], [0.46, 5], [0.78, 5], [0.9, 0]) },
      flick: beats([0, 0], [0.55, 0], [0.6, 12, "rise"], [0.66, -3], [0.7, 8], [0.76, 0]),
    });
    return figure;
  }

  /** Treads with its paws for joy. */
  function purr() {
    const figure = start(1.6);
    const { root, body } = addSeat(figure, { breath: squash(sway(0.03, 2)) });
    const tread = beats([0, 0], [0.25, -9], [0.5, 0], [0.75, 1]);
    addForelegs(figure, root, { y: tread }, { y: late(tread, 0.5) });
    addNeck(figure, { on: body, at: [0, -60] });
    addHead(figure, {
      on: body,
      at: HEAD,
      eyes: "happy",
      turn: sway(6, 1, 0.05),
      look: { x: sway(3, 1, 0) },
      y: sway(1.5, 2),
      droop: ears.happy,
      flick: late(sway(4, 1), 0.1),
    });
    addHearts(figure, [178, 64], [22, 78]);
    return figure;
  }

  const barrel = blob(
    [-54, -36],
    [-48, -58],
    [-20, -66],
    [14, -65],
    [38, -56],
    [44, -36],
    [30, -20],
    [-10, -18],
    [-44, -20],
  );
  const leg = [
    solid(blob([-9, -10], [9, -10], [8, 12], [14, 23], [10, 30], [-7, 30], [-10, 20]), "fur"),
    fill(blob([-7, 21], [8, 19], [12, 25], [9, 28], [-6, 28]), paws),
  ];

  const thigh = [
    solid(blob([-20, 18], [-16, 11], [8, 12], [26, 18], [28, 25], [22, 29], [-14, 29]), paws),
    solid(blob([-24, 4], [-18, -16], [2, -22], [18, -8], [16, 12], [-4, 20]), "fur"),
  ];

  /**
   * A body on four legs, looking right.
   * @param {Figure} figure
   * @param {{ body?: Piece, legs?: Piece[], tail?: TailPlace, head?: any }} moves legs: near hind, near fore, far hind, far fore
   */
  function addProfile(figure, moves) {
    const root = figure.add({ at: [anatomy.hops ? 82 : 89, FLOOR], size });
    const body = figure.add({ on: root, ...moves.body });
    anatomy.addTail(figure, body, moves.tail ?? "walk");
    const hips = [
      [-37, -32],
      [16, -32],
      [-21, -33],
      [29, -33],
    ];
    for (const at of anatomy.hops ? [3, 1] : [2, 3, 0, 1]) {
      const isFar = at > 1;
      const dim = fill(
        blob([-8, -10], [8, -10], [8, 12], [12, 23], [9, 29], [-6, 29], [-9, 20]),
        "ink",
        0.16,
      );
      figure.add({ on: body, at: hips[at], ...moves.legs?.[at], draw: isFar ? [...leg, dim] : leg });
    }
    figure.add({
      on: body,
      draw: [
        solid(barrel, "fur"),
        ...(anatomy.flank ?? []),
        shade(barrel, 6, 9, 9),
        fill(blob([28, -58], [39, -48], [40, -34], [30, -25], [22, -40]), chest),
      ],
    });
    if (anatomy.hops) figure.add({ on: body, at: [-30, -31], ...moves.legs?.[0], draw: thigh });
    addNeck(figure, { on: body, at: [37, -52], turn: -8 }, 50);
    const head = addHead(figure, { on: body, at: [38, -52], share: 92, look: { x: 6 }, ...moves.head });
    return { root, body, head };
  }

  /** Goes in leaps, the ears flying after. */
  function hop() {
    const figure = start(anatomy.pace);
    const reach = beats([0, 0], [0.2, 12], [0.42, -42], [0.66, 22], [0.8, 0]);
    addProfile(figure, {
      body: {
        y: beats([0, 0], [0.2, 0, "rise"], [0.46, -20, "fall"], [0.74, 0]),
        turn: beats([0, 0], [0.2, 4], [0.36, -9], [0.66, 7], [0.84, 0]),
        size: squash(beats([0, 0], [0.2, -0.06], [0.36, 0.05], [0.7, 0], [0.84, -0.07])),
      },
      legs: [
        { turn: beats([0, 0], [0.2, -4], [0.4, 48], [0.7, -14], [0.84, 0]) },
        { turn: reach },
        {},
        { turn: late(reach, 0.04) },
      ],
      head: {
        turn: beats([0, 0], [0.24, 4], [0.42, 6], [0.7, -6]),
        flick: beats(
          [0, 0],
          [0.25, 4],
          [0.4, ears.isOver ? 8 : -10],
          [0.62, ears.isOver ? -13 : 14],
          [0.86, 6],
        ),
      },
    });
    return figure;
  }

  function walk() {
    if (anatomy.hops) return hop();
    const figure = start(anatomy.pace);
    const stride = beats([0, -24, "even"], [0.5, 24], [0.76, 4], [1, -24]);
    const lift = beats([0, 0], [0.5, 0], [0.74, -9]);
    const step = (/** @type {number} */ delay) => ({ turn: late(stride, delay), y: late(lift, delay) });
    addProfile(figure, {
      body: { y: sway(2, 2, 0.1), turn: sway(1.2, 2, 0.2) },
      legs: [step(0.1), step(0.6), step(0.6), step(0.1)],
      head: { turn: sway(2.5, 2, 0.25), y: sway(1.2, 2, 0.2), flick: sway(5, 2, 0.35) },
    });
    return figure;
  }

  /** @param {Figure} figure @param {any} breath */
  function addLoaf(figure, breath) {
    const root = figure.add({ at: [89, FLOOR], size });
    anatomy.addTail(figure, root, "lie");
    const back = blob(
      [-58, 0, 0.5],
      [-64, -22],
      [-50, -44],
      [-14, -52],
      [24, -50],
      [46, -30],
      [44, 0, 0.5],
      [0, 1],
    );
    const paw = (/** @type {number} */ x, /** @type {number} */ y) =>
      blob([x - 26, y - 13], [x, y - 14], [x + 10, y - 6], [x + 4, y], [x - 26, y]);
    figure.add({ on: root, draw: [solid(paw(68, -2), paws)] });
    const body = figure.add({
      on: root,
      size: breath,
      draw: [
        solid(back, "fur"),
        ...(anatomy.flank ?? []),
        fill(blob([28, -42], [40, -30], [40, -6], [26, -6], [22, -28]), chest),
        line(curve([-12, -4], [-14, -26], [-32, -34], [-48, -24]), 4),
      ],
    });
    figure.add({
      on: root,
      draw: [
        solid(paw(56, 0), paws),
        solid(blob([-34, -3], [-28, -12], [-10, -12], [-3, -5], [-8, 0], [-28, 0]), paws),
      ],
    });
    return { root, body };
  }

  function lie() {
    const figure = start(3);
    const { root, body } = addLoaf(figure, squash(sway(0.03)));
    addNeck(figure, { on: body, at: [32, -36], turn: -6 }, 50);
    addHead(figure, {
      on: root,
      at: [32, -36],
      turn: beats([0, 0], [0.4, 3], [0.7, -2]),
      y: late(sway(1.2), 0.05),
      look: { x: beats([0, 5], [0.4, 5], [0.5, -4], [0.8, -4], [0.9, 5]) },
      lids: blink(0.62),
      flick: beats([0, 0], [0.2, 0], [0.24, 12, "rise"], [0.3, 0]),
    });
    return figure;
  }

  /** Rolled up, the tail around it. */
  function sleep() {
    const figure = start(3);
    const root = figure.add({ at: [96, FLOOR], size });
    const breath = sway(0.05);
    const ball = blob(
      [-58, 0, 0.6],
      [-66, -28],
      [-46, -56],
      [-6, -64],
      [36, -54],
      [62, -26],
      [58, 0, 0.6],
      [0, 1],
    );
    const body = figure.add({
      on: root,
      size: squash(breath),
      draw: [
        solid(ball, "fur"),
        ...(anatomy.flank ?? []),
        line(curve([-8, -4], [-14, -30], [-34, -36], [-52, -22]), 4),
      ],
    });
    addHead(figure, {
      on: root,
      at: [18, -5],
      share: 88,
      eyes: "shut",
      turn: 9,
      y: late(sway(1.3), 0.05),
      droop: ears.sad / 3,
    });
    addNeck(figure, { on: root, at: [52, -21], turn: -35, size: 75 }, 40);
    figure.add({
      on: root,
      draw: [solid(blob([20, -3], [26, -11], [44, -11], [52, -4], [48, 0], [24, 0]), paws)],
    });
    anatomy.addTail(figure, body, "sleep");
    addDreams(figure, 158, 78);
    return figure;
  }

  /** On its back with all paws up. @param {Eyes} eyes */
  function onBack(eyes, seconds = 2.4) {
    const figure = start(seconds);
    const root = figure.add({ at: [anatomy.hops ? 107 : 100, FLOOR], size });
    const isAwake = eyes !== "shut";
    const roll = sway(isAwake ? 3 : 0.8, 1);
    const body = figure.add({ on: root, at: [24, 0], size: 94, turn: roll });
    anatomy.addTail(figure, body, "back");
    const hind = [
      band(curve([0, 4], [14, -14], [10, -30]), "fur", 17),
      solid(blob([0, -28], [-1, -42], [9, -48], [20, -43], [20, -28], [10, -23]), paws),
    ];
    const fore = [
      band(curve([0, 4], [-2, -12], [8, -22]), "fur", 14),
      solid(blob([2, -18], [4, -30], [14, -32], [21, -24], [16, -14], [8, -13]), paws),
    ];
    const [kick, paddle] = isAwake ? [sway(10, 2), sway(12, 2, 0.2)] : [sway(2, 1), sway(3, 1, 0.2)];
    figure.add({ on: body, at: [44, -30], turn: late(kick, 0.25), draw: hind });
    figure.add({ on: body, at: [2, -52], turn: late(paddle, 0.2), draw: fore });
    const trunk = blob([-48, -14], [-42, -44], [-6, -62], [34, -56], [62, -32], [56, -4], [20, 0], [-34, 0]);
    figure.add({
      on: body,
      size: squash(sway(isAwake ? 0.02 : 0.05, 1)),
      draw: [
        solid(trunk, "fur"),
        fill(blob([-34, -36], [-4, -54], [30, -48], [46, -32], [16, -22], [-20, -22]), chest),
        shade(trunk, 5, 8, 8),
      ],
    });
    figure.add({ on: body, at: [26, -20], turn: kick, draw: hind });
    addNeck(figure, { on: body, at: [-24, -34], turn: -50 }, 50);
    addHead(figure, {
      on: root,
      at: [-6, -27],
      share: 80,
      turn: shaped(roll, (value) => -44 - value * 1.5),
      eyes,
      mouth: isAwake ? "laugh" : "smile",
      droop: ears.sad / 2,
      flick: late(sway(isAwake ? 6 : 1), 0.1),
    });
    figure.add({ on: body, at: [-4, -42], turn: paddle, draw: fore });
    if (!isAwake) addDreams(figure, 44, 62);
    return figure;
  }

  /** Its rump in the air, it rakes the ground with both forepaws. */
  function scratch() {
    const figure = start(0.9);
    const root = figure.add({ at: [89, FLOOR], size });
    const effort = sway(2, 2);
    const body = figure.add({ on: root, at: [-40, -30], turn: shaped(effort, (value) => 15 + value) });
    const hips = figure.add({ on: body, at: [40, 30] });
    anatomy.addTail(figure, hips, "up");
    figure.add({ on: root, at: [-28, -33], draw: leg });
    const rake = {
      turn: beats([0, -38], [0.3, -62, "fall"], [0.5, -30, "even"], [0.85, 0]),
      x: beats([0, 4], [0.3, 0], [0.5, 8], [0.85, -6]),
    };
    const reach = [
      solid(blob([-9, -6], [8, -8], [9, 12], [14, 23], [9, 31], [-7, 30], [-10, 18]), "fur"),
      fill(blob([-7, 21], [8, 19], [12, 25], [8, 29], [-6, 28]), paws),
    ];
    figure.add({ on: root, at: [34, -31], turn: late(rake.turn, 0.5), x: late(rake.x, 0.5), draw: reach });
    figure.add({ on: hips, draw: [solid(barrel, "fur"), ...(anatomy.flank ?? []), shade(barrel, 6, 9, 9)] });
    figure.add({ on: root, at: [-40, -32], draw: leg });
    figure.add({ on: root, at: [22, -31], ...rake, draw: reach });
    addNeck(figure, { on: root, at: [40, -34], turn: -4 }, 50);
    addHead(figure, {
      on: root,
      at: [38, -34],
      share: 90,
      eyes: "sore",
      mouth: "flat",
      turn: shaped(effort, (value) => 4 + value * 1.5),
      look: { x: 5, y: 3 },
      droop: ears.sad / 3,
    });
    addClawMarks(figure, [150, 0], [134, 0.5]);
    return figure;
  }

  /** Throws soil behind itself. */
  function bury() {
    const figure = start(0.9);
    const kick = beats([0, 8], [0.25, -30, "fall"], [0.45, 40], [0.6, 34], [0.9, 8]);
    const { root } = addProfile(figure, {
      body: { at: [10, 0], size: 94, turn: beats([0, 0], [0.25, 2], [0.45, -3], [0.8, 0]) },
      legs: [{ turn: kick }, {}, {}, {}],
      tail: "up",
      head: {
        eyes: "cross",
        mouth: "flat",
        turn: sway(3, 1, 0.1),
        look: { x: -4, y: 2 },
        droop: ears.sad / 3,
      },
    });
    figure.add({
      on: root,
      at: [anatomy.hops ? 8 : 3, 0],
      draw: [
        solid(blob([-88, 0, 0.4], [-80, -14], [-66, -24], [-52, -16], [-44, 0, 0.4], [-66, 1]), "soil"),
        fill([oval(-70, -11, 10, 6), oval(-58, -7, 8, 5)], "deepsoil", 0.7),
      ],
    });
    addCrumbs(
      figure,
      "soil",
      [56, 188, -34, 44, 0.42, 11],
      [52, 190, -22, 62, 0.48, 8],
      [60, 188, -42, 30, 0.5, 7],
    );
    return figure;
  }

  function eat() {
    const figure = start(1.6);
    const { root, body } = addSeat(figure, { breath: squash(sway(0.015, 2)) });
    addForelegs(figure, root);
    addNeck(figure, { on: body, at: [0, -58] });
    const dip = beats([0, 12], [0.14, 19], [0.26, 12], [0.4, 19], [0.55, 4], [0.65, 7], [0.75, 4], [0.85, 7]);
    addHead(figure, {
      on: body,
      at: HEAD,
      y: dip,
      eyes: "happy",
      mouth: "chew",
      turn: beats([0, -2], [0.3, 2], [0.6, 3], [0.85, -3]),
      flick: late(
        shaped(dip, (value) => value * 0.8 - 6),
        0.06,
      ),
      droop: ears.happy,
    });
    figure.add({ on: root, at: [0, 0], draw: bowl(anatomy.food) });
    addCrumbs(figure, anatomy.food, [76, 168, -22, 16, 0.16, 8], [126, 168, 20, 20, 0.42, 7]);
    return figure;
  }

  function sad() {
    const figure = start(3);
    const { root, body } = addSeat(figure, { breath: squash(sway(0.015, 1, 0, -0.04)), tail: "sad" });
    addForelegs(figure, root);
    addNeck(figure, { on: body, at: [0, -58] });
    const head = addHead(figure, {
      on: body,
      at: [0, -55],
      eyes: "sad",
      mouth: "sad",
      turn: sway(2, 1, 0.1, -4),
      look: { y: 3 },
      droop: ears.sad,
      flick: sway(2, 1, 0.2),
    });
    addTear(figure, head, [eye.x + 7, eye.y + 12], 30);
    addTear(figure, head, [-eye.x - 7, eye.y + 12], 30, 0.5);
    return figure;
  }

  /** In bed with a fever. */
  function sick() {
    const figure = start(2.4);
    const root = figure.add({ at: [100, FLOOR], size: 95 });
    figure.add({
      on: root,
      at: [84, -2],
      turn: sway(4, 1, 0.3),
      draw: [solid(blob([-8, 0], [-8, -20], [2, -27], [12, -20], [12, 0]), paws)],
    });
    addBed(figure, root, squash(sway(0.03)));
    const head = addHead(figure, {
      on: root,
      at: [-28, -20],
      share: 86 * (size / 100),
      eyes: "dreamy",
      mouth: "flat",
      turn: sway(1.5, 1, 0.1, -5),
      lids: blink(0.55),
      droop: ears.sad * 0.8,
    });
    addNeck(figure, { on: root, at: [-28, -20], size: 85 }, 52);
    figure.add({ on: head, draw: [fill(pair(oval(eye.x + 12, eye.y + 17, 20, 12)), "red", 0.4)] });
    figure.add({ on: head, at: [8, -13], turn: sway(4, 2), draw: thermometer() });
    return figure;
  }

  /** Shows its back. */
  function sulk() {
    const figure = start(2.8);
    const huff = beats([0, 0], [0.3, 0], [0.42, 0.05], [0.55, -0.04], [0.7, 0]);
    const { body } = addSeat(figure, { breath: squash(huff), isSeenFromBehind: true });
    addNeck(figure, { on: body, at: [0, -60] }, 56, true);
    addHead(figure, {
      on: body,
      at: [0, -60],
      isSeenFromBehind: true,
      turn: beats([0, 5], [0.3, 5], [0.42, 9], [0.6, 3]),
      droop: ears.sad * 0.6,
      flick: beats([0, 0], [0.5, 0], [0.55, 10], [0.62, 0]),
    });
    addGrumble(figure, 178, 34);
    return figure;
  }

  return {
    poses: { sit, purr, walk, lie, sleep, belly: () => onBack("happy"), scratch, bury, eat, sad, sick, sulk },
    start,
    addHead,
    addNeck,
    addSeat,
    addForelegs,
    addProfile,
    onBack,
  };
}

/** Poses of young ones that have a body of their own for each sex; they sleep on their backs. @param {ReturnType<typeof furry>} boy @param {ReturnType<typeof furry>} girl */
export function posesOfTwo(boy, girl) {
  const { belly: _, ...poses } = boy.poses;
  return Object.fromEntries(
    Object.keys(poses).map((pose) => [
      pose,
      (/** @type {"m" | "f"} */ sex) => {
        const pet = sex === "f" ? girl : boy;
        return pose === "sleep" ? pet.onBack("shut", 3) : pet.poses[/** @type {"sit"} */ (pose)]();
      },
    ]),
  );
}
