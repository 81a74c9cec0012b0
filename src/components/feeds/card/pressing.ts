import { swallowClick } from "@/components/conversation/row";
import { after, Cleanup, listen } from "@/platform/cleanup";
import { haptic } from "@/platform/host";

const HOLD_MS = 450;
const FARTHEST_PX = 8;

interface HeldCard {
  /** Called while the finger is still down. */
  onHold?: () => void;
  /** Called when the finger lifts: before that the page may not write to the clipboard. */
  onLift?: () => void;
}

/**
 * Waits for a finger or pen to rest on a card, and marks it then with "data-held". A mouse has the card's buttons, and
 * selects text.
 */
export function followHold(card: Element, press: PointerEvent, { onHold, onLift }: HeldCard): void {
  if (press.pointerType === "mouse" || !press.isPrimary) return;
  let hasHeld = false;
  const cleanup = new Cleanup();
  const stop = () => cleanup.run();
  const stopWaiting = after(HOLD_MS, () => {
    hasHeld = true;
    card.toggleAttribute("data-held", true);
    haptic("light");
    swallowClick();
    onHold?.();
  });
  cleanup.add(stopWaiting);
  cleanup.add(() => card.removeAttribute("data-held"));
  const onMove = ({ pointerId, clientX, clientY }: PointerEvent) => {
    const distance = Math.hypot(clientX - press.clientX, clientY - press.clientY);
    if (!hasHeld && pointerId === press.pointerId && distance > FARTHEST_PX) stop();
  };
  const onUp = () => {
    stop();
    if (hasHeld) onLift?.();
  };
  const capture = { capture: true };
  cleanup.add(listen(window, "pointermove", onMove, capture));
  cleanup.add(listen(window, "pointerup", onUp, capture));
  // the browser has begun to scroll, or there is a second finger
  cleanup.add(listen(window, "pointercancel", stop, capture));
  cleanup.add(listen(window, "pointerdown", stop, capture));
}
