import { Cleanup, listen } from "@/platform/cleanup";

/** So long after it, a scrolling may still be the user's: a flick goes on by itself. */
const RECENT_MS = 900;
/** Tab scrolls to a focused element that was out of sight. */
const PAGE_KEYS = ["PageUp", "PageDown", "Tab"];
const SCROLL_KEYS = [...PAGE_KEYS, "Home", "End", "ArrowUp", "ArrowDown", " "];

/** In a text field most of them move the caret. */
function isScrollKey({ key, target }: KeyboardEvent): boolean {
  const isWriting = target instanceof Element && target.matches("input, textarea, [contenteditable]");
  return (isWriting ? PAGE_KEYS : SCROLL_KEYS).includes(key);
}

/** Tells the user's scrolling from the page's own. */
export class UserInput {
  /** A finger is on the feed. */
  touching = false;
  #isPressing = false;
  #lastUserInput = Number.NEGATIVE_INFINITY;

  isRecent = (): boolean =>
    this.touching || this.#isPressing || performance.now() - this.#lastUserInput < RECENT_MS;

  /** What scrolls from now on is the page's own doing, unless a finger is still on the feed. */
  forget(): void {
    this.#lastUserInput = Number.NEGATIVE_INFINITY;
  }

  /** `onInput` is called whenever the user begins to scroll. */
  watch(feed: HTMLElement, onInput: () => void): () => void {
    const passive = { passive: true, capture: true };
    const note = () => {
      this.#lastUserInput = performance.now();
      onInput();
    };
    const touch = (isTouching: boolean) => () => {
      this.touching = isTouching;
      note();
    };
    const cleanup = new Cleanup();
    cleanup.add(listen(feed, "touchstart", touch(true), passive));
    cleanup.add(listen(feed, "touchmove", note, passive));
    for (const end of ["touchend", "touchcancel"]) cleanup.add(listen(feed, end, touch(false), passive));
    cleanup.add(listen(feed, "wheel", note, passive));
    // also for dragging the scrollbar, and for selecting text past the edge
    cleanup.add(
      listen(feed, "pointerdown", () => {
        this.#isPressing = true;
        note();
      }),
    );
    // dragging a scrollbar ends without `pointerup`
    const release = ({ type, buttons }: PointerEvent) => {
      if (!this.#isPressing || (type === "pointermove" && buttons !== 0)) return;
      this.#isPressing = false;
      this.#lastUserInput = performance.now();
    };
    for (const type of ["pointerup", "pointercancel", "pointermove"]) {
      cleanup.add(listen(window, type, release, passive));
    }
    cleanup.add(
      listen(window, "keydown", (event: KeyboardEvent) => {
        if (isScrollKey(event)) note();
      }),
    );
    return () => {
      cleanup.run();
      this.touching = false;
      this.#isPressing = false;
    };
  }
}
