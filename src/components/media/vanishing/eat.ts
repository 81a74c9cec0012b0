/*
 * Takes six bites out of the bubble, one after another, each with a jolt and crumbs, then shrinks
 * and fades what is left. The holes add up on the stage, so earlier bites stay open.
 */
import { limit } from "@/platform/pictures";
import { DELETE_ANIMATION_MS } from "./playing";
import type { Hole, Stage } from "./Stage";

const BITE_EVERY_MS = 125;
const TEETH = 7;

/** A round bite with a scalloped edge. */
function bite(x: number, y: number, r: number): Hole[] {
  const turn = Math.random() * Math.PI;
  // The small circles sit on the rim of the bite and reach out to 1.34 r, past the main hole of
  // 0.92 r; this makes the scallops.
  const teeth = Array.from({ length: TEETH }, (_, k) => {
    const angle = turn + (k * 2 * Math.PI) / TEETH;
    return { x: x + r * Math.cos(angle), y: y + r * Math.sin(angle), r: 0.34 * r };
  });
  return [{ x, y, r: 0.92 * r }, ...teeth];
}

/** Somebody eats it, crumbs fall. */
export function eat(stage: Stage): void {
  const { w, h, box, bubble, colour } = stage;
  const size = limit(Math.min(0.55 * h, 0.12 * w), 10, 34);
  const bites = [
    [w, 0.32 * h],
    [0, 0.7 * h],
    [0.58 * w, 0],
    [0.34 * w, h],
    [0.95 * w, 0.92 * h],
    [0.06 * w, 0.1 * h],
  ] as const;
  for (const [at, [x, y]] of bites.entries()) {
    stage.after(at * BITE_EVERY_MS, () => {
      stage.cut(bite(x, y, at < 4 ? size : 1.15 * size));
      const jolt = at % 2 === 0 ? "translate(-2px, 1px) rotate(-1deg)" : "translate(2px, 1px) rotate(1deg)";
      // Without a fill the jolt leaves nothing behind, and at 110 ms it is over before the next
      // bite at 125.
      stage.animate(bubble, { transform: ["none", jolt, "none"] }, 110, { easing: "ease-out", fill: "none" });
      stage.addCrumbs({ x: box.x + limit(x, 2, w - 2), y: box.y + limit(y, 2, h - 2) }, colour);
    });
  }
  // 6 * 125 is 750 ms, which leaves 150 of the 900 for the fade.
  const eatenAt = bites.length * BITE_EVERY_MS;
  stage.after(eatenAt, () => {
    const frames = { opacity: [1, 0], transform: ["none", "scale(0.85)"] };
    stage.animate(bubble, frames, DELETE_ANIMATION_MS - eatenAt, { easing: "ease-in" });
  });
}
