import { after } from "@/platform/cleanup";

/** Two taps on a pet within this time feed it. */
export const PET_DOUBLE_TAP_MS = 320;

interface TapActs {
  /** At the first tap, at once. */
  touch: () => void;
  /** When no second tap has followed. */
  stroke: () => void;
  /** At the second tap. */
  feed: () => void;
}

/** Tells a stroke from a feeding, for mouse, finger and keyboard alike. */
export class PetTaps {
  #lastAt = Number.NEGATIVE_INFINITY;
  #stopWaiting = () => {};

  /** `at` is the event's own time: a busy page hears of taps late. */
  tap(at: number, { touch, stroke, feed }: TapActs): void {
    this.#stopWaiting();
    if (at - this.#lastAt < PET_DOUBLE_TAP_MS) {
      this.#lastAt = Number.NEGATIVE_INFINITY;
      feed();
      return;
    }
    this.#lastAt = at;
    touch();
    this.#stopWaiting = after(PET_DOUBLE_TAP_MS, stroke);
  }

  stop = (): void => this.#stopWaiting();
}
