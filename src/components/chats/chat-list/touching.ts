import { after, Cleanup, listen } from "@/platform/cleanup";
import { haptic } from "@/platform/host";
import {
  EDGE_ZONE_PX,
  hasMoved,
  isHorizontal,
  type RowSide,
  shiftUnderFinger,
  sideAfterTouch,
  type Travel,
} from "./gestures";
import { type ListState, setRow } from "./list-state";

const IGNORE_TAPS_AFTER_PRESS_MS = 800;
const IGNORE_TAPS_AFTER_MOVE_MS = 400;

interface TouchedRow {
  id: string;
  /** The part that slides aside. */
  element: HTMLElement;
  /** To which sides it may be pulled; none where it has no buttons. */
  sides: readonly RowSide[];
  longPressMs: number;
  onLongPress: (point: { x: number; y: number }) => void;
}

/**
 * Follows the first finger on a row: a long press, a pull to the side, or neither. It listens to the touched element
 * itself, which gets its touch events even when its row has been taken out of the page meanwhile.
 */
export function followTouch(list: ListState, event: TouchEvent, row: TouchedRow): void {
  list.dropTouch();
  const start = event.touches[0];
  if (!start || event.touches.length !== 1 || !event.target) return;
  const { element } = row;
  const startSide = list.openRow.get()?.id === row.id ? list.openRow.get()!.side : null;
  let canSlide = row.sides.length > 0 && start.clientX >= EDGE_ZONE_PX;
  let isPressing = true;
  let hasFired = false;
  let isSliding = false;

  const travelTo = (touch: Touch | undefined): Travel => ({
    dx: (touch?.clientX ?? start.clientX) - start.clientX,
    dy: (touch?.clientY ?? start.clientY) - start.clientY,
  });

  const cleanup = new Cleanup();
  list.dropTouch = () => cleanup.run();
  list.isTouched = true;
  cleanup.add(() => {
    list.isTouched = false;
  });
  const stopPressing = after(row.longPressMs, () => {
    isPressing = false;
    // the row may have risen to another place while the finger rested
    if (!element.isConnected) return;
    hasFired = true;
    list.taps.ignoreFor(IGNORE_TAPS_AFTER_PRESS_MS);
    haptic("light");
    row.onLongPress({ x: start.clientX, y: start.clientY });
  });
  cleanup.add(stopPressing);
  cleanup.add(() => {
    element.style.removeProperty("translate");
    element.style.removeProperty("transition");
  });

  const onMove = ({ touches }: TouchEvent) => {
    const travel = travelTo(touches[0]);
    if (isPressing && hasMoved(travel)) {
      isPressing = false;
      stopPressing();
    }
    if (hasFired || !canSlide || touches.length !== 1) return;
    if (!isSliding) {
      if (!hasMoved(travel)) return;
      // a touch that has begun to scroll never slides the row
      canSlide = isHorizontal(travel);
      if (!canSlide) return;
      isSliding = true;
      element.style.transition = "none";
    }
    const shift = shiftUnderFinger(startSide, travel.dx, row.sides);
    element.style.translate = `${shift}px`;
    const side = shift < 0 ? "left" : "right";
    if (shift !== 0 && row.sides.includes(side)) setRow(list.pulledRow, row.id, side);
  };

  const onEnd = ({ changedTouches }: TouchEvent) => {
    cleanup.run();
    if (hasFired) {
      // the long press has opened the menu: lifting the finger is no tap
      list.taps.ignoreFor(IGNORE_TAPS_AFTER_MOVE_MS);
      return;
    }
    const travel = travelTo(changedTouches[0]);
    if (!hasMoved(travel)) return;
    list.taps.ignoreFor(IGNORE_TAPS_AFTER_MOVE_MS);
    if (!canSlide) return;
    const side = sideAfterTouch(startSide, travel);
    if (side === startSide || (side && !row.sides.includes(side))) return;
    if (side) setRow(list.pulledRow, row.id, side);
    setRow(list.openRow, row.id, side);
  };

  cleanup.add(listen(event.target, "touchmove", onMove, { passive: true }));
  cleanup.add(listen(event.target, "touchend", onEnd));
  // the browser scrolls: the finger is no longer ours
  cleanup.add(listen(event.target, "touchcancel", () => cleanup.run()));
}

/** Whether a tap opens the chat: not right after a gesture, nor when it closes a row slid aside. */
export function isTapMeant(list: ListState, rowId: string): boolean {
  if (list.taps.isIgnoring()) return false;
  if (list.openRow.get()?.id === rowId) {
    list.openRow.set(null);
    list.taps.ignoreFor(IGNORE_TAPS_AFTER_MOVE_MS);
    return false;
  }
  // a row slid aside elsewhere closes, too: it would still be open when the user comes back
  list.openRow.set(null);
  return true;
}
