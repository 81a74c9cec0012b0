import { after } from "@/platform/cleanup";
import { isPageCovered } from "@/platform/viewport";

/** As much of a frame of the page as all stickers together may take. */
const BUDGET_MS = 8;
/**
 * With few of them every frame counts. In a crowd nobody sees more than thirty pictures a second, and all that are
 * drawn come in the same frames: for each of those the browser puts the page together anew.
 */
const CROWD = 4;
const CROWD_STEP_MS = 1000 / 30 - 4;
/** So soon they go on once a call no longer covers them. */
const COVERED_MS = 250;

type Draw = (now: number) => void;

/** Whoever has waited longest for its next frame comes first. */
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
      // one that has left since then, and with it its canvas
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
