import { Cleanup } from "@/platform/cleanup";
import { isMotionReduced } from "@/platform/motion";

/** How long every effect takes; the row is kept for so long, and for its collapse. */
export const DELETE_ANIMATION_MS = 900;
const FADE_MS = 200;
/** A row farther outside than this collapses without an effect. */
const NEAR_PX = 100;

interface RowState {
  /** Rises with every play and reset: steps of an earlier one do nothing more. */
  turn: number;
  /** Undoes all that effects have changed in the row. */
  undo: Cleanup;
}

const states = new WeakMap<HTMLElement, RowState>();

/** One play on one row. */
export interface Play {
  row: HTMLElement;
  isOn: () => boolean;
  undo: Cleanup;
}

function nextTurn(row: HTMLElement): Play {
  const state = states.get(row) ?? { turn: 0, undo: new Cleanup() };
  states.set(row, state);
  const turn = ++state.turn;
  return { row, isOn: () => state.turn === turn, undo: state.undo };
}

const loadEffects = () => import("./effects");

/** Fetches the effects' code before the first deletion. */
export function prefetchDeleteAnimations(): void {
  void loadEffects().catch(() => {});
}

function fade({ row, undo }: Play): void {
  const fading = row.animate({ opacity: [1, 0] }, { duration: FADE_MS, fill: "forwards" });
  undo.add(() => fading.cancel());
}

function isNearScreen(row: HTMLElement): boolean {
  const { top, bottom } = row.getBoundingClientRect();
  return bottom > -NEAR_PX && top < window.innerHeight + NEAR_PX;
}

/** Begins the effect on a message's row; the caller removes the row when it is over. */
export function playDeleteAnimation(row: HTMLElement | null | undefined): void {
  if (!row) return;
  const play = nextTurn(row);
  const bubble = row.querySelector<HTMLElement>("[data-bubble]");
  if (isMotionReduced() || !bubble) {
    fade(play);
    return;
  }
  // of many messages deleted at once most are out of sight
  if (!isNearScreen(row)) return;
  loadEffects().then(
    ({ startEffect }) => play.isOn() && startEffect(play, bubble),
    () => play.isOn() && fade(play),
  );
}

const BUBBLE_STYLES = ["mask", "-webkit-mask", "visibility", "opacity", "filter", "clip-path"];
const COLLAPSE_STYLES = ["max-height", "overflow", "transition", "opacity"];

/** Brings the row back whole, during the effect, after it and while the row collapses. */
export function resetDeleteAnimation(row: HTMLElement | null | undefined): void {
  if (!row) return;
  nextTurn(row).undo.run();
  const bubble = row.querySelector<HTMLElement>("[data-bubble]");
  const holder = [...row.children].find((child) => child.contains(bubble));
  for (const style of BUBBLE_STYLES) bubble?.style.removeProperty(style);
  for (const element of [row, holder]) {
    if (!(element instanceof HTMLElement)) continue;
    for (const style of COLLAPSE_STYLES) element.style.removeProperty(style);
  }
}
