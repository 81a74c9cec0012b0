import { useSyncExternalStore } from "react";
import { on } from "@/platform/events";
import { isMotionReduced } from "@/platform/motion";
import { useSetting } from "@/stores/settings";

const onMotion = (redraw: () => void) => on("velk:motion", redraw);

/** Whether auras burn here or stand still. */
export function useBurning(): boolean {
  const isWanted = useSetting("aura_anim");
  const isReduced = useSyncExternalStore(onMotion, isMotionReduced);
  return isWanted && !isReduced;
}

const RISING: Keyframe[] = [
  { opacity: 0, transform: "translateY(3%) scale(0.94)" },
  { opacity: 1, offset: 0.35 },
  { opacity: 0.9, offset: 0.6 },
  { opacity: 0, transform: "translateY(-4%) scale(1.02, 1.1)" },
];
const RISE_MS = 2400;

/**
 * Three flames that take turns at rising and going out, each lit by its element's ref. Not by the style sheet: React
 * listens to the events of its animations, and with a listener an endless one wakes the page for every frame.
 */
export const FLAMES = [0, 1 / 3, 2 / 3].map((iterationStart) => (flame: HTMLElement | null) => {
  const rising = flame?.animate(RISING, {
    duration: RISE_MS,
    iterations: Number.POSITIVE_INFINITY,
    iterationStart,
  });
  // an endless one goes on without its flame, and wakes the page for every frame
  return () => rising?.cancel();
});
