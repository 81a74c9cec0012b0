import { type KeyboardEvent, type PointerEvent, useState } from "react";
import { useT } from "@/platform/i18n";
import { formatTime, seekTo } from "@/stores/player";

const KEY_STEP_SECONDS = 5;
const KEY_STEPS: Readonly<Record<string, number>> = {
  ArrowUp: 1,
  ArrowRight: 1,
  ArrowDown: -1,
  ArrowLeft: -1,
};

interface Seeking {
  /** Seconds. */
  time: number;
  /** Seconds; 0 until it is known. */
  duration: number;
  /** A station can't be sought. */
  isLive: boolean;
  isUpright?: boolean;
  /** How far along the bar the pointer is: below 0 and above 1 beside it. */
  shareAt: (box: DOMRect, pointer: { clientX: number; clientY: number }) => number;
}

/** What every bar does that shows and changes the player's position. A drag seeks when it is let go. */
export function useSeeking({ time, duration, isLive, isUpright = false, shareAt }: Seeking) {
  const t = useT();
  /** The dragged share, 0 to 1. */
  const [dragged, setDragged] = useState<number | null>(null);
  const canSeek = duration > 0 && !isLive;
  const share = dragged ?? (duration > 0 ? Math.min(1, time / duration) : 0);
  const clock = duration > 0 ? `${formatTime(time)} / ${formatTime(duration)}` : formatTime(time);

  const read = (event: PointerEvent) => {
    const place = shareAt(event.currentTarget.getBoundingClientRect(), event);
    // a bar without a size has no places
    return Number.isFinite(place) ? Math.min(1, Math.max(0, place)) : 0;
  };
  const slider = {
    role: "slider",
    tabIndex: canSeek ? 0 : -1,
    title: clock,
    "aria-label": t("Перемотка"),
    "aria-orientation": isUpright ? "vertical" : "horizontal",
    "aria-valuemin": 0,
    "aria-valuemax": 100,
    "aria-valuenow": Math.round(share * 100),
    "aria-valuetext": clock,
    "aria-disabled": !canSeek,
    onPointerDown(event: PointerEvent) {
      if (!canSeek || event.button !== 0) return;
      try {
        event.currentTarget.setPointerCapture(event.pointerId);
      } catch {
        // the pointer is gone already; the event for its end still comes
      }
      setDragged(read(event));
    },
    onPointerMove: (event: PointerEvent) => dragged !== null && setDragged(read(event)),
    onPointerUp(event: PointerEvent) {
      if (dragged === null) return;
      seekTo(read(event) * duration);
      setDragged(null);
    },
    onPointerCancel: () => setDragged(null),
    onKeyDown(event: KeyboardEvent) {
      const step = KEY_STEPS[event.key];
      if (!step || !canSeek) return;
      event.preventDefault();
      seekTo(time + step * KEY_STEP_SECONDS);
    },
  } as const;
  return { share, isDragged: dragged !== null, canSeek, slider };
}
