import { type PointerEvent, useLayoutEffect, useRef, useState } from "react";
import { isMotionReduced } from "@/platform/motion";
import type { NavTabId } from "@/server/api/records";
import { moveTab, slotAt } from "./order";

/** Shorter moves belong to a tap: no finger keeps quite still. */
const STILL_PX = 6;
const SLIDE = { duration: 200, easing: "cubic-bezier(0.2, 0, 0, 1)" };

type Order = readonly NavTabId[];

interface Drag {
  id: NavTabId;
  order: Order;
  /** The tab's left edge inside the dock, in pixels. */
  left: number;
}

/** Drags the tabs of a dock sideways; `onDrop` gets an order that differs from the one before. */
export function useTabDragging(shown: Order, onDrop: (order: Order) => void) {
  const dock = useRef<HTMLUListElement>(null);
  const press = useRef<{ id: NavTabId; startX: number; grabbedAt: number } | null>(null);
  const [drag, setDrag] = useState<Drag | null>(null);
  const order = drag?.order ?? shown;

  const begin = (id: NavTabId) => (event: PointerEvent) => {
    if (!dock.current || event.button !== 0 || press.current) return;
    const { left, width } = dock.current.getBoundingClientRect();
    const edge = (shown.indexOf(id) * width) / shown.length;
    press.current = { id, startX: event.clientX, grabbedAt: event.clientX - left - edge };
    // captured by the dock: the dragged tab is moved within the page, which would end its capture
    dock.current.setPointerCapture(event.pointerId);
  };
  const move = ({ clientX }: PointerEvent) => {
    if (!press.current || !dock.current) return;
    const { id, startX, grabbedAt } = press.current;
    if (!drag && Math.abs(clientX - startX) < STILL_PX) return;
    const { left, width } = dock.current.getBoundingClientRect();
    const slot = width / order.length;
    const edge = Math.min(width - slot, Math.max(0, clientX - left - grabbedAt));
    setDrag({ id, order: moveTab(order, id, slotAt(edge, slot, order.length)), left: edge });
  };
  /** Drops at the last known place: "pointercancel", when the browser scrolls instead, carries none. */
  const end = () => {
    press.current = null;
    if (!drag) return;
    setDrag(null);
    if (drag.order.join() !== shown.join()) onDrop(drag.order);
  };
  return {
    dock,
    order,
    drag,
    begin,
    dockEvents: { onPointerMove: move, onPointerUp: end, onPointerCancel: end },
  };
}

/** Lets tabs glide to their new places. `heldId` is under the finger, `focusId` keeps the focus while it moves. */
export function useGlidingTabs(
  dock: { current: HTMLElement | null },
  order: Order,
  heldId: NavTabId | undefined,
  focusId: { current: NavTabId | null },
): void {
  const last = useRef(order);
  useLayoutEffect(() => {
    const before = last.current;
    last.current = order;
    if (!dock.current || before === order) return;
    const slot = dock.current.clientWidth / order.length;
    for (const tab of dock.current.querySelectorAll<HTMLElement>("[data-dock-tab]")) {
      const id = tab.dataset.dockTab as NavTabId;
      if (id === focusId.current && document.activeElement === document.body) {
        tab.querySelector("button")?.focus({ preventScroll: true });
      }
      const places = before.indexOf(id) - order.indexOf(id);
      if (id === heldId || before.length !== order.length || places === 0 || isMotionReduced()) continue;
      // the tab may still be gliding from the last move: it goes on from where it is seen
      const offset = new DOMMatrix(getComputedStyle(tab).transform).m41;
      for (const animation of tab.getAnimations()) animation.cancel();
      tab.animate({ transform: [`translateX(${places * slot + offset}px)`, "none"] }, SLIDE);
    }
  }, [dock, order, heldId, focusId]);
}
