/*
 * Builds the keyframes, sizes and timings for the four action effects, without touching the page.
 * Fixed tables move the sentence and the eye, while layOutCopies and throwAll work out random
 * moves for emoji from the width and height they are given. Poses go through centred, except those
 * of THROW_PILL and popUp. Offsets are shares of a move's ms, so a changed duration stretches the
 * whole move. Within a list they must not decrease, or the browser refuses the keyframes.
 */
import type { Move } from "@/components/stickers/effects";
import type { ActionFx } from "../fx";

export const ACTION_FX_MS = 2800;
export const ACTION_THROW_MS = 3400;
/**
 * Two rows of three columns. A seventh copy would get column 3, past the right edge, and
 * layOutCopies would clamp it onto that edge.
 */
const POP_COPY_COUNT = 6;
/** The first one hits the screen. */
export const IMPACT_MS = Math.round(ACTION_THROW_MS * 0.27);

/**
 * A field left out means no shift, full size or no turn.
 */
interface Pose {
  /** From its place, in any unit. */
  x?: string;
  y?: string;
  /** Width and height apart, or one number. */
  scale?: number | readonly [number, number];
  /** Degrees. */
  turn?: number;
}

/** Moves an element so that its place is that of its middle, not of its corner. */
function centred({ x = "0px", y = "0px", scale = 1, turn = 0 }: Pose = {}): string {
  const [wide, high] = typeof scale === "number" ? [scale, scale] : scale;
  // The shift comes first, so neither the turn nor the scale bends or shortens it. Percentages
  // refer to the element's own size. A zero needs its unit too: calc(-50% + 0) is invalid, hence
  // the "0px" defaults.
  return `translate(calc(-50% + ${x}), calc(-50% + ${y})) rotate(${turn}deg) scale(${wide}, ${high})`;
}

const round = (value: number): number => Math.round(value * 10) / 10;

/**
 * Ten swings that die down. The sines and cosines take unlike steps, so the two shifts and the
 * turn don't swing together. For r = 1, left is 0.94, which gives x 2.4px, y -1.9px and a turn of
 * 4.4 degrees.
 */
const WOBBLES = Array.from({ length: 10 }, (_, at): Keyframe => {
  const r = at + 1;
  // Falls from 0.94 to 0.4, so the last swing is still visible and the frame at 0.84 in POP brings
  // it to rest.
  const left = 1 - 0.06 * r;
  const pose = {
    x: `${round(Math.sin(2.7 * r) * 6 * left)}px`,
    y: `${round(Math.cos(2.3 * r) * 3 * left)}px`,
    turn: round(Math.sin(1.9 * r) * 5 * left),
  };
  // Runs from 0.242 to 0.8, which has to stay between the frames at 0.18 and 0.84 that surround
  // these in POP.
  return { offset: 0.18 + 0.062 * r, transform: centred(pose), easing: "ease-in-out" };
});

const POP: Keyframe[] = [
  { offset: 0, transform: centred({ scale: 0.3 }), opacity: 0 },
  { offset: 0.12, transform: centred({ scale: 1.08 }), opacity: 1, easing: "cubic-bezier(0.2, 0.8, 0.3, 1)" },
  { offset: 0.18, transform: centred() },
  ...WOBBLES,
  { offset: 0.84, transform: centred(), opacity: 1 },
  { offset: 1, transform: centred({ y: "-10%", scale: 1.12 }), opacity: 0 },
];

/**
 * The easing of a frame governs the stretch up to the next one, so each squeeze starts and ends
 * softly.
 */
const squeezed = (offset: number, scale: Pose["scale"], borderRadius: string): Keyframe => ({
  offset,
  transform: centred({ scale }),
  borderRadius,
  easing: "ease-in-out",
});

/**
 * Each squeeze makes the sentence narrower and taller, and each release overshoots a little the
 * other way: 0.78 by 1.14, then 1.04 by 0.97. A frame without borderRadius or opacity takes a
 * value between the nearest frames that have one.
 */
const HUG: Keyframe[] = [
  { offset: 0, transform: centred({ scale: 0.3 }), borderRadius: "28px", opacity: 0 },
  { offset: 0.12, transform: centred({ scale: 1.06 }), opacity: 1, easing: "cubic-bezier(0.2, 0.8, 0.3, 1)" },
  { offset: 0.2, transform: centred(), borderRadius: "28px" },
  squeezed(0.3, [0.78, 1.14], "46% / 32%"),
  squeezed(0.4, [1.04, 0.97], "30px"),
  squeezed(0.52, [0.74, 1.18], "48% / 34%"),
  squeezed(0.62, [1.03, 0.98], "30px"),
  squeezed(0.72, [0.86, 1.08], "40% / 30%"),
  { offset: 0.84, transform: centred(), borderRadius: "28px", opacity: 1 },
  { offset: 1, transform: centred({ y: "-10%", scale: 1.1 }), opacity: 0 },
];

/**
 * Relative to the screen, not to the sentence. The last three frames of WINK_PILL share it, so
 * that the sentence stays down there once it has arrived.
 */
const BELOW = "22vh";
/**
 * At 0.2 the sentence is a flat oval, while EYE_MOVE, which appears from 0.14 on, is opening. Both
 * last ACTION_FX_MS, so equal offsets are equal times if they start together: 0.2 is 560 ms.
 */
const WINK_PILL: Keyframe[] = [
  { offset: 0, transform: centred({ scale: 0.3 }), borderRadius: "28px", opacity: 0 },
  { offset: 0.1, transform: centred(), opacity: 1, easing: "cubic-bezier(0.2, 0.8, 0.3, 1)" },
  { offset: 0.2, transform: centred({ scale: [0.85, 0.6] }), borderRadius: "50%", opacity: 1 },
  { offset: 0.3, transform: centred({ y: BELOW, scale: 0.82 }), borderRadius: "28px", opacity: 1 },
  { offset: 0.86, transform: centred({ y: BELOW, scale: 0.82 }), opacity: 1 },
  { offset: 1, transform: centred({ y: BELOW, scale: 0.9 }), opacity: 0 },
];

/** Comes down from the upper edge and goes back there. */
const THROW_PILL: Keyframe[] = [
  { offset: 0, transform: "translate(-50%, -12px)", opacity: 0 },
  { offset: 0.1, transform: "translate(-50%, 0px)", opacity: 1 },
  { offset: 0.88, transform: "translate(-50%, 0px)", opacity: 1 },
  { offset: 1, transform: "translate(-50%, -12px)", opacity: 0 },
];

/** What the sentence does. */
export const PILL_MOVES: Record<ActionFx, Move> = {
  pop: { frames: POP, ms: ACTION_FX_MS },
  hug: { frames: HUG, ms: ACTION_FX_MS },
  wink: { frames: WINK_PILL, ms: ACTION_FX_MS },
  throw: { frames: THROW_PILL, ms: ACTION_THROW_MS },
};

/** An eye opens, closes twice and goes. */
export const EYE_MOVE: Move = {
  frames: [
    { offset: 0, transform: centred({ scale: [0.5, 0.25] }), opacity: 0 },
    { offset: 0.14, transform: centred({ scale: [0.5, 0.25] }), opacity: 0 },
    {
      offset: 0.3,
      transform: centred({ scale: 1.05 }),
      opacity: 1,
      easing: "cubic-bezier(0.2, 0.8, 0.3, 1.2)",
    },
    { offset: 0.38, transform: centred() },
    { offset: 0.46, transform: centred() },
    { offset: 0.5, transform: centred({ scale: [1.04, 0.08] }), easing: "ease-in" },
    { offset: 0.55, transform: centred(), easing: "ease-out" },
    { offset: 0.64, transform: centred() },
    { offset: 0.67, transform: centred({ scale: [1.06, 0.06] }), easing: "ease-in" },
    { offset: 0.72, transform: centred({ scale: [1.06, 0.06] }) },
    { offset: 0.77, transform: centred(), easing: "cubic-bezier(0.2, 0.8, 0.3, 1.3)" },
    { offset: 0.86, transform: centred(), opacity: 1 },
    { offset: 1, transform: centred({ scale: 1.15 }), opacity: 0 },
  ],
  ms: ACTION_FX_MS,
};

export interface PopCopy {
  left: number;
  top: number;
  size: number;
  /**
   * The delay is required here, though Move can do without one, as PILL_MOVES shows.
   */
  move: Move & { delayMs: number };
}

/** Where the emoji stand around the sentence: above and below it in turn, in three columns. */
export function layOutCopies(width: number, height: number): PopCopy[] {
  return Array.from({ length: POP_COPY_COUNT }, (_, n) => {
    // From 14 to 24 percent of the shorter side: 56 to 96 for a side of 400.
    const size = Math.round(Math.min(width, height) * (0.14 + 0.1 * Math.random()));
    // Even copies have their middle at 8 to 32 percent of the height, odd ones at 62 to 86, which
    // leaves the band between them to the sentence.
    const middle = height * ((n % 2 ? 0.62 : 0.08) + 0.24 * Math.random());
    const column = Math.floor(n / 2);
    // The middle lies 15 to 85 percent into its column; half the size is taken off to get the left
    // edge.
    const left = ((column + 0.15 + 0.7 * Math.random()) * width) / 3 - size / 2;
    // Copies start about 90 ms apart with some chance added: the first after 120 to 240 ms, the
    // sixth after 570 to 690.
    const delayMs = 120 + 90 * n + Math.round(120 * Math.random());
    const turn = Math.round(-18 + 36 * Math.random());
    // The delay is taken off the duration, so all copies end together at ACTION_FX_MS. In a box
    // too narrow for both margins, the right limit wins.
    return {
      left: Math.round(Math.min(Math.max(left, 4), width - size - 4)),
      top: Math.round(middle - size / 2),
      size,
      move: { frames: popUp(turn), ms: ACTION_FX_MS - delayMs, delayMs },
    };
  });
}

function popUp(turn: number): Keyframe[] {
  // No centring here, since layOutCopies has already worked out the corner. The shift precedes the
  // turn, so a tilted copy still rises straight up.
  const pose = (up: number, scale: number, more = 0) =>
    `translateY(${-up}px) rotate(${turn + more}deg) scale(${scale})`;
  return [
    { offset: 0, transform: pose(0, 0, -20), opacity: 0 },
    { offset: 0.14, transform: pose(0, 1.15), opacity: 1, easing: "cubic-bezier(0.2, 0.8, 0.3, 1.3)" },
    { offset: 0.75, transform: pose(6, 1), opacity: 1 },
    { offset: 1, transform: pose(24, 0.9), opacity: 0 },
  ];
}

const THROW_EVERY_MS = 220;

export interface Thrown {
  size: number;
  /** Ms until its picture begins to play: it has just hit the glass. */
  playsAfterMs: number;
  move: Move;
}

/** Emoji that fly into the screen one after the other and slide down it. */
export function throwAll(count: number, width: number, height: number): Thrown[] {
  const size = Math.round(Math.min(width, height) * (count > 1 ? 0.42 : 0.6));
  return Array.from({ length: count }, (_, i) => {
    // Spreads the emoji evenly about the middle, in vw: -26, 0 and 26 for three, -13 and 13 for
    // two, 0 for one.
    const aside = (i - (count - 1) / 2) * 26;
    const tilt = Math.round(-14 + 28 * Math.random());
    const delayMs = THROW_EVERY_MS * i;
    // 884 is 0.26 of ACTION_THROW_MS, the offset at which throwAt reaches full size, so these must
    // change together. The second of several plays after 1104 ms. Each move keeps its full length,
    // so later ones also end later.
    return {
      size,
      playsAfterMs: 884 + delayMs,
      move: { frames: throwAt(aside, tilt), ms: ACTION_THROW_MS, delayMs },
    };
  });
}

function throwAt(aside: number, tilt: number): Keyframe[] {
  // The share is how much of the sideways way is done: with 26 aside, 0.2 gives 5.2vw.
  const pose = (share: number, down: number, scale: Pose["scale"], more = 0) =>
    centred({ x: `${round(aside * share)}vw`, y: `${down}vh`, scale, turn: tilt + more });
  // Flies in until 0.26, flattens against the screen at 0.29, springs back and sticks until 0.52.
  // Then it slides down ever faster, stretching as it goes, and fades over the last tenth.
  return [
    { offset: 0, transform: pose(0.2, 0, 0.08, -40), opacity: 0 },
    {
      offset: 0.1,
      transform: pose(0.5, -4, 0.35, -20),
      opacity: 1,
      easing: "cubic-bezier(0.5, 0, 0.9, 0.6)",
    },
    { offset: 0.26, transform: pose(1, 0, 1) },
    { offset: 0.29, transform: pose(1, 0, [1.14, 0.86]), easing: "ease-out" },
    { offset: 0.33, transform: pose(1, 0, [0.97, 1.03]) },
    { offset: 0.36, transform: pose(1, 0, 1) },
    { offset: 0.52, transform: pose(1, 0, 1) },
    { offset: 0.7, transform: pose(1, 6, [1, 1.04]), easing: "ease-in" },
    { offset: 0.9, transform: pose(1, 34, [0.98, 1.08]), opacity: 1, easing: "ease-in" },
    { offset: 1, transform: pose(1, 48, [0.96, 1.1]), opacity: 0 },
  ];
}
