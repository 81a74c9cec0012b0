/**
 * Draws the splash animation, public/splash.json: the letters of the logo come in, a ball hops over them and back.
 * The boot script recolours the layers "letter …" and "dot" and feels the markers, so their names must stay.
 */
import { writeFileSync } from "node:fs";

const FPS = 60;
const FRAMES = 300;
const LETTERS = [0.184, 0.357, 0.325, 1]; // #2F5B53
const BALL = [0.494, 0.722, 0.184, 1]; // #7EB82F: the accent itself vanishes on a light ground

const still = (k) => ({ a: 0, k });
const EASES = {
  out: { o: [0.2, 0], i: [0.2, 1] },
  in: { o: [0.6, 0], i: [0.9, 0.9] },
  both: { o: [0.45, 0], i: [0.55, 1] },
  rise: { o: [0.2, 0.6], i: [0.5, 1] },
  fall: { o: [0.5, 0], i: [0.8, 0.4] },
};
/** Keyframes as [frame, value, ease towards the next]. */
const moving = (frames) => ({
  a: 1,
  k: frames.map(([t, value, ease = "both"], index) => {
    const s = [value].flat();
    if (index === frames.length - 1) return { t, s };
    const { o, i } = EASES[ease];
    const each = (part) => s.map(() => part);
    return { t, s, o: { x: each(o[0]), y: each(o[1]) }, i: { x: each(i[0]), y: each(i[1]) } };
  }),
});

const group = (shapes, { at = [0, 0], turn = 0 } = {}) => ({
  ty: "gr",
  it: [
    ...shapes,
    { ty: "tr", p: still(at), a: still([0, 0]), s: still([100, 100]), r: still(turn), o: still(100) },
  ],
});
const fill = (color, rule = 1) => ({ ty: "fl", c: still(color), o: still(100), r: rule });
const circle = (size) => ({ ty: "el", p: still([0, 0]), s: still([size, size]) });
/** A bar with round ends between two points. */
function bar([x1, y1], [x2, y2], width = 30) {
  const length = Math.hypot(x2 - x1, y2 - y1) + width;
  const turn = (Math.atan2(y2 - y1, x2 - x1) * 180) / Math.PI;
  const box = { ty: "rc", p: still([0, 0]), s: still([length, width]), r: still(width / 2) };
  return group([box, fill(LETTERS)], { at: [(x1 + x2) / 2, (y1 + y2) / 2], turn });
}

const layer = (ind, nm, shapes, transform) => ({
  ddd: 0,
  ind,
  ty: 4,
  nm,
  sr: 1,
  ks: { o: still(100), r: still(0), a: still([0, 0, 0]), s: still([100, 100, 100]), ...transform },
  ao: 0,
  shapes,
  ip: 0,
  op: FRAMES,
  st: 0,
  bm: 0,
});

/** A letter stands on its lower edge: it pops up at `from`, gives way at each landing, and takes part in the wave. */
function letter(ind, name, x, shapes, from, landings, wave) {
  const squash = landings.flatMap(([frame, depth]) => [
    [frame, [100, 100, 100], "out"],
    [frame + 5, [100 + depth * 0.6, 100 - depth, 100], "both"],
    [frame + 13, [100 - depth * 0.2, 100 + depth * 0.35, 100], "both"],
    [frame + 22, [100, 100, 100]],
  ]);
  return layer(ind, `letter ${name}`, shapes, {
    o: moving([
      [from, 0, "out"],
      [from + 5, 100],
    ]),
    s: moving([
      [from, [40, 20, 100], "out"],
      [from + 10, [94, 112, 100], "both"],
      [from + 17, [103, 96, 100], "both"],
      [from + 24, [100, 100, 100], "both"],
      ...squash,
    ]),
    p: moving([
      [wave, [x, 324, 0], "out"],
      [wave + 12, [x, 310, 0], "both"],
      [wave + 26, [x, 324, 0]],
    ]),
  });
}

const O = 126;
const V = 266;
const K = 394;
/** Where the ball comes to rest: inside the ring, and between the arms of the other two. */
const inO = [O, 260];
const onV = [V, 221];
const onK = [K - 1, 198];

/** A way through the air; across it goes steadily, up it slows down, down it gains speed. */
const hop = (start, from, end, to, height) => ({
  x: [
    [start, from[0]],
    [end, to[0]],
  ],
  y: [
    [start, from[1], "rise"],
    [Math.round((start + end) / 2), Math.min(from[1], to[1]) - height, "fall"],
    [end, to[1]],
  ],
});
const hops = [hop(104, inO, 132, onV, 96), hop(142, onV, 168, onK, 70), hop(178, onK, 212, inO, 110)];
const ballX = moving(hops.flatMap(({ x }) => x));
const ballY = moving([
  [0, -40, "fall"],
  [14, inO[1], "rise"],
  [22, inO[1] - 26, "fall"],
  [30, inO[1]],
  ...hops.flatMap(({ y }) => y),
  [246, inO[1], "out"],
  [258, inO[1] - 14],
  [272, inO[1]],
]);

const animation = {
  v: "5.13.0",
  fr: FPS,
  ip: 0,
  op: FRAMES,
  w: 512,
  h: 512,
  nm: "OVK",
  ddd: 0,
  assets: [],
  layers: [
    layer(1, "dot", [group([circle(44), fill(BALL)])], {
      p: { s: true, x: ballX, y: ballY },
      s: moving([
        [0, [90, 112, 100], "both"],
        [14, [90, 112, 100], "out"],
        [17, [116, 84, 100], "both"],
        [24, [100, 100, 100]],
      ]),
    }),
    letter(
      2,
      "O",
      O,
      [group([circle(128), circle(70), fill(LETTERS, 2)], { at: [0, -64] })],
      12,
      [[212, 12]],
      246,
    ),
    letter(3, "V", V, [bar([-46, -113], [0, -15]), bar([46, -113], [0, -15])], 19, [[132, 9]], 252),
    letter(
      4,
      "K",
      K,
      [bar([-38, -113], [-38, -15]), bar([40, -113], [-24, -56]), bar([-8, -66], [44, -15])],
      26,
      [[168, 9]],
      258,
    ),
  ],
  markers: [
    [14, "medium"],
    [24, "light"],
    [31, "light"],
    [132, "light"],
    [168, "light"],
    [212, "medium"],
  ].map(([tm, style]) => ({ tm, cm: `haptic:${style}`, dr: 0 })),
};

writeFileSync("public/splash.json", `${JSON.stringify(animation)}\n`);
