/*
 * Splits the bubble into two copies clipped along one random zigzag, hides the original and lets
 * the copies tilt, slip and drop while they fade. Crumbs fall from the crack shortly after it
 * opens.
 */
import { DELETE_ANIMATION_MS } from "./playing";
import type { Stage } from "./Stage";

/** Where the crack turns, in per cent of the height. */
const TURNS = [0, 15, 31, 47, 63, 79, 100];
const FALLING = "cubic-bezier(0.55, 0, 0.9, 0.45)";

/** It cracks down the middle, and the halves fall apart. */
export function breakApart(stage: Stage): void {
  const { box, colour } = stage;
  // Points alternate between 43–47% and 53–57% of the width. Both halves use this one list, so
  // their edges fit without a gap.
  const crack = TURNS.map((down, at) => {
    const aside = (3 + Math.random() * 4) * (at % 2 === 0 ? -1 : 1);
    return `${(50 + aside).toFixed(1)}% ${down}%`;
  });
  const halves = [
    {
      side: -1,
      outline: ["0% 0%", ...crack, "0% 100%"],
      pivot: "10% 90%",
      end: "translate(-52px, 78px) rotate(-24deg)",
    },
    {
      side: 1,
      outline: [...crack, "100% 100%", "100% 0%"],
      pivot: "90% 90%",
      end: "translate(56px, 86px) rotate(22deg)",
    },
  ];
  for (const { side, outline, pivot, end } of halves) {
    const half = stage.addCopy({ clipPath: `polygon(${outline.join(", ")})`, transformOrigin: pivot });
    // Mirrors the shift and the tilt for the left half; the end positions are written out for each
    // side and differ slightly.
    const at = (x: number, y: number, turn: number) =>
      `translate(${x * side}px, ${y}px) rotate(${turn * side}deg)`;
    const frames = [
      { transform: at(0, 0, 0), opacity: 1, easing: "ease-out" },
      { offset: 0.12, transform: at(1.5, 0, 0.8), opacity: 1, easing: "ease-out" },
      { offset: 0.36, transform: at(10, 3, 4), opacity: 1, easing: FALLING },
      { offset: 0.5, transform: at(14, 10, 7), opacity: 1, easing: FALLING },
      { transform: end, opacity: 0 },
    ];
    // The whole runs linearly, so the easing in each keyframe alone shapes its section.
    stage.animateAway(half, frames, DELETE_ANIMATION_MS);
  }
  stage.hideBubble();
  stage.after(0.2 * DELETE_ANIMATION_MS, () => {
    for (const down of [0.3, 0.75]) {
      stage.addCrumbs({ x: box.x + box.w / 2, y: box.y + down * box.h }, colour, { count: 3 });
    }
  });
}
