import { listen } from "@/platform/cleanup";

/** Within a double click's time, and as far as a finger trembles. */
const SOON_MS = 400;
const NEAR_PX = 12;

const CONTROLS = "button, a, label, input, textarea, summary, [role=button], [role=menuitem], [role=option]";

interface Click {
  at: number;
  x: number;
  y: number;
  control: Element | null;
}

/**
 * Whoever presses twice means what was there at the first time. A second click at once at the same place does nothing
 * when something else has appeared or moved there by then. Listens until undone.
 */
export function dropStrayPresses(): () => void {
  let last: Click | null = null;
  const check = (event: PointerEvent) => {
    const { detail, pointerType, timeStamp: at, clientX: x, clientY: y } = event;
    // keys click without a press, and so does a label on its field
    if (detail === 0 || at === last?.at) return;
    const control = event.target instanceof Element ? event.target.closest(CONTROLS) : null;
    const isSecond =
      last !== null &&
      (detail > 1 || pointerType === "touch") &&
      at - last.at < SOON_MS &&
      Math.hypot(x - last.x, y - last.y) < NEAR_PX;
    if (isSecond && control !== last?.control) {
      event.preventDefault();
      event.stopPropagation();
    } else last = { at, x, y, control };
  };
  return listen(window, "click", check, { capture: true });
}
