import { after } from "@/platform/cleanup";
import { isMotionReduced } from "@/platform/motion";
import { isRaining } from "@/platform/rain";

const COMING = { opacity: [0, 1], translate: ["0 8px", "0 0"] };
const TIMING = { duration: 240, easing: "cubic-bezier(0.2, 0, 0, 1)" };
/** Nothing moves visibly any more by then. In an animation's last 40 ms the browser wakes the page for each frame. */
const ARRIVED_MS = 190;

/** Not by the style sheet: React listens to the events of its animations, and the page would wake for every frame. */
export function bringIn(row: HTMLElement | null): void {
  // the next ones would push it up while it moves
  if (!row || isMotionReduced() || isRaining()) return;
  const coming = row.animate(COMING, TIMING);
  after(ARRIVED_MS, () => coming.cancel());
}
