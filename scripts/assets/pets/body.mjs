/** The body of a pet with fur, seen from several sides, drawn from what its species says of it. */
import { drawEyes, drawLashes } from "./eyes.mjs";
import { Figure, FLOOR, fill, grown, line, mirrored, solid } from "./figure.mjs";
import { late, shaped } from "./motion.mjs";
import { blob, crescent, curve, oval, pair, twin } from "./paths.mjs";
import { ACCESSORIES, addNeckwear, THING_COLOURS } from "./things.mjs";

/**
 * @typedef {import("./figure.mjs").Piece} Piece
 * @typedef {import("./figure.mjs").Joint} Joint
 * @typedef {import("./figure.mjs").Mark} Mark
 * @typedef {import("./figure.mjs").Shape} Shape
 * @typedef {import("./motion.mjs").Track} Track
 * @typedef {import("./paths.mjs").Path} Path
 * @typedef {import("./eyes.mjs").Look} Look
 * @typedef {"smile" | "laugh" | "sad" | "flat" | "chew"} Mouth
 * @typedef {"sit" | "walk" | "lie" | "sleep" | "sad" | "behind" | "up" | "back"} TailPlace
 *
 * @typedef {{
 *   palette: Record<string, string>,
 *   skull: Path, headMarks?: Mark[], napeMarks?: Mark[],
 *   eyes: import("./eyes.mjs").Eyes,
 *   lashes?: "sex:f" | "",
 *   face: (mouth: Mouth) => Mark[],
 *   ears: { at: number[], front: Mark[], back: Mark[], isOver?: boolean, sad: number, happy: number, second?: { front: Mark[], back: Mark[] } },
 *   addTail: (figure: Figure, on: Joint, place: TailPlace) => void,
 *   chest: string, paws: string,
 *   flank?: Mark[], spine?: Mark[],
 *   neck: string[], hats: Record<string, Piece>, wearColours?: Record<string, string[]>,
 *   food: string, pace: number, tilt?: number, hops?: boolean, size?: number, head?: number, feet?: Mark[]
 * }} Anatomy `feet` hides the thighs of who sits; `size` and `head` are shares of 100: small ones have large heads on small bodies; `tilt` is how curiously the head leans
 */

/** @param {Anatomy} anatomy */
export function bodyFrom(anatomy) {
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
   *   eyes?: Look, mouth?: Mouth, lids?: ReturnType<typeof blink>, look?: { x?: number | Track, y?: number | Track },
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
        const name = anatomy.lashes || undefined;
        figure.add({ on: open, name, opacity: isOpen, draw: drawLashes(eye) });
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
    grown("fur", [0, -23], [0.5, -15], [0, -7], [4, 0], [19, 0], [24.5, -7], [20, -17], [20.5, -34]),
    fill(oval(12.5, -5, 17, 8), paws, 0.9),
    line([curve([9, -1], [9, -6]), curve([16, -1], [16, -6])], 3),
  ];

  /** A body that sits, seen from the front or from behind. @param {Figure} figure @param {{ breath?: any, tail?: TailPlace, isSeenFromBehind?: boolean }} how */
  function addSeat(figure, { breath, tail = "sit", isSeenFromBehind }) {
    const root = figure.add({ at: [100, FLOOR], size });
    if (!isSeenFromBehind) anatomy.addTail(figure, root, tail);
    const feet = anatomy.feet ?? [
      solid(pair(haunch), "fur"),
      solid(pair(hindPaw), paws),
      line(pair(curve([38, -1], [38, -6])), 3),
    ];
    if (!isSeenFromBehind) figure.add({ on: root, draw: feet });
    const body = figure.add({
      on: root,
      size: breath,
      draw: isSeenFromBehind
        ? [solid(torso, "fur"), ...(anatomy.spine ?? []), shade(torso, 2, 8)]
        : [
            solid(torso, "fur"),
            fill(twin([0, -64], [20, -60], [22, -40], [0, -24]), chest),
            fill(twin([0, -66], [20, -66], [27, -54], [0, -49]), "ink", 0.13), // the head's shadow
          ],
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

  const barrel = blob(
    [-54, -40],
    [-48, -62],
    [-20, -69],
    [14, -68],
    [38, -59],
    [44, -39],
    [30, -24],
    [-10, -22],
    [-44, -24],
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
    const root = figure.add({ at: [anatomy.hops ? 77 : 89, FLOOR], size });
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
        fill(blob([28, -61], [39, -51], [40, -37], [30, -28], [22, -43]), chest),
      ],
    });
    if (anatomy.hops) figure.add({ on: body, at: [-30, -31], ...moves.legs?.[0], draw: thigh });
    addNeck(figure, { on: body, at: [37, -55], turn: -8 }, 50);
    const head = addHead(figure, { on: body, at: [38, -55], share: 92, look: { x: 6 }, ...moves.head });
    return { root, body, head };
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

  return { start, shade, addHead, addNeck, addSeat, addForelegs, addProfile, addLoaf, barrel, leg };
}
