/*
 * Pops up a heart at the given point, lets it rise and fade, and then draws nothing. The margins
 * take off 48 pixels, half its usual size, so that its middle lies on the point. Animation and
 * timer start in the same effect and share SHOWN_MS, so the element goes when the fading is over.
 */
import { useEffect, useRef, useState } from "react";
import { after } from "@/platform/cleanup";
import { isMotionReduced } from "@/platform/motion";
import type { Point } from "@/platform/point";

const SHOWN_MS = 900;

/** Where a double tap fell, from the middle of the stage. */
export function Heart({ x, y }: Point) {
  const heart = useRef<SVGSVGElement>(null);
  const [isGone, setGone] = useState(false);
  useEffect(() => {
    const frames: Keyframe[] = [
      { scale: 0.4, rotate: "-12deg", opacity: 0 },
      { scale: 1.2, rotate: "6deg", opacity: 1, offset: 0.2 },
      { scale: 1, rotate: "0deg", opacity: 1, offset: 0.35 },
      { scale: 1, translate: "0 -6px", opacity: 1, offset: 0.65 },
      { scale: 0.9, translate: "0 -48px", opacity: 0 },
    ];
    // With reduced motion the heart keeps its place and size and just fades in and out.
    const still = { opacity: [0, 1, 1, 0] };
    heart.current?.animate(isMotionReduced() ? still : frames, { duration: SHOWN_MS, fill: "both" });
    return after(SHOWN_MS, () => setGone(true));
  }, []);
  if (isGone) return null;
  return (
    <svg
      ref={heart}
      viewBox="0 0 24 24"
      aria-hidden
      className="pointer-events-none absolute top-1/2 left-1/2 size-24 fill-[#ff3b5c] drop-shadow-[0_4px_16px_rgb(0_0_0/40%)]"
      style={{ marginLeft: x - 48, marginTop: y - 48 }}
    >
      <path d="M12 21C5 15.6 2 12.3 2 8.4 2 5.4 4.3 3 7.2 3c1.9 0 3.7 1 4.8 2.7C13.1 4 14.9 3 16.8 3 19.7 3 22 5.4 22 8.4c0 3.9-3 7.2-10 12.6z" />
    </svg>
  );
}
