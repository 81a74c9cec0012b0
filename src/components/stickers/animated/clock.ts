/** As much of a frame of the page as all stickers together may take. */
const BUDGET_MS = 6;
/** With few of them every frame counts; in a crowd nobody sees more than these. */
const CROWD = 4;
const CROWD_STEP_MS = 1000 / 30 - 4;

interface Member {
  draw: (now: number) => void;
  drawnAt: number;
}

/** Whoever has waited longest for its next frame comes first. */
const members = new Set<Member>();
let isTicking = false;

function tick(now: number): void {
  const step = members.size > CROWD ? CROWD_STEP_MS : 0;
  const end = performance.now() + BUDGET_MS;
  for (const member of [...members]) {
    // one that has left since then, and with it its canvas
    if (!members.has(member)) continue;
    if (now - member.drawnAt < step) break;
    members.delete(member);
    members.add(member);
    member.drawnAt = now;
    member.draw(now);
    if (performance.now() > end) break;
  }
  isTicking = members.size > 0;
  if (isTicking) requestAnimationFrame(tick);
}

/** Calls `draw` for each frame that it may show, with the time, until undone. */
export function joinClock(draw: (now: number) => void): () => void {
  const member = { draw, drawnAt: 0 };
  members.add(member);
  if (!isTicking) requestAnimationFrame(tick);
  isTicking = true;
  return () => {
    members.delete(member);
  };
}
