import { type KeyboardEvent, type PointerEvent, useEffect, useLayoutEffect, useRef, useState } from "react";
import { autoScrollStep, type Dragging, reorderStep, shiftsOf } from "./sorting";

interface DragState extends Dragging {
  pointerId: number;
  y: number;
  row: HTMLElement;
  scroller: HTMLElement | null;
  heights: ReadonlyMap<string, number>;
  frame: number;
}

const LIFTED_SCALE = 1.02;
const KEY_STEPS: Readonly<Record<string, 1 | -1>> = { ArrowUp: -1, ArrowDown: 1 };

/** The row that a grip or a list's entry belongs to is marked with "data-row". */
const rowOf = (element: Element) => element.closest<HTMLElement>("[data-row]");

/**
 * Sorting by hand. While a row is dragged the elements stay where they are, and only look moved: an element that
 * changes its place lets go of the pointer.
 */
export function useSorting(ids: readonly string[], onSort: (ids: readonly string[]) => void) {
  const drag = useRef<DragState | null>(null);
  const [moved, setMoved] = useState<{ id: string; shifts: ReadonlyMap<string, number> } | null>(null);
  const moveByKey = useRef<HTMLElement | null>(null);
  useEffect(() => () => cancelAnimationFrame(drag.current?.frame ?? 0), []);
  // React moves the row's element, which loses the focus by that
  useLayoutEffect(() => {
    moveByKey.current?.focus();
    moveByKey.current = null;
  });

  const follow = () => {
    const held = drag.current;
    if (!held) return;
    const heightOf = (id: string) => held.heights.get(id) ?? 0;
    const next = reorderStep(held, held.y, heightOf);
    const hasPassed = next.order !== held.order;
    Object.assign(held, next);
    const shifts = shiftsOf(ids, held.order, heightOf);
    const offset = (shifts.get(held.id) ?? 0) + held.y - held.startY;
    held.row.style.transform = `translateY(${offset}px) scale(${LIFTED_SCALE})`;
    if (hasPassed) setMoved({ id: held.id, shifts });
  };
  const scroll = () => {
    const held = drag.current;
    if (!held?.scroller) return;
    const step = autoScrollStep(held.y, held.scroller.getBoundingClientRect());
    if (step !== 0) {
      const before = held.scroller.scrollTop;
      held.scroller.scrollTop += step;
      const change = held.scroller.scrollTop - before;
      if (change !== 0) {
        held.startY -= change;
        follow();
      }
    }
    held.frame = requestAnimationFrame(scroll);
  };
  const end = ({ pointerId }: PointerEvent) => {
    const held = drag.current;
    if (held?.pointerId !== pointerId) return;
    cancelAnimationFrame(held.frame);
    held.row.style.transform = "";
    drag.current = null;
    setMoved(null);
    if (held.order !== ids) onSort(held.order);
  };

  const gripOf = (id: string) => ({
    onPointerDown(event: PointerEvent) {
      const row = rowOf(event.currentTarget);
      // a drag is going on: a second finger would pull at another row
      if (drag.current || event.button !== 0 || !row) return;
      event.preventDefault();
      try {
        event.currentTarget.setPointerCapture(event.pointerId);
      } catch {
        // the pointer is gone already; the event for its end still comes
      }
      const rows = row.parentElement?.querySelectorAll<HTMLElement>(":scope > [data-row]") ?? [];
      drag.current = {
        id,
        order: ids,
        startY: event.clientY,
        y: event.clientY,
        pointerId: event.pointerId,
        row,
        scroller: row.closest<HTMLElement>("[data-scroll]"),
        heights: new Map([...rows].map((entry) => [entry.dataset.row ?? "", entry.offsetHeight])),
        frame: requestAnimationFrame(scroll),
      };
      setMoved({ id, shifts: new Map() });
    },
    onPointerMove({ pointerId, clientY }: PointerEvent) {
      if (drag.current?.pointerId !== pointerId) return;
      drag.current.y = clientY;
      follow();
    },
    onPointerUp: end,
    onPointerCancel: end,
    onKeyDown(event: KeyboardEvent<HTMLElement>) {
      const step = KEY_STEPS[event.key];
      const at = ids.indexOf(id);
      const neighbour = step && ids[at + step];
      if (!neighbour || drag.current) return;
      event.preventDefault();
      moveByKey.current = event.currentTarget;
      onSort(ids.with(at, neighbour).with(at + step, id));
    },
  });
  return { gripOf, draggedId: moved?.id, shiftOf: (id: string) => moved?.shifts.get(id) ?? 0 };
}
