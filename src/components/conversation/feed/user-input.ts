import { Cleanup, listen } from "@/platform/cleanup";

/** So long after it, a scrolling may still be the user's: a flick goes on by itself. */
const RECENT_MS = 900;
/** Tab leads to what stands out of sight, and the view goes along. */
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

  /** Whatever scrolls from now on isn't what was begun before; a finger that is still there goes on. */
  forget(): void {
    this.#lastUserInput = Number.NEGATIVE_INFINITY;
  }

  /** `onInput` hears of each beginning. */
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
    // also on the scrollbar, and with text being selected past the edge
    cleanup.add(
      listen(feed, "pointerdown", () => {
        this.#isPressing = true;
        note();
      }),
    );
    // a scrollbar swallows the end of its press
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
