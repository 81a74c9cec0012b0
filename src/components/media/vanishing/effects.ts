/*
 * Prepares a row for its effect and starts the one picked. What stands beside the bubble fades out
 * first, over a shorter time than the effect itself.
 */
import { breakApart } from "./break";
import { burn } from "./burn";
import { type DeleteAnimation, pickDeleteAnimation } from "./choice";
import { dissolve } from "./dissolve";
import { eat } from "./eat";
import type { Play } from "./playing";
import { pop } from "./pop";
import { redact } from "./redact";
import { Stage } from "./Stage";
import { shred } from "./shred";

const EFFECTS: Record<DeleteAnimation, (stage: Stage) => void> = {
  eat,
  break: breakApart,
  shred,
  redact,
  pop,
  burn,
  dissolve,
};

const ASIDE_MS = 220;

export function startEffect(play: Play, bubble: HTMLElement): void {
  const { row, undo } = play;
  // Added elements are positioned absolutely in the row's coordinates, so the row has to be their
  // containing block.
  if (getComputedStyle(row).position === "static") {
    row.style.position = "relative";
    undo.add(() => row.style.removeProperty("position"));
  }
  const stage = new Stage(play, bubble);
  for (const beside of bubble.parentElement?.children ?? []) {
    // Marked elements were added by an effect and are animated there.
    if (beside === bubble || beside.hasAttribute("data-del-fx")) continue;
    stage.animate(beside, { opacity: [1, 0] }, ASIDE_MS, { easing: "ease-out" });
  }
  EFFECTS[pickDeleteAnimation()](stage);
}
