import { Cleanup, listen } from "@/platform/cleanup";
import { isTouchFirst } from "@/platform/host";
import { isMotionReduced } from "@/platform/motion";
import { isTextField } from "./text-fields";

const LEAST_HEIGHT_PX = 200;
/** Some devices report the sizes of before a rotation for a while. */
const ROTATION_CHECKS_MS = [0, 120, 350, 700];
/** By then the on-screen keyboard has taken its room. */
const CENTRE_DELAY_MS = 250;

/** Engines from this version on let the keyboard resize the page itself: the visible viewport may lag behind. */
function resizesWithKeyboard(agent: string): boolean {
  const version = /Chrome\/(\d+)/.exec(agent)?.[1];
  return version !== undefined && Number(version) >= 108;
}

/** Publishes the usable height: the layout follows `--app-height` instead of the window. */
export function updateAppHeight(): void {
  let height = window.visualViewport?.height ?? window.innerHeight;
  if (resizesWithKeyboard(navigator.userAgent)) height = Math.max(height, window.innerHeight);
  const rounded = Math.round(Math.max(LEAST_HEIGHT_PX, height));
  document.documentElement.style.setProperty("--app-height", `${rounded}px`);
}

/** Keeps the page's height current from now on; gives the undo. */
export function watchAppHeight(): () => void {
  const cleanup = new Cleanup();
  const viewport = window.visualViewport;
  if (viewport) {
    cleanup.add(listen(viewport, "resize", updateAppHeight));
    cleanup.add(listen(viewport, "scroll", updateAppHeight));
  }
  cleanup.add(listen(window, "resize", updateAppHeight));
  cleanup.add(
    listen(window, "orientationchange", () => {
      for (const delay of ROTATION_CHECKS_MS) setTimeout(updateAppHeight, delay);
    }),
  );
  updateAppHeight();
  return () => cleanup.run();
}

/**
 * Brings a text field to the middle of its scrolling area when it takes the focus, above a keyboard on the screen; gives
 * the undo. With a mouse, a field in sight stays where it is: moved away from under the pointer, it would select all of
 * its text, and a second click would hit something else.
 * This scrolls every ancestor that can be scrolled, "overflow: hidden" ones too: containers that fill the window
 * clip instead.
 */
export function centreFocusedFields(): () => void {
  return listen(
    document,
    "focusin",
    ({ target }) => {
      if (!isTextField(target)) return;
      setTimeout(() => {
        if (document.activeElement !== target) return;
        target.scrollIntoView({
          block: isTouchFirst() ? "center" : "nearest",
          behavior: isMotionReduced() ? "auto" : "smooth",
        });
      }, CENTRE_DELAY_MS);
    },
    { capture: true },
  );
}
