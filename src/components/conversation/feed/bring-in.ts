import { isMotionReduced } from "@/platform/motion";

const COMING = { opacity: [0, 1], translate: ["0 8px", "0 0"] };
const TIMING = { duration: 200, easing: "cubic-bezier(0.2, 0, 0, 1)" };

/** Not by the style sheet: React listens to the events of its animations, and the page would wake for every frame. */
export function bringIn(row: HTMLElement | null): void {
  if (!isMotionReduced()) row?.animate(COMING, TIMING);
}
