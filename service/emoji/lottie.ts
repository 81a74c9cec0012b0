/** As much of the Lottie format as short animations of one picture need. Lengths are percent of the box. */

const SIDE = 512;
const px = (percent: number): number => (percent * SIDE) / 100;

/** How a value comes from the frame before: gently, thrown up, falling, or at an even pace. */
type Ease = "soft" | "rise" | "fall" | "even";
const HANDLES: Record<Ease, { o: [x: number, y: number]; i: [x: number, y: number] }> = {
  soft: { o: [0.37, 0], i: [0.63, 1] },
  rise: { o: [0.15, 0.55], i: [0.5, 1] },
  fall: { o: [0.5, 0], i: [0.85, 0.45] },
  even: { o: [0.33, 0.33], i: [0.67, 0.67] },
};

export type Frame = readonly [at: number, value: number | readonly number[], ease?: Ease];
export type Value = number | readonly number[] | { frames: readonly Frame[] };

const point = ([x, y]: readonly [number, number]) => ({ o: { x: [x], y: [y] }, i: { x: [x], y: [y] } });

function track(
  value: Value,
  convert: (value: number | readonly number[]) => unknown = (same) => same,
): object {
  if (typeof value === "number" || !("frames" in value)) return { a: 0, k: convert(value) };
  const { frames } = value;
  return {
    a: 1,
    k: frames.map(([t, now], index) => {
      const next = frames[index + 1];
      const s = [convert(now)].flat();
      if (!next) return { t, s };
      const { o, i } = HANDLES[next[2] ?? "soft"];
      return { t, s, o: point(o).o, i: point(i).i };
    }),
  };
}

const pixels = (value: number | readonly number[]) => [value].flat().map((each) => px(Number(each)));

export interface Pose {
  /** The point that scaling and turning leave where it is. */
  pivot?: readonly [number, number];
  /** Away from its place. */
  move?: Value;
  turn?: Value;
  size?: Value;
  opacity?: Value;
}

function transform({ pivot = [50, 50], move = [0, 0], turn = 0, size = [100, 100], opacity = 100 }: Pose) {
  const [x, y] = pivot;
  return {
    a: track(pivot, pixels),
    p: track(move, (value) => {
      const [right = 0, down = 0] = [value].flat() as number[];
      return [px(x + right), px(y + down)];
    }),
    r: track(turn),
    s: track(size, (value) => (typeof value === "number" ? [value, value] : value)),
    o: track(opacity),
  };
}

export type Shape = "heart" | "star" | "dot" | "ribbon";

/** Closed outlines around 0, 0: points with the handles before and after them. */
const HEART = {
  v: [
    [0, 10],
    [-10, -2],
    [-5, -9],
    [0, -5],
    [5, -9],
    [10, -2],
  ],
  i: [
    [0, 0],
    [0, 4],
    [-3, 0],
    [-1.5, -2.5],
    [-3, 0],
    [0, -4],
  ],
  o: [
    [-3, -3],
    [0, -4],
    [3, 0],
    [1.5, -2.5],
    [3, 0],
    [0, 4],
  ],
};

function outline(shape: Shape): object {
  if (shape === "heart") return { ty: "sh", ks: { a: 0, k: { ...HEART, c: true } } };
  if (shape === "star") {
    const still = (k: number | number[]) => ({ a: 0, k });
    const rays = { pt: still(4), or: still(11), ir: still(3.5), os: still(0), is: still(0) };
    return { ty: "sr", sy: 1, p: still([0, 0]), r: still(0), ...rays };
  }
  const s = shape === "dot" ? [9, 9] : [7, 14];
  return { ty: shape === "dot" ? "el" : "rc", p: { a: 0, k: [0, 0] }, s: { a: 0, k: s }, r: { a: 0, k: 2 } };
}

/** A little thing that flies around the picture; its place is that of its middle. */
export interface Spark extends Omit<Pose, "pivot"> {
  shape: Shape;
  /** "#rrggbb" */
  color: string;
}

function sparkLayer({ shape, color, ...pose }: Spark, ind: number, op: number): object {
  const rgb = color.match(/[0-9a-f]{2}/gi)!.map((pair) => Number.parseInt(pair, 16) / 255);
  const still = (k: number | number[]) => ({ a: 0, k });
  const group = {
    ty: "tr",
    p: still([0, 0]),
    a: still([0, 0]),
    s: still([360, 360]),
    r: still(0),
    o: still(100),
  };
  const ks = { ...transform({ ...pose, pivot: [0, 0] }) };
  const fill = { ty: "fl", c: still([...rgb, 1]), o: still(100) };
  return { ty: 4, ind, ip: 0, op, st: 0, ks, shapes: [{ ty: "gr", it: [outline(shape), fill, group] }] };
}

export interface Motion extends Pose {
  /** In frames, 60 a second. */
  length: number;
  sparks?: readonly Spark[];
}

/** The picture as an image layer that moves, with what flies around it in front. */
export function animate(svg: string, { length, sparks = [], ...pose }: Motion): object {
  const p = `data:image/svg+xml;base64,${Buffer.from(svg).toString("base64")}`;
  const picture = { ty: 2, ind: 100, refId: "emoji", ip: 0, op: length, st: 0, ks: transform(pose) };
  return {
    v: "5.7.4",
    fr: 60,
    ip: 0,
    op: length,
    w: SIDE,
    h: SIDE,
    assets: [{ id: "emoji", w: SIDE, h: SIDE, u: "", p, e: 1 }],
    layers: [...sparks.map((spark, index) => sparkLayer(spark, index + 1, length)), picture],
  };
}
