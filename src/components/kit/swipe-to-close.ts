import { useEffect, useEffectEvent, useState } from "react";
import { after, Cleanup, listen } from "@/platform/cleanup";
import { WIDE_SCREEN_QUERY } from "@/platform/viewport";

const THRESHOLD_PX = 120;
/** A flick closes however short it was. */
const FLICK_PX_PER_MS = 0.7;
/** From here on the finger draws the sheet; a little way up means scrolling. */
const START_PX = 6;
const UP_PX = 4;
const SLIDE = "transform 200ms cubic-bezier(0.2, 0.8, 0.2, 1)";
/** Just before the sheet has slid out, so that its owner takes it away unseen. */
const CLOSE_AFTER_MS = 170;
/** Whether the finger is on something that isn't at its top: the sheet itself or a list in it. */
function isScrolled(sheet: HTMLElement, { target }: Touch): boolean {
  for (let element = target as Element | null; element; element = element.parentElement) {
    if (element.scrollTop > 0) return true;
    if (element === sheet) return false;
  }
  return false;
}
/** Wide windows show panels in place of bottom sheets. */
const hasSheets = (): boolean => !matchMedia(WIDE_SCREEN_QUERY).matches;

/**
 * A finger that draws a bottom sheet down closes it. Gives the sheet's `ref`; while the sheet or a list in it isn't at
 * its top, the finger scrolls that.
 */
export function useSwipeToClose(
  close: () => void,
  thresholdPx = THRESHOLD_PX,
): (element: HTMLElement | null) => void {
  const [sheet, setSheet] = useState<HTMLElement | null>(null);
  const closeSheet = useEffectEvent(close);

  useEffect(() => {
    if (!sheet) return;
    let start: { y: number; at: number } | null = null;
    let isDrawn = false;

    const begin = ({ touches, timeStamp }: TouchEvent) => {
      const [finger, another] = touches;
      // a second finger doesn't take a drawn sheet over
      if (isDrawn) return;
      const isMeant = finger && !another && hasSheets() && !isScrolled(sheet, finger);
      start = isMeant ? { y: finger.clientY, at: timeStamp } : null;
    };
    const move = (event: TouchEvent) => {
      const [finger, another] = event.touches;
      if (!start || !finger || another) return;
      const dy = finger.clientY - start.y;
      if (!isDrawn) {
        if (dy < -UP_PX || isScrolled(sheet, finger)) start = null;
        if (!start || dy < START_PX) return;
        isDrawn = true;
        sheet.style.transition = "none";
      }
      if (event.cancelable) event.preventDefault(); // else the page scrolls along
      sheet.style.transform = `translateY(${Math.max(0, dy)}px)`;
    };
    const cleanup = new Cleanup();
    const end = ({ changedTouches, timeStamp }: TouchEvent) => {
      const last = start;
      start = null;
      if (!isDrawn || !last) return;
      isDrawn = false;
      const dy = (changedTouches[0]?.clientY ?? last.y) - last.y;
      const pxPerMs = dy / Math.max(1, timeStamp - last.at);
      const isClosing = dy > thresholdPx || pxPerMs > FLICK_PX_PER_MS;
      sheet.style.transition = SLIDE;
      sheet.style.transform = isClosing ? "translateY(110%)" : "";
      if (isClosing) cleanup.add(after(CLOSE_AFTER_MS, () => closeSheet()));
    };

    // React listens to touches passively, and a passive listener can't keep the page from scrolling
    cleanup.add(listen(sheet, "touchstart", begin, { passive: true }));
    cleanup.add(listen(sheet, "touchmove", move, { passive: false }));
    cleanup.add(listen(sheet, "touchend", end));
    cleanup.add(listen(sheet, "touchcancel", end));
    return () => cleanup.run();
  }, [sheet, thresholdPx]);

  return setSheet;
}
