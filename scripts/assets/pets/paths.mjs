/**
 * Outlines through given points, as the animation player reads them: `v` the points, `i` and `o` the handles before and
 * after each, `c` whether it is closed. A point is [x, y] or [x, y, roundness]: 0 makes a corner, above 1 a fuller bend.
 * @typedef {{ v: number[][], i: number[][], o: number[][], c: boolean }} Path
 * @typedef {{ oval: number[] }} Oval
 */

const ROUND = 0.37; // the share of a stretch that draws eight points on a circle as a circle

/** @param {number[][]} points @param {boolean} isClosed @returns {Path} */
function through(points, isClosed) {
  const last = points.length - 1;
  /** @type {Path} */
  const path = { v: [], i: [], o: [], c: isClosed };
  points.forEach(([x, y, roundness = 1], index) => {
    const before = points[index ? index - 1 : isClosed ? last : 0];
    const after = points[index < last ? index + 1 : isClosed ? 0 : last];
    const [back, ahead] = [Math.hypot(x - before[0], y - before[1]), Math.hypot(after[0] - x, after[1] - y)];
    const along = [0, 1].map(
      (axis) =>
        (points[index][axis] - before[axis]) / (back || 1) +
        (after[axis] - points[index][axis]) / (ahead || 1),
    );
    const length = Math.hypot(along[0], along[1]) || 1;
    const handle = (/** @type {number} */ stretch) =>
      along.map((part) => (part / length) * stretch * ROUND * roundness);
    path.v.push([x, y]);
    path.i.push(handle(-back));
    path.o.push(handle(ahead));
  });
  return path;
}

/** @param {number[][]} points */
export const blob = (...points) => through(points, true);
/** @param {number[][]} points */
export const curve = (...points) => through(points, false);

/** A closed outline, the same left and right of x = 0: the points run down its right side, first and last on the middle. */
export const twin = (/** @type {number[][]} */ ...points) =>
  blob(
    ...points,
    ...points
      .slice(1, -1)
      .reverse()
      .map(([x, ...rest]) => [-x, ...rest]),
  );

/** @returns {Oval} */
export const oval = (
  /** @type {number} */ x,
  /** @type {number} */ y,
  /** @type {number} */ width,
  height = width,
) => ({ oval: [x, y, width, height] });

/** @template {Path | Oval} Shape @param {Shape} shape @returns {Shape} */
export function flip(shape) {
  if ("oval" in shape) return /** @type {Shape} */ ({ oval: [-shape.oval[0], ...shape.oval.slice(1)] });
  const turn = (/** @type {number[][]} */ list) => list.map(([x, y]) => [-x, y]);
  return /** @type {Shape} */ ({ v: turn(shape.v), i: turn(shape.i), o: turn(shape.o), c: shape.c });
}

/** A shape and its mirror image. @template {Path | Oval} Shape @param {Shape[]} shapes */
export const pair = (...shapes) => shapes.flatMap((shape) => [shape, flip(shape)]);

/** The open stretch of an outline from one of its points to another (by number, going round). @param {Path} path @param {number} from @param {number} to */
export function stretch({ v, i, o }, from, to) {
  /** @type {Path} */
  const part = { v: [], i: [], o: [], c: false };
  for (let index = from; index <= (to < from ? to + v.length : to); index++) {
    const at = index % v.length;
    part.v.push(v[at]);
    part.i.push(i[at]);
    part.o.push(o[at]);
  }
  return part;
}

/** A crescent inside an outline, along the stretch between two of its points: for shade and light. @param {Path} path @param {number} from @param {number} to @param {number} depth */
export function crescent(path, from, to, depth) {
  const edge = stretch(path, from, to);
  const last = edge.v.length - 1;
  const middle = [0, 1].map((axis) => path.v.reduce((sum, point) => sum + point[axis], 0) / path.v.length);
  const inner = edge.v.map((point, index) => {
    const reach = Math.hypot(middle[0] - point[0], middle[1] - point[1]) || 1;
    const step = (Math.sin((Math.PI * index) / last) * depth) / reach;
    return [0, 1].map((axis) => Math.round(point[axis] + (middle[axis] - point[axis]) * step));
  });
  const way = through(inner.slice(0).reverse(), false);
  return {
    v: [...edge.v, ...way.v.slice(1, -1)],
    i: [way.i[last], ...edge.i.slice(1), ...way.i.slice(1, -1)],
    o: [...edge.o.slice(0, -1), way.o[0], ...way.o.slice(1, -1)],
    c: true,
  };
}
