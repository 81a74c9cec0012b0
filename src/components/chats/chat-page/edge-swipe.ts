import { useEffect, useEffectEvent } from "react";
import { Cleanup, listen } from "@/platform/cleanup";
import { SWIPE_EDGE_PX } from "@/platform/motion";
import { isOnDragged } from "@/platform/viewport";
import { type PaneMotion, paneAnimation } from "./PaneMotion";

/** What a touch from the edge turns out to be; a vertical one belongs to the feed's scrolling. */
export function judgeTouch(dx: number, dy: number): "waits" | "swipes" | "scrolls" {
  if (dy > 12 && dy > dx) return "scrolls";
  return dx < 10 || dx < 1.3 * dy ? "waits" : "swipes";
}

/** Far enough, or quick enough at the end. */
export const closesChat = (dx: number, width: number, pxPerMs: number): boolean =>
  dx > 0.35 * width || pxPerMs > 0.5;

const SHORTEST_REST_MS = 160;
/** How long the rest of the way takes. */
export function restOfSwipeMs(dx: number, width: number, isClosing: boolean, fullMs: number): number {
  const share = (isClosing ? width - dx : dx) / width;
  return Math.max(SHORTEST_REST_MS, fullMs * share);
}

interface Touched {
  x: number;
  y: number;
  width: number;
  dx: number;
  at: number;
  pxPerMs: number;
  isSwiping: boolean;
}

/** One finger from the left edge draws the open chat aside and uncovers the list. */
export function useEdgeSwipe(section: HTMLElement | null, motion: PaneMotion, close: () => void): void {
  const closeChat = useEffectEvent(close);
  useEffect(() => {
    if (!section) return;
    let touched: Touched | null = null;

    const begin = (event: TouchEvent) => {
      const [finger, another] = event.touches;
      if (touched?.isSwiping) {
        // the touched row was removed from the page, so its `touchend` never came
        if (!another) end();
        return;
      }
      touched = null;
      if (!finger || another || finger.clientX > SWIPE_EDGE_PX || !paneAnimation()?.swipe) return;
      if (isOnDragged(event)) return;
      const width = section.clientWidth || window.innerWidth;
      const { clientX: x, clientY: y } = finger;
      touched = { x, y, width, dx: 0, at: event.timeStamp, pxPerMs: 0, isSwiping: false };
    };
    const move = (event: TouchEvent) => {
      const finger = event.touches[0];
      if (!touched || !finger) return;
      const dx = Math.max(0, finger.clientX - touched.x);
      touched.pxPerMs = (dx - touched.dx) / Math.max(1, event.timeStamp - touched.at);
      touched.dx = dx;
      touched.at = event.timeStamp;
      if (!touched.isSwiping) {
        const verdict = judgeTouch(dx, Math.abs(finger.clientY - touched.y));
        if (verdict === "scrolls") touched = null;
        if (verdict !== "swipes" || !touched) return;
        touched.isSwiping = motion.startSwipe();
      }
      motion.swipeTo(dx / touched.width);
    };
    const end = () => {
      const last = touched;
      touched = null;
      const fullMs = paneAnimation()?.ms;
      if (!last?.isSwiping || !fullMs) return;
      const isClosing = closesChat(last.dx, last.width, last.pxPerMs);
      motion.endSwipe(isClosing, restOfSwipeMs(last.dx, last.width, isClosing, fullMs), closeChat);
    };

    const cleanup = new Cleanup();
    cleanup.add(listen(section, "touchstart", begin, { passive: true }));
    cleanup.add(listen(section, "touchmove", move, { passive: true }));
    cleanup.add(listen(section, "touchend", end));
    cleanup.add(listen(section, "touchcancel", end));
    return () => cleanup.run();
  }, [section, motion]);
}
