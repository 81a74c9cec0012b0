import { type MouseEvent, type PointerEvent, useRef } from "react";
import { rowButtonId } from "./list-state";

const ROW_BUTTON = `[id^="${rowButtonId("")}"]`;

/** The id of the button in the row that an element belongs to. */
const rowOf = (element: EventTarget): string | undefined =>
  (element as Element).closest("li")?.querySelector(ROW_BUTTON)?.id;

/**
 * Handlers for the area around the rows. Browsers click whatever lies under the finger when it lifts: if a message has
 * moved the rows meanwhile, that is another chat. Then the pressed chat is opened instead, if its row is still there.
 */
export function usePressedRow() {
  const pressed = useRef<{ row?: string; isChat: boolean } | null>(null);
  return {
    onPointerDownCapture: ({ target }: PointerEvent) => {
      pressed.current = { row: rowOf(target), isChat: (target as Element).closest(ROW_BUTTON) !== null };
    },
    onClickCapture: (event: MouseEvent) => {
      const press = pressed.current;
      const hit = rowOf(event.target);
      // a click by keyboard or assistive technology (`detail` is 0) had no press before it
      if (!press || !hit || hit === press.row || event.detail === 0) return;
      event.preventDefault();
      event.stopPropagation();
      if (press.row && press.isChat) document.getElementById(press.row)?.click();
    },
  };
}
