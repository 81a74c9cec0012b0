import { type MouseEvent, type TouchEvent, useLayoutEffect, useState } from "react";
import { Cleanup, listen } from "@/platform/cleanup";

/** Browsers make a click out of a touch up to so much later. */
const GHOST_CLICK_MS = 700;
/** Some phones report the long press that opened the menu once more, as a right click: it must not close the menu. */
const OWN_LONG_PRESS_MS = 1000;

const isUnderFinger = ({ currentTarget, changedTouches }: TouchEvent): boolean => {
  const finger = changedTouches[0];
  return !finger || currentTarget.contains(document.elementFromPoint(finger.clientX, finger.clientY));
};

/** Reads the touches of the whole page for as long as one menu is open. */
class TapGuard {
  readonly openedAt = performance.now();
  #touchedAt = Number.NEGATIVE_INFINITY;
  #hasScrolled = false;

  /** Listens to the whole page: the finger whose long press opened the menu is still down, and outside of it. */
  watch = (): (() => void) => {
    const cleanup = new Cleanup();
    const options = { capture: true, passive: true };
    const on = (type: string, act: () => void) => cleanup.add(listen(document, type, act, options));
    on("touchend", () => {
      this.#touchedAt = performance.now();
    });
    on("pointerdown", () => {
      this.#hasScrolled = false;
    });
    // the finger scrolls the menu, and its touch still ends on the entry below it
    on("pointercancel", () => {
      this.#hasScrolled = true;
    });
    return () => cleanup.run();
  };

  /** For the end of a touch. */
  viaTouch = (act: () => void) => (event: TouchEvent) => {
    event.stopPropagation();
    if (this.#hasScrolled) return;
    if (event.cancelable) event.preventDefault();
    if (isUnderFinger(event)) act();
  };

  /** For a click; one that a touch has left behind does nothing. */
  viaClick = (act: () => void) => (event: MouseEvent) => {
    event.stopPropagation();
    if (performance.now() - this.#touchedAt > GHOST_CLICK_MS) act();
  };

  /** For a right click on the layer around the menu. */
  viaContextMenu = (act: () => void) => (event: MouseEvent) => {
    event.preventDefault();
    event.stopPropagation();
    if (performance.now() - this.openedAt > OWN_LONG_PRESS_MS) act();
  };

  /** For a press of the mouse: the message field keeps the focus. */
  keepFocus = (event: MouseEvent): void => event.preventDefault();
}

export type MenuTapGuard = Pick<
  TapGuard,
  "openedAt" | "viaTouch" | "viaClick" | "viaContextMenu" | "keepFocus"
>;

/** For a menu that a long press opens over the composer: what was meant for it, and what the last finger left behind. */
export function useMenuTapGuard(): MenuTapGuard {
  const [guard] = useState(() => new TapGuard());
  useLayoutEffect(() => guard.watch(), [guard]);
  return guard;
}
