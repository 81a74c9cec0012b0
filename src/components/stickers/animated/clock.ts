import { after } from "@/platform/cleanup";
import { isPageCovered } from "@/platform/viewport";

/** As much of a frame of the page as all stickers together may take. */
const BUDGET_MS = 8;
/**
 * Up to this many stickers are drawn at every frame. More are drawn thirty times a second, which nobody notices, and
 * all in the same frames: the browser composes the page anew for each of those.
 */
const CROWD = 4;
const CROWD_STEP_MS = 1000 / 30 - 4;
/** How often stickers under a call look whether they may go on. */
const COVERED_MS = 250;

type Draw = (now: number) => void;

/** The one that has waited longest for its next frame comes first. */
const members = new Set<{ draw: Draw }>();
let isTicking = false;
let drawnAt = 0;

function tickAgain(): void {
  if (isPageCovered()) after(COVERED_MS, tickAgain);
  else requestAnimationFrame(tick);
}

function tick(now: number): void {
  if (members.size <= CROWD || now - drawnAt >= CROWD_STEP_MS) {
    drawnAt = now;
    const end = performance.now() + BUDGET_MS;
    for (const member of [...members]) {
      // ended by the `draw` of another one: its canvas is gone
      if (!members.delete(member)) continue;
      members.add(member);
      member.draw(now);
      if (performance.now() > end) break;
    }
  }
  isTicking = members.size > 0;
  if (isTicking) tickAgain();
}

/** Calls `draw` for each frame that it may show, with the time, until undone. */
export function joinClock(draw: Draw): () => void {
  const member = { draw };
  members.add(member);
  if (!isTicking) tickAgain();
  isTicking = true;
  return () => {
    members.delete(member);
  };
}
