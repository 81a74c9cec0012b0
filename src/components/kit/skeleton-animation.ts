/** "OVK skeleton" as a Lottie animation: two sticks part, toss a ball to each other and cross again. */

interface Keyframe {
  t: number;
  s: number[];
  i?: { x: number; y: number };
  o?: { x: number; y: number };
}
interface Value {
  a: 0 | 1;
  k: number | number[] | Keyframe[];
}
interface Group {
  ty: "gr";
  it: Array<{ ty: string } & Record<string, unknown>>;
}
interface SkeletonLayer {
  nm: string;
  shapes: Group[];
  [key: string]: unknown;
}

const still = (k: number | number[]): Value => ({ a: 0, k });

/** Frame and value by turns; a slow start and end unless the motion is a flight, which is even. */
function moving(
  frames: ReadonlyArray<readonly [frame: number, ...value: number[]]>,
  isFlight = false,
): Value {
  const o = isFlight ? { x: 0.3, y: 0.3 } : { x: 0.4, y: 0 };
  const i = isFlight ? { x: 0.7, y: 0.7 } : { x: 0.3, y: 1 };
  const last = frames.length - 1;
  return { a: 1, k: frames.map(([t, ...s], at) => (at === last ? { t, s } : { t, s, i, o })) };
}

function layer(
  ind: number,
  nm: string,
  [position, rotation, scale]: [Value, Value, Value],
  shape: Group["it"],
): SkeletonLayer {
  return {
    ddd: 0,
    ind,
    ty: 4,
    nm,
    sr: 1,
    ks: { o: still(100), r: rotation, p: position, a: still([0, 0, 0]), s: scale },
    ao: 0,
    shapes: [
      {
        ty: "gr",
        it: [
          ...shape,
          { ty: "tr", p: still([0, 0]), a: still([0, 0]), s: still([100, 100]), r: still(0), o: still(100) },
        ],
      },
    ],
    ip: 0,
    op: 96,
    st: 0,
    bm: 0,
  };
}

const LIME = [0.733, 0.925, 0.388];

/** A rounded stick, its colour running from top to bottom; `endOpacity` is the opacity it fades to. */
function stick(end: number[], endOpacity: number): Group["it"] {
  const opacity = endOpacity < 1 ? [0, 1, 1, endOpacity] : [];
  return [
    { ty: "rc", d: 1, s: still([24, 110]), p: still([0, 0]), r: still(12) },
    {
      ty: "gf",
      o: still(100),
      r: 1,
      t: 1,
      s: still([0, -55]),
      e: still([0, 55]),
      g: { p: 2, k: still([0, ...LIME, 1, ...end, ...opacity]) },
    },
  ];
}

/** Crossed at rest, upright and squashed while the ball flies; `x` is the side it goes to. */
function stickMotion(
  x: number,
  tilt: number,
  meets: ReadonlyArray<[frame: number, y: number]>,
): [Value, Value, Value] {
  return [
    moving([
      [0, 100, 100, 0],
      [6, 100, 100, 0],
      [18, x, 100, 0],
      ...meets.map(([t, y]) => [t, x, y, 0] as const),
      [74, x, 100, 0],
      [86, 100, 100, 0],
    ]),
    moving([
      [0, tilt],
      [6, tilt],
      [18, 0],
      [74, 0],
      [86, tilt],
    ]),
    moving([
      [0, 100, 100, 100],
      [6, 100, 100, 100],
      [18, 100, 60, 100],
      [74, 100, 60, 100],
      [86, 100, 100, 100],
    ]),
  ];
}

const HIT = [70, 125, 100] as const;
const ROUND = [100, 100, 100] as const;

const SKELETON_ANIMATION = {
  v: "5.7.4",
  fr: 30,
  ip: 0,
  op: 96,
  w: 200,
  h: 200,
  nm: "OVK skeleton",
  ddd: 0,
  assets: [] as unknown[],
  layers: [
    layer(
      1,
      "ball",
      [
        moving(
          [
            [16, 100, 100, 0],
            [20, 100, 100, 0],
            [27, 149, 84, 0],
            [39, 51, 116, 0],
            [51, 149, 112, 0],
            [63, 51, 86, 0],
            [72, 100, 100, 0],
          ],
          true,
        ),
        still(0),
        moving([
          [16, 0, 0, 100],
          [20, ...ROUND],
          [25, ...ROUND],
          [27, ...HIT],
          [30, ...ROUND],
          [37, ...ROUND],
          [39, ...HIT],
          [42, ...ROUND],
          [49, ...ROUND],
          [51, ...HIT],
          [54, ...ROUND],
          [61, ...ROUND],
          [63, ...HIT],
          [66, ...ROUND],
          [72, ...ROUND],
          [74, 0, 0, 100],
        ]),
      ],
      [
        { ty: "el", d: 1, s: still([18, 18]), p: still([0, 0]) },
        { ty: "fl", c: still([0.184, 0.357, 0.325, 1]), o: still(100), r: 1 },
      ],
    ),
    layer(
      2,
      "stick 2",
      stickMotion(170, -45, [
        [27, 84],
        [39, 98],
        [51, 112],
        [63, 100],
      ]),
      stick([0.424, 0.596, 0.353], 0.77),
    ),
    layer(
      3,
      "stick 1",
      stickMotion(30, 45, [
        [27, 100],
        [39, 116],
        [51, 100],
        [63, 86],
      ]),
      stick([0.349, 0.514, 0.345], 1),
    ),
  ],
};

export type SkeletonAnimation = typeof SKELETON_ANIMATION;

/** Red, green and blue of "H S% L%", each 0 to 1; null for any other form. */
function parseHsl(text: string): [number, number, number] | null {
  const match = text.trim().match(/^(-?[\d.]+)\s+([\d.]+)%\s+([\d.]+)%$/);
  if (!match) return null;
  const [hue, saturation, lightness] = [Number(match[1]), Number(match[2]) / 100, Number(match[3]) / 100];
  const channel = (n: number) => {
    const k = (n + hue / 30) % 12;
    return (
      lightness - saturation * Math.min(lightness, 1 - lightness) * Math.max(-1, Math.min(k - 3, 9 - k, 1))
    );
  };
  const rgb: [number, number, number] = [channel(0), channel(8), channel(4)];
  return rgb.every(Number.isFinite) ? rgb : null;
}

/** A copy of the animation whose ball has the theme's main colour; the player changes what it is given. */
export function recolorSkeleton(): SkeletonAnimation {
  const copy = structuredClone(SKELETON_ANIMATION);
  const colour = parseHsl(getComputedStyle(document.documentElement).getPropertyValue("--primary"));
  if (!colour) return copy;
  for (const group of copy.layers.find((entry) => entry.nm === "ball")?.shapes ?? []) {
    for (const item of group.it) if (item.ty === "fl") item.c = still([...colour, 1]);
  }
  return copy;
}
