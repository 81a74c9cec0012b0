import { after } from "@/platform/cleanup";
import { isMotionReduced } from "@/platform/motion";

const COMING = { opacity: [0, 1], translate: ["0 8px", "0 0"] };
const TIMING = { duration: 240, easing: "cubic-bezier(0.2, 0, 0, 1)" };
/** Nothing moves visibly any more by then. In an animation's last 40 ms the browser wakes the page for each frame. */
const ARRIVED_MS = 190;
/** What follows faster pushes up the rows before it: more movement only makes them harder to read. */
const RAIN_MS = 400;

/**
 * The movement of new rows in one chat. Not by the style sheet: React listens to the events of its animations, and the
 * page would wake for every frame.
 */
export class ComingRows {
  #lastAt = Number.NEGATIVE_INFINITY;

  bringIn(rows: readonly HTMLElement[]): void {
    if (rows.length === 0 || isMotionReduced()) return;
    const now = performance.now();
    const isRaining = now - this.#lastAt < RAIN_MS;
    this.#lastAt = now;
    if (isRaining) return;
    for (const row of rows) {
      const coming = row.animate(COMING, TIMING);
      after(ARRIVED_MS, () => coming.cancel());
    }
  }
}
