import { type DeleteAnimation, pickDeleteAnimation } from "./choice";
import { dissolve } from "./dissolve";
import type { Play } from "./playing";
import { Stage } from "./Stage";

const EFFECTS: Partial<Record<DeleteAnimation, (stage: Stage) => void>> = { dissolve };

const ASIDE_MS = 220;

export function startEffect(play: Play, bubble: HTMLElement): void {
  const { row, undo } = play;
  if (getComputedStyle(row).position === "static") {
    row.style.position = "relative";
    undo.add(() => row.style.removeProperty("position"));
  }
  const stage = new Stage(play, bubble);
  for (const beside of bubble.parentElement?.children ?? []) {
    if (beside === bubble || beside.hasAttribute("data-del-fx")) continue;
    stage.animate(beside, { opacity: [1, 0] }, ASIDE_MS, { easing: "ease-out" });
  }
  (EFFECTS[pickDeleteAnimation()] ?? dissolve)(stage);
}
