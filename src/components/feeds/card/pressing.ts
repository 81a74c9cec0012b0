import { swallowClick } from "@/components/conversation/row";
import { after, Cleanup, listen } from "@/platform/cleanup";
import { copyText } from "@/platform/files";
import { haptic } from "@/platform/host";
import { translate } from "@/platform/i18n";
import { toast } from "@/platform/toast";
import type { Post } from "@/server/api/records";

const HOLD_MS = 450;
const FARTHEST_PX = 8;

export async function copyPostText({ content }: Pick<Post, "content">): Promise<void> {
  const text = content?.trim();
  if (!text) return;
  try {
    await copyText(text);
    toast.success(translate("Скопировано"));
  } catch {
    toast.error(translate("Не удалось скопировать"));
  }
}

interface HeldCard {
  /** While the finger still rests. */
  onHold?: () => void;
  /** When it lifts: only then the page may write to the clipboard. */
  onLift?: () => void;
}

/** Waits for a finger or pen to rest on a card. A mouse has the card's buttons, and selects text. */
export function followHold(press: PointerEvent, { onHold, onLift }: HeldCard): void {
  if (press.pointerType === "mouse" || !press.isPrimary) return;
  let hasHeld = false;
  const cleanup = new Cleanup();
  const stop = () => cleanup.run();
  const stopWaiting = after(HOLD_MS, () => {
    hasHeld = true;
    haptic("light");
    swallowClick();
    onHold?.();
  });
  cleanup.add(stopWaiting);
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
  // the browser scrolls, or a second finger means something else
  cleanup.add(listen(window, "pointercancel", stop, capture));
  cleanup.add(listen(window, "pointerdown", stop, capture));
}
