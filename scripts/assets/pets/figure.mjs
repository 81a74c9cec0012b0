/** Builds jointed figures and writes them as vector animations. */
import { EASINGS } from "./motion.mjs";
import { curve, flip } from "./paths.mjs";

export const CANVAS = [200, 240];
export const GROUND = 200;
/** Where feet end, so that their outline stands on the ground. */
export const FLOOR = GROUND - 2;
const FRAMES_PER_SECOND = 30;

/**
 * @typedef {import("./paths.mjs").Path} Path
 * @typedef {import("./paths.mjs").Oval} Oval
 * @typedef {import("./motion.mjs").Track} Track
 * @typedef {Path | Oval | { bends: Track }} Shape
 * @typedef {{ fill?: string, line?: string, width?: number, opacity?: number, dashes?: number[] }} Paint
 * @typedef {{ shapes: Shape | Shape[], paints: Paint[] }} Mark its paints lie one above the other, the first one lowest
 * @typedef {{
 *   on?: Joint, at?: number[], name?: string, draw?: Mark[],
 *   x?: number | Track, y?: number | Track, turn?: number | Track, size?: number | number[] | Track, opacity?: number | Track
 * }} Piece
 * @typedef {{ id: number } & Piece} Joint
 */

const round = (/** @type {number} */ value, digits = 1) => Number(value.toFixed(digits)) + 0;
const rounded = (/** @type {any} */ value) =>
  Array.isArray(value) ? value.map((part) => round(part)) : round(value);
/** Handles need no fractions unless they are very short: that saves a quarter of a file. */
const handles = (/** @type {number[][]} */ points) =>
  points.map((point) => point.map((part) => round(part, Math.abs(part) < 1.5 ? 1 : 0)));

/** @typedef {Shape | Shape[]} Shapes */
/** @returns {Mark} */
export const fill = (/** @type {Shapes} */ shapes, /** @type {string} */ colour, opacity = 1) => ({
  shapes,
  paints: [{ fill: colour, opacity }],
});
/** @returns {Mark} */
export const line = (/** @type {Shapes} */ shapes, width = 5, colour = "ink", opacity = 1) => ({
  shapes,
  paints: [{ line: colour, width, opacity }],
});
/** A filled shape with an outline. @returns {Mark} */
export const solid = (
  /** @type {Shapes} */ shapes,
  /** @type {string} */ colour,
  width = 5,
  outline = "ink",
) => ({
  shapes,
  paints: [{ fill: colour }, { line: outline, width }],
});
/** Shapes grown together: one fill over the outlines of all of them. @returns {Mark} */
export const merged = (
  /** @type {Shape[]} */ shapes,
  /** @type {string} */ colour,
  width = 5,
  outline = "ink",
) => ({
  shapes,
  paints: [{ line: outline, width: width * 2 }, { fill: colour }],
});
/** A limb or a tail: a round band with an outline, which bends with its curve. @returns {Mark} */
export const band = (
  /** @type {Shapes} */ shapes,
  /** @type {string} */ colour,
  /** @type {number} */ width,
  outline = 5,
  /** @type {Paint[]} */ ...markings
) => ({
  shapes,
  paints: [{ line: "ink", width: width + outline * 2 }, { line: colour, width }, ...markings],
});
/** Round dots along a curve. @returns {Mark} */
export const dotted = (
  /** @type {Shapes} */ shapes,
  /** @type {string} */ colour,
  /** @type {number} */ size,
  /** @type {number} */ step,
  outline = 4,
) => {
  const dashes = [0.01, step]; // a dash of nearly no length, with its round ends, is a dot
  return {
    shapes,
    paints: [
      { line: "ink", width: size + outline * 2, dashes },
      { line: colour, width: size, dashes },
    ],
  };
};

/** A limb that grows out of what lies behind it: the outline stays open between its last and its first point. @returns {Mark} */
export const grown = (/** @type {string} */ colour, /** @type {number[][]} */ ...points) =>
  solid(curve(...points), colour);

/** The other one of two arms, ears or feet. */
export const mirrored = (/** @type {Mark[]} */ marks) =>
  marks.map((mark) => ({
    ...mark,
    shapes: [mark.shapes].flat().map((shape) => flip(/** @type {any} */ (shape))),
  }));

/** Draws a path that changes with a movement. @param {Track} track @param {(value: any) => Path} draw @returns {Shape} */
export const bending = ({ keys }, draw) => ({
  bends: { keys: keys.map(([when, value, easing]) => [when, draw(value), easing]) },
});

const isTrack = (/** @type {any} */ value) => Array.isArray(value?.keys);

export class Figure {
  /** @param {Record<string, string>} colours every name a mark may use @param {number} seconds */
  constructor(colours, seconds) {
    this.colours = colours;
    this.frames = Math.round(seconds * FRAMES_PER_SECOND);
    /** @type {Joint[]} */
    this.pieces = [];
  }

  /** A joint with what is drawn on it; later ones lie above earlier ones. @param {Piece} piece @returns {Joint} */
  add(piece) {
    const joint = { ...piece, id: this.pieces.length + 1 };
    this.pieces.push(joint);
    return joint;
  }

  toAnimation() {
    const layers = this.pieces.map((piece) => this.layer(piece)).reverse();
    return { v: "5.7.0", fr: FRAMES_PER_SECOND, ip: 0, op: this.frames, w: CANVAS[0], h: CANVAS[1], layers };
  }

  /** @param {Joint} piece */
  layer({ id, on, at = [0, 0], name, draw, x, y, turn, size, opacity }) {
    /** @type {Record<string, any>} */
    const place = {};
    if (isTrack(x) || isTrack(y)) {
      const along = (/** @type {any} */ move, /** @type {number} */ from) =>
        this.value(
          isTrack(move)
            ? { keys: move.keys.map((/** @type {any} */ [t, v, e]) => [t, v + from, e]) }
            : from + (move ?? 0),
        );
      place.p = { s: true, x: along(x, at[0]), y: along(y, at[1]) };
    } else {
      place.p = this.value([at[0] + Number(x ?? 0), at[1] + Number(y ?? 0)]);
    }
    if (turn) place.r = this.value(turn);
    if (size) place.s = this.value(typeof size === "number" ? [size, size] : size);
    if (opacity !== undefined) place.o = this.value(opacity);
    return {
      ty: draw ? 4 : 3,
      ind: id,
      ...(on && { parent: on.id }),
      ...(name && { nm: name }),
      ip: 0,
      op: this.frames,
      st: 0,
      ks: place,
      ...(draw && { shapes: draw.map((mark) => this.mark(mark)).reverse() }),
    };
  }

  /** @param {Mark} mark */
  mark({ shapes, paints }) {
    const it = [shapes].flat().map((shape) => this.shape(shape));
    return { ty: "gr", it: [...it, ...paints.map((paint) => this.paint(paint)).reverse()] };
  }

  /** @param {Paint} paint */
  paint({ fill: inside, line: outline, width = 5, opacity = 1, dashes }) {
    const share = { k: round(opacity * 100) };
    if (inside) return { ty: "fl", c: this.colour(inside), o: share };
    // the player takes the last entry for the offset
    const dash = dashes && {
      d: [...dashes, 0].map((length, at, all) => ({ n: at < all.length - 1 ? "d" : "o", v: { k: length } })),
    };
    return { ty: "st", c: this.colour(outline ?? "ink"), o: share, w: { k: width }, ...dash };
  }

  /** @param {Shape} shape @returns {any} */
  shape(shape) {
    if ("oval" in shape) {
      const [x, y, width, height] = shape.oval;
      return { ty: "el", p: { k: rounded([x, y]) }, s: { k: rounded([width, height]) } };
    }
    if ("bends" in shape) return { ty: "sh", ks: this.value(shape.bends) };
    return { ty: "sh", ks: this.value(shape) };
  }

  colour(/** @type {string} */ name) {
    const colour = this.colours[name];
    if (!colour) throw new Error(`No colour is called "${name}"`);
    return { k: [1, 3, 5].map((at) => round(Number.parseInt(colour.slice(at, at + 2), 16) / 255, 3)) };
  }

  /** A number, a list, a path, or a movement of them. @param {any} value */
  value(value) {
    const point = isTrack(value) ? (/** @type {number[]} */ at) => at.map(Math.round) : rounded;
    const plain = (/** @type {any} */ one) =>
      one?.v
        ? { ...(one.c && { c: true }), v: one.v.map(point), i: handles(one.i), o: handles(one.o) }
        : rounded(one);
    if (!isTrack(value)) return { k: plain(value) };
    const { keys } = value;
    // one round more on either side, then only what the loop needs
    const around = [-1, 0, 1, 2].flatMap((lap) =>
      keys.map((/** @type {any} */ [when, ...rest]) => [
        round(round(when * this.frames) + lap * this.frames),
        ...rest,
      ]),
    );
    const first = around.findLastIndex(([time]) => time <= 0);
    const last = around.findIndex(([time]) => time >= this.frames);
    return {
      a: 1,
      k: around.slice(first, last + 1).map(([time, one, easing = "soft"], index, all) => {
        const key = { t: time, s: [plain(one)].flat() };
        if (index === all.length - 1) return key;
        const [ox, oy, ix, iy] = EASINGS[/** @type {keyof typeof EASINGS} */ (easing)];
        return ox === undefined ? { ...key, h: 1 } : { ...key, o: { x: ox, y: oy }, i: { x: ix, y: iy } };
      }),
    };
  }
}
