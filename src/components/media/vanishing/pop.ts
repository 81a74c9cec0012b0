/*
 * Swells a copy of the bubble in uneven puffs, then bursts it into a ring and a circle of shreds.
 * The copy's keyframes and the timer for the burst share one fraction of the total time, so the
 * pieces appear just as the copy vanishes.
 */
import { DELETE_ANIMATION_MS } from "./playing";
import type { Stage } from "./Stage";

const BURSTS = 0.62;
const SHREDS = 14;

/** It is blown up like a balloon and bursts. */
export function pop(stage: Stage): void {
  const { x, y, w, h } = stage.box;
  const flat = getComputedStyle(stage.bubble).borderRadius || "17px";
  const round = `${Math.round(h / 2)}px`;
  const swell = (offset: number, across: number, down: number): Keyframe => ({
    offset,
    transform: `scale(${across}, ${down})`,
  });
  const full = { borderRadius: round, filter: "brightness(1.15)" };
  // Frames without a radius or a filter let these blend from the first frame to the burst. The
  // copy then disappears within 0.015 of the time, about 14 ms, and stays invisible until it is
  // removed.
  const frames = [
    { ...swell(0, 1, 1), borderRadius: flat, filter: "brightness(1)", opacity: 1 },
    swell(0.16, 1.07, 1.03),
    swell(0.27, 1.04, 1.07),
    swell(0.42, 1.15, 1.1),
    swell(0.52, 1.11, 1.17),
    { ...swell(BURSTS, 1.26, 1.24), ...full, opacity: 1 },
    { ...swell(0.635, 1.32, 1.3), ...full, opacity: 0 },
    { ...swell(1, 1.32, 1.3), ...full, opacity: 0 },
  ];
  stage.animateAway(stage.addCopy(), frames, DELETE_ANIMATION_MS, "ease-in-out");
  stage.hideBubble();
  const middle = { x: x + w / 2, y: y + h / 2 };
  // At 558 ms. The slowest shred takes 340 more, so all are gone just before 900.
  stage.after(BURSTS * DELETE_ANIMATION_MS, () => {
    addRing(stage, middle, 0.9 * Math.max(w, h));
    for (let k = 0; k < SHREDS; k++) {
      // Shreds are about 26 degrees apart, and the random part adds less than 23, so none
      // overtakes its neighbour.
      const angle = (k / SHREDS) * 2 * Math.PI + Math.random() * 0.4;
      // at the edge of the swollen bubble
      const edge = {
        x: middle.x + 0.9 * (1.26 / 2) * w * Math.cos(angle),
        y: middle.y + 0.9 * (1.24 / 2) * h * Math.sin(angle),
      };
      addShred(stage, edge, angle);
    }
  });
}

function addRing(stage: Stage, { x, y }: { x: number; y: number }, side: number): void {
  // The side is the size at scale 1: for a bubble 200 px wide it is 180, and the ring grows from
  // 99 to 261.
  const ring = stage.addBlock(6, {
    left: `${x - side / 2}px`,
    top: `${y - side / 2}px`,
    width: `${side}px`,
    height: `${side}px`,
    boxSizing: "border-box",
    border: `2px solid ${stage.colour}`,
    borderRadius: "50%",
  });
  const frames = { transform: ["scale(0.55)", "scale(1.45)"], opacity: [0.9, 0] };
  stage.animateAway(ring, frames, 280, "cubic-bezier(0.2, 0.7, 0.3, 1)");
}

function addShred(stage: Stage, { x, y }: { x: number; y: number }, angle: number): void {
  const width = 5 + Math.random() * 7;
  const height = 3 + Math.random() * 3;
  const shred = stage.addBlock(6, {
    left: `${x - width / 2}px`,
    top: `${y - height / 2}px`,
    width: `${width}px`,
    height: `${height}px`,
    borderRadius: `${height / 2}px`,
    background: stage.colour,
  });
  // Points outwards, give or take 45 degrees.
  const turn = (angle * 180) / Math.PI + (Math.random() - 0.5) * 90;
  const far = 22 + Math.random() * 30;
  // The shift comes before the rotation, so the spin does not bend the flight; the extra 8 px let
  // the shreds sink a little.
  const end = `translate(${far * Math.cos(angle)}px, ${far * Math.sin(angle) + 8}px) rotate(${turn + (Math.random() - 0.5) * 200}deg) scale(0.6)`;
  const frames = { transform: [`translate(0, 0) rotate(${turn}deg) scale(1)`, end], opacity: [1, 0] };
  stage.animateAway(shred, frames, 260 + Math.random() * 80, "cubic-bezier(0.15, 0.7, 0.4, 1)");
}
