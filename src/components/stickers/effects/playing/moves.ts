/*
 * Builds the keyframes and durations of the effects: how a copy falls or shakes, and how the
 * screen, a text or a sticker changes colour. For a copy, moveOf picks a builder by kind, and the
 * builder turns poses relative to the piece's planned place into transforms through poseOf. The
 * results are Move objects for useMove. Scream and rage draw random numbers on each call, and
 * useMove starts over when it gets another object, so a caller has to keep the Move it got.
 */
import type { EffectKind } from "@/server/api/records";
import type { Move } from "../useMove";
import { EFFECT_CONSTANTS, type EffectPiece } from "./plans";

/**
 * Offsets from the piece's planned place; what is left out means no change.
 */
interface Pose {
  dx?: number;
  dy?: number;
  scale?: number;
  /** Degrees. */
  rot?: number;
}

/** Where a copy is: it is scaled and turned around its middle. */
export const poseOf = (
  { x, y }: Pick<EffectPiece, "x" | "y">,
  { dx = 0, dy = 0, scale = 1, rot = 0 }: Pose,
) => `translate(${x + dx}px, ${y + dy}px) scale(${scale}) rotate(${rot}deg)`;

const RAIN_MS = 820;
const SCREAM_SHAKES = 22;
const RAGE_SHAKES = 34;

/** Any number from -1 to 1. */
const sway = (): number => Math.random() * 2 - 1;

/**
 * The first frame puts the copy's lower edge 20 px above the window, whatever its y. It lands at
 * 78% of 820 ms, about 640 ms, hops up by 15% of its height but at most 18 px (12 px for a height
 * of 80), and lies still at the end.
 */
function fall(piece: EffectPiece): Move {
  const { y, h, rot } = piece;
  const transform = (pose: Pose) => poseOf(piece, pose);
  const frames = [
    { offset: 0, transform: transform({ dy: -h - 20 - y }), easing: "cubic-bezier(0.5, 0, 1, 0.55)" },
    { offset: 0.78, transform: transform({ rot }), easing: "cubic-bezier(0.2, 0.7, 0.4, 1)" },
    {
      offset: 0.9,
      transform: transform({ dy: -Math.min(18, 0.15 * h), rot }),
      easing: "cubic-bezier(0.6, 0, 0.8, 0.4)",
    },
    { offset: 1, transform: transform({ rot }) },
  ];
  return { frames, ms: RAIN_MS };
}

/**
 * An easing on a keyframe holds only until the next keyframe, so this one shapes just the step
 * after the first swell.
 */
const SETTLE = "cubic-bezier(0.2, 0.8, 0.3, 1)";

function scream(piece: EffectPiece): Move {
  const transform = (pose: Pose) => poseOf(piece, pose);
  const shakes = Array.from({ length: SCREAM_SHAKES }, (_, n) => {
    // The shaking dies down but doesn't quite stop: the sideways reach is 16 px at first and about
    // 3 px at the last shake, where left is 0.19.
    const left = 1 - n / 26;
    // Even shakes shrink the copy and odd ones enlarge it, so it throbs: 0.98, then about 1.029.
    const scale = n % 2 ? 1 + 0.03 * left : 1 - 0.02 * left;
    return {
      offset: 0.11 + (0.72 * n) / SCREAM_SHAKES,
      transform: transform({ dx: sway() * 16 * left, dy: sway() * 12 * left, scale, rot: sway() * 8 * left }),
    };
  });
  // Offsets must not decrease, or animate() throws. The shakes run from 0.11 to about 0.80 and so
  // fit between 0.09 and 0.86. They name no opacity, which stays at 1 between the frames around
  // them.
  const frames = [
    { offset: 0, transform: transform({ scale: 0.05 }), opacity: 0 },
    { offset: 0.05, transform: transform({ scale: 1.2, rot: -6 }), opacity: 1, easing: SETTLE },
    { offset: 0.09, transform: transform({ scale: 0.96, rot: 4 }) },
    ...shakes,
    { offset: 0.86, transform: transform({}), opacity: 1 },
    { offset: 1, transform: transform({ scale: 1.12 }), opacity: 0 },
  ];
  return { frames, ms: EFFECT_CONSTANTS.screamMs };
}

function rage(piece: EffectPiece): Move {
  const transform = (pose: Pose) => poseOf(piece, pose);
  const shakes = Array.from({ length: RAGE_SHAKES }, (_, n) => {
    // Grows from 0.15 to about 0.97, slowly at first because of the exponent, so the sideways
    // reach rises from about 2 px to 13.5 px.
    const anger = 0.15 + 0.85 * (n / RAGE_SHAKES) ** 1.4;
    const scale = n % 2 ? 1 + 0.06 * anger : 1 - 0.024 * anger;
    return {
      offset: 0.1 + (0.76 * (n + 1)) / RAGE_SHAKES,
      transform: transform({
        dx: sway() * 14 * anger,
        dy: sway() * 9 * anger,
        scale,
        rot: sway() * 7 * anger,
      }),
    };
  });
  // Counting the shakes from n + 1 puts them between 0.12 and 0.86, clear of the frames at 0.1 and
  // 0.9.
  const frames = [
    { offset: 0, transform: transform({ scale: 0.6 }), opacity: 0 },
    { offset: 0.06, transform: transform({ scale: 1.06 }), opacity: 1, easing: SETTLE },
    { offset: 0.1, transform: transform({}) },
    ...shakes,
    { offset: 0.9, transform: transform({ scale: 1.18 }), opacity: 1 },
    { offset: 1, transform: transform({ scale: 1.3 }), opacity: 0 },
  ];
  return { frames, ms: EFFECT_CONSTANTS.rageMs };
}

/**
 * A kind without an entry gives undefined, for which useMove starts no animation.
 */
const MOVES: Partial<Record<EffectKind, (piece: EffectPiece) => Move>> = { rain: fall, scream, rage };

/** How a copy moves, once; those of a burst are simply there. */
export const moveOf = (kind: EffectKind, piece: EffectPiece): Move | undefined => MOVES[kind]?.(piece);

const fades = (steps: ReadonlyArray<[offset: number, opacity: number]>): Keyframe[] =>
  steps.map(([offset, opacity]) => ({ offset, opacity }));

/** The light of the whole screen. */
export const DARKNESS: Move = {
  frames: fades([
    [0, 0],
    [0.05, 0.6],
    [0.3, 0.4],
    [1, 0],
  ]),
  ms: EFFECT_CONSTANTS.screamMs,
};
/**
 * Three pulses, each stronger than the one before: 0.35, 0.6 and 0.85, at 460, 1150 and 1840 ms.
 */
export const RED_GLOW: Move = {
  frames: fades([
    [0, 0],
    [0.2, 0.35],
    [0.3, 0.15],
    [0.5, 0.6],
    [0.6, 0.3],
    [0.8, 0.85],
    [0.88, 0.5],
    [1, 0],
  ]),
  ms: EFFECT_CONSTANTS.rageMs,
};

/** A text turns red from below, a sticker glows. */
export const RED_RISES: Move = {
  frames: [
    { offset: 0, clipPath: "inset(100% 0 0 0)", easing: "ease-in" },
    { offset: 0.75, clipPath: "inset(0 0 0 0)" },
    { offset: 1, clipPath: "inset(0 0 0 0)" },
  ],
  ms: EFFECT_CONSTANTS.rageMs,
};
/**
 * The first frame names no colour, so the change starts from the text's own; it is white after
 * 1035 ms.
 */
export const TEXT_WHITENS: Move = {
  frames: [{ offset: 0 }, { offset: 0.45, color: "#fff" }, { offset: 1, color: "#fff" }],
  ms: EFFECT_CONSTANTS.rageMs,
};
/**
 * The functions and their order match the first frame of STICKER_REDDENS; with different lists the
 * browser would jump between the filters instead of blending them.
 */
const glowing = (radius: number, strength: number, saturation: number): string =>
  `sepia(1) saturate(${saturation}) hue-rotate(-45deg) drop-shadow(0 0 ${radius}px rgb(255 20 20 / ${strength}))`;
export const STICKER_REDDENS: Move = {
  frames: [
    {
      offset: 0,
      filter: "sepia(0) saturate(1) hue-rotate(0deg) drop-shadow(0 0 0 rgb(255 20 20 / 0))",
      easing: "ease-in",
    },
    { offset: 0.75, filter: glowing(22, 0.95, 7) },
    { offset: 1, filter: glowing(28, 1, 8) },
  ],
  ms: EFFECT_CONSTANTS.rageMs,
};
