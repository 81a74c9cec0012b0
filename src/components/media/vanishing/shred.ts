/*
 * Feeds a copy of the bubble downwards into a slot drawn at its lower edge, while further copies,
 * each clipped to one strip, come out beneath it. The whole copy and the strips share the easing
 * and the offset FED, which keeps what vanishes above in step with what appears below. After that
 * the strips fall, turn and fade.
 */
import { limit } from "@/platform/pictures";
import { DELETE_ANIMATION_MS } from "./playing";
import type { Stage } from "./Stage";

const FEED = "cubic-bezier(0.45, 0.05, 0.55, 0.95)";
/** Share of the time after which the bubble has gone through the slot. */
const FED = 0.78;
const SWING_MS = 60;

/**
 * One strip for about 15 pixels, within bounds: a width of 200 gives 13, 60 gives 6 instead of 4,
 * and 300 gives 16 instead of 20.
 */
const stripCount = (width: number): number => limit(Math.round(width / 15), 6, 16);

/** It sinks into a slot and comes out below in strips. */
export function shred(stage: Stage): void {
  const { x, y, w, h } = stage.box;

  const slot = stage.addBlock(7, {
    left: `${x - 10}px`,
    top: `${y + h - 2}px`,
    width: `${w + 20}px`,
    height: "5px",
    borderRadius: "3px",
    background: "rgba(20, 20, 20, 0.75)",
    boxShadow: "0 1px 5px rgba(0, 0, 0, 0.4)",
  });
  const slotFrames = [
    { opacity: 0, scale: "0.5 1" },
    { offset: 0.12, opacity: 1, scale: "1 1" },
    { offset: 0.8, opacity: 1 },
    { opacity: 0, scale: "1 1" },
  ];
  stage.animateAway(slot, slotFrames, DELETE_ANIMATION_MS);
  stage.animate(slot, { transform: ["translateY(0)", "translateY(1px)"] }, SWING_MS, {
    iterations: Math.round((DELETE_ANIMATION_MS * FED) / SWING_MS),
    direction: "alternate",
    fill: "none",
  });

  // The clip from below grows as fast as the copy sinks, so its visible lower edge stays at the
  // slot.
  const fed = { clipPath: `inset(0 0 ${h}px 0)`, transform: `translateY(${h}px)` };
  const feeding = [
    { clipPath: "inset(0 0 0 0)", transform: "translateY(0)", easing: FEED },
    { ...fed, offset: FED },
    fed,
  ];
  stage.animateAway(stage.addCopy(), feeding, DELETE_ANIMATION_MS);

  const count = stripCount(w);
  for (let i = 0; i < count; i++) {
    // Each strip loses 0.75 pixels on both sides. With a width of 150 and 10 strips, the first
    // reaches from 0.75 to 14.25, which leaves a gap of 1.5 to the next.
    const left = (w * i) / count + 0.75;
    const right = w - ((w * (i + 1)) / count - 0.75);
    const clip = (top: number) => `inset(${top}px ${right}px 0 ${left}px)`;
    // Zero in the middle and negative to the left: 10 strips run from -4.5 to 4.5, so `aside`
    // spreads them from -7.2 to 7.2 pixels.
    const fromMiddle = i - (count - 1) / 2;
    const aside = 1.6 * fromMiddle;
    const turn = 0.6 * fromMiddle + (Math.random() - 0.5) * 3;
    const fall = h + 34 + Math.random() * 30;
    const at = (across: number, down: number, angle: number) =>
      `translate(${across}px, ${down}px) rotate(${angle}deg)`;
    const frames = [
      { clipPath: clip(h), transform: at(0, 0, 0), opacity: 1, easing: FEED },
      { offset: FED, clipPath: clip(0), transform: at(aside, h, turn), opacity: 1, easing: "ease-in" },
      { clipPath: clip(0), transform: at(2.5 * aside, fall, 3 * turn), opacity: 0 },
    ];
    stage.animateAway(stage.addCopy({ clipPath: clip(h) }), frames, DELETE_ANIMATION_MS);
  }
  stage.hideBubble();
}
