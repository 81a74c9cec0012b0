/*
 * Holds a small language for animated drawings and the two ways out of it. Helpers such as group,
 * keys, swing and oval build a plain tree of parts, which is only read afterwards. For an
 * animation, lottieOf turns seconds into frames and compile walks the tree, writing each value
 * through property; tgsOf then zips the JSON. For a still picture, svgOf walks the same tree and
 * picks one value from each motion. Both walks must agree on defaults, pivots and paint order, so
 * a change to one usually needs its twin in the other.
 */
import { gzipSync } from "node:zlib";

/**
 * Vector animations written as code: parts in groups, painted from the back to the front. Times run from 0 to 1 over
 * the loop, so that a drawing doesn't know how long it lasts.
 */
export type Point = readonly [x: number, y: number];
/** A value that stays, or moves through these with soft starts and ends. */
export type Moving<T> = T | Keys<T>;
/**
 * Needs at least one key, with times that rise from 0 to 1: they are written out as listed,
 * without sorting. A loop joins smoothly if the last value equals the first.
 */
export type Keys<T> = { keys: ReadonlyArray<readonly [at: number, value: T]>; even?: boolean };

/**
 * A plain colour is "#rrggbb" or "#rrggbbaa"; gradient colours are "#rrggbb", as the animation
 * writes gradients fully opaque. With isRound, start is the centre and end a point on the rim.
 */
export type Paint = string | { from: string; to: string; start: Point; end: Point; isRound?: boolean };

interface Pose {
  /** Where its own zero (or `pivot`) stands in the group around it. */
  at?: Moving<Point>;
  /** The point of it that stays put while it turns and grows. */
  pivot?: Point;
  /** Degrees, clockwise. */
  turn?: Moving<number>;
  /** 1 is its drawn size. */
  size?: Moving<Point>;
  /** 0 to 1. */
  shown?: Moving<number>;
}
export interface Group extends Pose {
  parts: readonly Part[];
}
export interface Shape {
  /** If the path changes, all its forms need equally many points. */
  path: Moving<string>;
  fill?: Paint;
  line?: string;
  /**
   * 8 if absent, in both outputs; without a line it has no effect.
   */
  width?: number;
}
/**
 * The empty values let a caller write an optional part in place; solid() drops them before
 * anything is drawn.
 */
export type Part = Group | Shape | false | null | undefined;

export const group = (pose: Pose, ...parts: Part[]): Group => ({ ...pose, parts });
export const keys = <T>(...list: ReadonlyArray<readonly [at: number, value: T]>): Keys<T> => ({ keys: list });
/** At one speed: for what falls, spins or rises on and on. */
export const evenly = <T>(...list: ReadonlyArray<readonly [at: number, value: T]>): Keys<T> => ({
  keys: list,
  even: true,
});

/** From the one to the other and back, so many times. */
export function swing<T>(from: T, to: T, times = 1): Keys<T> {
  // Twice gives five keys: from at 0, 0.5 and 1, to at 0.25 and 0.75. The count must be whole and
  // at least 1: with 1.5 the list would end on the far value and the loop would jump.
  const steps = Array.from(
    { length: times * 2 + 1 },
    (_, i) => [i / (times * 2), i % 2 === 0 ? from : to] as const,
  );
  return { keys: steps };
}

export function oval(x: number, y: number, rx: number, ry = rx): string {
  // Handles of this share of the radius bend four curves into a close match of an ellipse. The
  // path runs clockwise from the top and ends exactly on its first point, which lets curvesOf fold
  // the two into one vertex.
  const [kx, ky] = [rx * 0.5523, ry * 0.5523];
  return [
    `M${x} ${y - ry}`,
    `C${x + kx} ${y - ry} ${x + rx} ${y - ky} ${x + rx} ${y}`,
    `C${x + rx} ${y + ky} ${x + kx} ${y + ry} ${x} ${y + ry}`,
    `C${x - kx} ${y + ry} ${x - rx} ${y + ky} ${x - rx} ${y}`,
    `C${x - rx} ${y - ky} ${x - kx} ${y - ry} ${x} ${y - ry}Z`,
  ].join("");
}

/**
 * The three lists run in step, one entry for each vertex. Vertices are absolute, while the
 * incoming and outgoing handles are offsets from their vertex; [0, 0] means no bend.
 */
interface Curve {
  c: boolean;
  v: Point[];
  i: Point[];
  o: Point[];
}

/** Reads "M", "L", "C" and "Z" with absolute numbers. */
function curvesOf(path: string): Curve[] {
  const curves: Curve[] = [];
  for (const [, command = "", rest = ""] of path.matchAll(/([MLCZ])([^MLCZ]*)/g)) {
    // Finds plain decimals only: an exponent would split, "1e-7" being read as 1 and -7.
    const numbers = (rest.match(/-?[\d.]+/g) ?? []).map(Number);
    const point = (n: number): Point => [numbers[n * 2] ?? 0, numbers[n * 2 + 1] ?? 0];
    if (command === "M") curves.push({ c: false, v: [], i: [], o: [] });
    // Every command but "M" adds to the latest curve, so a path has to begin with "M".
    const curve = curves.at(-1)!;
    const add = (vertex: Point, incoming: Point = vertex) => {
      curve.v.push(vertex);
      curve.i.push([incoming[0] - vertex[0], incoming[1] - vertex[1]]);
      curve.o.push([0, 0]);
    };
    if (command === "M" || command === "L") for (let n = 0; n < numbers.length / 2; n++) add(point(n));
    if (command === "C") {
      for (let n = 0; n < numbers.length / 2; n += 3) {
        const from = curve.v.at(-1)!;
        const out = point(n);
        // A "C" holds two handles and an end point. The first handle belongs to the vertex before
        // it, the second to the new one. In oval(0, 0, 10) the first curve gives the top vertex
        // the outgoing handle [5.523, 0] and the right one the incoming handle [0, -5.523].
        curve.o[curve.o.length - 1] = [out[0] - from[0], out[1] - from[1]];
        add(point(n + 2), point(n + 1));
      }
    }
    if (command === "Z") {
      curve.c = true;
      const [first, last] = [curve.v[0]!, curve.v.at(-1)!];
      // closed on its own first point: one vertex, with the curve that came into the last one
      if (curve.v.length > 1 && first[0] === last[0] && first[1] === last[1]) {
        // An oval's five vertices become four here. All three lists must shrink together to stay
        // in step.
        curve.i[0] = curve.i.pop()!;
        curve.v.pop();
        curve.o.pop();
      }
    }
  }
  return curves;
}

const round = (value: number): number => Math.round(value * 100) / 100;
/**
 * Easing handles from one key to the next: flat at both ends, so the motion starts and stops
 * gently. Those of EVEN lie on the diagonal, which gives constant speed.
 */
const SOFT = { i: { x: 0.6, y: 1 }, o: { x: 0.4, y: 0 } };
const EVEN = { i: { x: 0.7, y: 0.7 }, o: { x: 0.3, y: 0.3 } };

/**
 * An array counts as a value, because a Point is one. A value type that is itself a plain object
 * would be taken for keys.
 */
const isMoving = <T>(value: Moving<T>): value is Keys<T> =>
  typeof value === "object" && value !== null && !Array.isArray(value);

/**
 * With 120 frames a key at 0.25 lands on frame 30. Each keyed value goes out as a list, so a lone
 * number is wrapped. Easing describes the way to the next key, hence none on the last.
 */
function property<T>(value: Moving<T>, frames: number, write: (value: T) => unknown): object {
  if (!isMoving(value)) return { a: 0, k: write(value) };
  const list = value.keys.map(([at, step], index) => {
    const s = write(step);
    const isLast = index === value.keys.length - 1;
    return {
      t: round(at * frames),
      s: Array.isArray(s) ? s : [s],
      ...(!isLast && (value.even ? EVEN : SOFT)),
    };
  });
  return { a: 1, k: list };
}

/**
 * Skips the "#" and reads three pairs of digits: "#ff8000" gives 1, 0.5, 0. Short forms such as
 * "#fff" don't work, and the alpha pair is left to opacity().
 */
const channels = (colour: string): number[] =>
  [1, 3, 5].map((at) => round(Number.parseInt(colour.slice(at, at + 2), 16) / 255));
/** The opacity in "#rrggbbaa", in percent. */
const opacity = (colour: string): number =>
  colour.length > 7 ? Math.round((Number.parseInt(colour.slice(7), 16) / 255) * 100) : 100;

function fillOf(paint: Paint): object {
  const still = (k: unknown) => ({ a: 0, k });
  if (typeof paint === "string") {
    return { ty: "fl", c: still([...channels(paint), 1]), o: still(opacity(paint)), r: 1 };
  }
  const { from, to, start, end, isRound } = paint;
  return {
    ty: "gf",
    o: still(100),
    r: 1,
    g: { p: 2, k: still([0, ...channels(from), 1, ...channels(to)]) },
    s: still(start),
    e: still(end),
    t: isRound ? 2 : 1,
  };
}

/**
 * Gives each part a group of its own that ends in its transform. For a shape the stroke stands
 * before the fill, since earlier entries are painted on top.
 */
function compile(part: Group | Shape, frames: number): object {
  if ("path" in part) {
    const { path, fill, line, width = 8 } = part;
    // The first form decides how many curves are written; each later form is parsed anew and must
    // have a curve at the same index.
    const first = isMoving(path) ? path.keys[0]![1] : path;
    const curves = curvesOf(first).map((_, index) => ({
      ty: "sh",
      ks: property(path, frames, (text) => {
        const { c, v, i, o } = curvesOf(text)[index]!;
        const curve = { c, v: v.map(rounded), i: i.map(rounded), o: o.map(rounded) };
        return isMoving(path) ? [curve] : curve;
      }),
    }));
    const stroke = line && {
      ty: "st",
      c: { a: 0, k: [...channels(line), 1] },
      o: { a: 0, k: opacity(line) },
      w: { a: 0, k: width },
      lc: 2,
      lj: 2,
    };
    return { ty: "gr", it: [...curves, ...(stroke ? [stroke] : []), ...(fill ? [fillOf(fill)] : []), REST] };
  }
  // Falling back to the pivot keeps a group in place when it only turns or grows. With [0, 0]
  // instead, a pivot of [256, 486] would push it up and left by that much.
  const { at = part.pivot ?? [0, 0], pivot = [0, 0], turn = 0, size = [1, 1], shown = 1 } = part;
  // the first of a list is painted last
  const inside = solid(part.parts).map((inner) => compile(inner, frames));
  return {
    ty: "gr",
    it: [
      ...inside.reverse(),
      {
        ty: "tr",
        p: property(at, frames, rounded),
        a: { a: 0, k: pivot },
        s: property(size, frames, ([x, y]: Point) => [round(x * 100), round(y * 100)]),
        r: property(turn, frames, round),
        o: property(shown, frames, (share: number) => round(share * 100)),
      },
    ],
  };
}

const rounded = ([x, y]: Point): number[] => [round(x), round(y)];
const solid = (parts: readonly Part[]) =>
  parts.filter((part) => part !== undefined && Boolean(part)) as Array<Group | Shape>;
/**
 * Has to stand above REST, which calls it while the module loads.
 */
const still = (k: unknown) => ({ a: 0, k });
const REST = {
  ty: "tr",
  p: still([0, 0]),
  a: still([0, 0]),
  s: still([100, 100]),
  r: still(0),
  o: still(100),
};

export interface Drawing {
  /** Side of the drawing's square, in the units of its parts. */
  side: number;
  seconds: number;
  parts: readonly Part[];
}

const FRAMES_A_SECOND = 60;

export function lottieOf({ side, seconds, parts }: Drawing): object {
  // Key time 1 falls exactly on the closing frame: 2 seconds make 120 frames, and op is 120.
  const frames = seconds * FRAMES_A_SECOND;
  const layer = {
    ty: 4,
    ind: 1,
    ip: 0,
    op: frames,
    st: 0,
    bm: 0,
    ks: { p: still([0, 0]), a: still([0, 0]), s: still([100, 100]), r: still(0), o: still(100) },
    shapes: [compile({ parts }, frames)],
  };
  return {
    v: "5.5.2",
    tgs: 1,
    fr: FRAMES_A_SECOND,
    ip: 0,
    op: frames,
    w: side,
    h: side,
    ddd: 0,
    assets: [],
    layers: [layer],
  };
}

/** An animated sticker's file. */
export const tgsOf = (drawing: Drawing): Buffer => gzipSync(JSON.stringify(lottieOf(drawing)));

const stillOf = <T>(value: Moving<T>, at: number): T => {
  // Doesn't blend between keys: it holds the last one passed, so at 0.3 a swing of two still shows
  // its value from 0.25. Before the first key, the first value counts.
  if (!isMoving(value)) return value;
  const passed = value.keys.filter(([time]) => time <= at);
  return (passed.at(-1) ?? value.keys[0]!)[1];
};

/** The drawing as it stands at a key, as a picture. */
export function svgOf({ side, parts }: Drawing, at = 0): string {
  const gradients: string[] = [];
  const paint = (fill: Paint | undefined): string => {
    if (!fill || typeof fill === "string") return fill ?? "none";
    const { start, end, from, to, isRound } = fill;
    // Counts up within one picture, so the names are unique in that picture only.
    const id = `g${gradients.length}`;
    const stops = `<stop stop-color="${from}"/><stop offset="1" stop-color="${to}"/>`;
    const size = Math.hypot(end[0] - start[0], end[1] - start[1]);
    gradients.push(
      isRound
        ? `<radialGradient id="${id}" gradientUnits="userSpaceOnUse" cx="${start[0]}" cy="${start[1]}" r="${size}">${stops}</radialGradient>`
        : `<linearGradient id="${id}" gradientUnits="userSpaceOnUse" x1="${start[0]}" y1="${start[1]}" x2="${end[0]}" y2="${end[1]}">${stops}</linearGradient>`,
    );
    return `url(#${id})`;
  };
  const draw = (part: Group | Shape): string => {
    if ("path" in part) {
      const line = part.line
        ? ` stroke="${part.line}" stroke-width="${part.width ?? 8}" stroke-linecap="round" stroke-linejoin="round"`
        : "";
      return `<path d="${stillOf(part.path, at)}" fill="${paint(part.fill)}"${line}/>`;
    }
    const [px, py] = part.pivot ?? [0, 0];
    const [x, y] = stillOf(part.at ?? [px, py], at);
    const [sx, sy] = stillOf(part.size ?? [1, 1], at);
    const turn = stillOf(part.turn ?? 0, at);
    // Read from right to left: the pivot goes to zero, the part is scaled, then turned, and the
    // pivot lands on its place. Another order would make it swing around the wrong point.
    const transform = `translate(${x} ${y}) rotate(${turn}) scale(${sx} ${sy}) translate(${-px} ${-py})`;
    // Stays in list order, unlike in compile, because SVG paints later elements on top.
    const inside = solid(part.parts).map(draw).join("");
    return `<g transform="${transform}" opacity="${stillOf(part.shown ?? 1, at)}">${inside}</g>`;
  };
  // Must run before the text below is put together, as drawing is what fills the list of
  // gradients.
  const body = draw({ parts });
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${side} ${side}" width="${side}" height="${side}"><defs>${gradients.join("")}</defs>${body}</svg>`;
}
