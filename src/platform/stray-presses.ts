import { listen } from "@/platform/cleanup";

/** The second press of a double click comes within this time and distance. */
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
 * A quick second press is meant for what stood there at the first one. Its click does nothing if something else has
 * appeared or moved there since. Listens until undone.
 */
export function dropStrayPresses(): () => void {
  let last: Click | null = null;
  const check = (event: PointerEvent) => {
    const { detail, pointerType, timeStamp: at, clientX: x, clientY: y } = event;
    // clicks by the keyboard have `detail` 0; a click on a label raises another one on its field at the same time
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
