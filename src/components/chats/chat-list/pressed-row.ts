import { type MouseEvent, type PointerEvent, useRef } from "react";
import { rowButtonId } from "./list-state";

const ROW_BUTTON = `[id^="${rowButtonId("")}"]`;

/** As long as a second press may still belong to a double click. */
const DOUBLE_CLICK_MS = 500;
const SAME_PLACE_PX = 5;

/** The id of the button in the row that an element belongs to. */
const rowOf = (element: EventTarget): string | undefined =>
  (element as Element).closest("li")?.querySelector(ROW_BUTTON)?.id;

/**
 * Handlers for the area around the rows. Browsers click whatever lies under the finger when it lifts: if a message has
 * moved the rows meanwhile, that is another chat. Then the pressed chat is opened instead, if its row is still there.
 *
 * Some people double-click everything. Where only unread chats are shown, the first press takes its row away: the
 * second one would open the next chat, and mark it as read.
 */
export function usePressedRow() {
  const pressed = useRef<{ row?: string; isChat: boolean } | null>(null);
  const last = useRef({ row: undefined as string | undefined, at: Number.NEGATIVE_INFINITY, x: 0, y: 0 });
  return {
    onPointerDownCapture: (event: PointerEvent) => {
      const { target, timeStamp: at, clientX: x, clientY: y } = event;
      const row = rowOf(target);
      const before = last.current;
      const isSecond =
        at - before.at < DOUBLE_CLICK_MS && Math.hypot(x - before.x, y - before.y) < SAME_PLACE_PX;
      // a row that still stands was only scrolled away: the next chat is meant
      const isGone = before.row !== undefined && !document.getElementById(before.row);
      if (isSecond && isGone) {
        pressed.current = { isChat: false };
        event.stopPropagation();
        return;
      }
      last.current = { row, at, x, y };
      pressed.current = { row, isChat: (target as Element).closest(ROW_BUTTON) !== null };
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
