import { after, Cleanup, listen } from "@/platform/cleanup";
import type { Point } from "@/platform/point";

interface HoldOptions {
  /** Finds what can be pressed in the area; each names itself in `data-id`. */
  target: string;
  holdMs: number;
  /** A finger that moves further scrolls. */
  stillPx?: number;
  /** The right click does the same. */
  hasRightClick?: boolean;
  /** False where a mouse only clicks: holding its button then does nothing. */
  holdsMouse?: boolean;
  /** An element that can't be held takes every press as a tap, however long. */
  canHold?: (id: string) => boolean;
  onTap: (id: string) => void;
  onHold: (id: string, point: Point, pointerType: string) => void;
  /** A press ended before it was a long one. */
  onShort?: (reason: string, ms: number, pointerType: string) => void;
  /** The click that ended a long press did nothing. */
  onSwallowed?: () => void;
}

/** Tells taps from long presses on everything of one kind in an area, however much comes and goes there. */
export function watchHolds(area: HTMLElement, options: HoldOptions): () => void {
  const { target, holdMs, stillPx = Number.POSITIVE_INFINITY, hasRightClick, holdsMouse = true } = options;
  const canHold = ({ dataset }: HTMLElement) => options.canHold?.(dataset.id!) !== false;
  const cleanup = new Cleanup();
  let pressed: { item: HTMLElement; at: number; x: number; y: number; pointerType: string } | null = null;
  /** Set once a long press has acted: the click that follows it must not act again. */
  let isHeld = false;
  let stopTimer = () => {};
  cleanup.add(() => stopTimer());

  const itemOf = ({ target: element }: Event) => (element as Element).closest<HTMLElement>(target);
  const on = <E extends Event>(type: string, act: (event: E, item: HTMLElement) => void) =>
    cleanup.add(
      listen(area, type, (event: E) => {
        const item = itemOf(event);
        if (item) act(event, item);
      }),
    );
  const hold = (item: HTMLElement, point: Point, pointerType: string) => {
    stopTimer();
    pressed = null;
    isHeld = true;
    options.onHold(item.dataset.id!, point, pointerType);
  };
  const end = (reason: string) => {
    stopTimer();
    if (pressed) options.onShort?.(reason, Math.round(performance.now() - pressed.at), pressed.pointerType);
    pressed = null;
  };

  on("pointerdown", ({ clientX: x, clientY: y, pointerType, button }: PointerEvent, item) => {
    stopTimer();
    isHeld = false;
    pressed = null;
    if (button !== 0 || (pointerType === "mouse" && !holdsMouse) || !canHold(item)) return;
    pressed = { item, at: performance.now(), x, y, pointerType };
    stopTimer = after(holdMs, () => hold(item, { x, y }, pointerType));
  });
  on("pointermove", (event: PointerEvent) => {
    if (!pressed) return;
    const { x, y } = pressed;
    if (Math.max(Math.abs(event.clientX - x), Math.abs(event.clientY - y)) > stillPx) end("pointermove");
  });
  on("pointerup", () => end("pointerup"));
  on("pointercancel", () => end("pointercancel"));
  on("pointerout", (event: PointerEvent, item) => {
    if (!item.contains(event.relatedTarget as Node | null)) end("pointerleave");
  });
  on("click", ({ detail }: MouseEvent, item) => {
    // clicks by the keyboard have `detail` 0 and no press before them
    if (isHeld && detail > 0) options.onSwallowed?.();
    else options.onTap(item.dataset.id!);
    isHeld = false;
  });
  on("contextmenu", (event: PointerEvent, item) => {
    event.preventDefault();
    // phones raise it in the middle of a long press
    if (hasRightClick && !isHeld && canHold(item))
      hold(item, { x: event.clientX, y: event.clientY }, event.pointerType ?? "mouse");
  });
  return () => cleanup.run();
}
