/*
 * Lets a swipe from the left edge lead back from a chat. The hook attaches touch listeners to the
 * document while it is enabled and has somewhere to go back to, and reconsiders them whenever the
 * navigation animation changes, since "slide" needs none. A touch's start is kept until its end,
 * where the distance and slope decide.
 */
import { useEffect, useEffectEvent } from "react";
import { Cleanup, listen } from "@/platform/cleanup";
import { on } from "@/platform/events";
import { effectiveNavAnimation } from "@/platform/motion";
import { backPreCheck, isOnDragged } from "@/platform/viewport";

const SWIPE_BACK_CONSTANTS = { edgePx: 28, distancePx: 70, slope: 1.8 };

/** A finger that comes from the left edge and goes right goes back. */
export const isSwipeBack = (dx: number, dy: number): boolean =>
  dx > SWIPE_BACK_CONSTANTS.distancePx && dx > SWIPE_BACK_CONSTANTS.slope * Math.abs(dy);

function watchSwipes(goBack: () => void): () => void {
  let start: { x: number; y: number } | null = null;
  const cleanup = new Cleanup();
  const begin = (event: TouchEvent) => {
    const [finger] = event.touches;
    const isAtEdge = finger !== undefined && finger.clientX <= SWIPE_BACK_CONSTANTS.edgePx;
    // A touch that begins elsewhere, or on something that is dragged itself, clears the start, so
    // its end can't count as a swipe.
    start = isAtEdge && !isOnDragged(event) ? { x: finger.clientX, y: finger.clientY } : null;
  };
  const end = ({ changedTouches }: TouchEvent) => {
    const [finger] = changedTouches;
    const from = start;
    start = null;
    if (from && finger && isSwipeBack(finger.clientX - from.x, finger.clientY - from.y)) goBack();
  };
  cleanup.add(listen(document, "touchstart", begin, { passive: true }));
  cleanup.add(listen(document, "touchend", end, { passive: true }));
  return () => cleanup.run();
}

/** Where the screens don't follow the finger themselves. Whatever lies over the chat closes before the chat does. */
export function useSwipeBack(onBack: (() => void) | undefined, isEnabled: boolean): void {
  // Reads the latest `onBack` when the swipe ends, so a parent that passes a new function with
  // each render doesn't cause the listeners to be attached again.
  const goBack = useEffectEvent(() => void (backPreCheck() || onBack?.()));
  const isOn = isEnabled && onBack !== undefined;
  useEffect(() => {
    if (!isOn) return;
    let stop = () => {};
    const follow = () => {
      // The former listeners go first; otherwise each change of the animation would add another
      // pair and one swipe would go back several times.
      stop();
      stop = effectiveNavAnimation() === "slide" ? () => {} : watchSwipes(() => goBack());
    };
    follow();
    const stopListening = on("velk:navanim", follow);
    return () => {
      stopListening();
      stop();
    };
  }, [isOn]);
}
