import { useLayoutEffect, useRef } from "react";

/** How something moves, once. */
export interface Move {
  frames: Keyframe[];
  ms: number;
  /** Until then it shows the first frame. */
  delayMs?: number;
}

/** Gives the ref of an element that moves from the moment it is there; its last frame stays. */
export function useMove<T extends HTMLElement = HTMLDivElement>(move: Move | undefined) {
  const element = useRef<T>(null);
  useLayoutEffect(() => {
    if (!move) return;
    const { frames, ms: duration, delayMs: delay = 0 } = move;
    const animation = element.current!.animate(frames, { duration, delay, fill: "both" });
    return () => animation.cancel();
  }, [move]);
  return element;
}
