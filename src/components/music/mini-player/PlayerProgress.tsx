import type { PointerEvent } from "react";
import { classes } from "@/components/kit";
import { useSeeking } from "./useSeeking";

interface PlayerProgressProps {
  /** Seconds. */
  time: number;
  /** Seconds; 0 until it is known. */
  duration: number;
  /** A station can't be sought: its bar takes no pointer. */
  live: boolean;
  /** Fills the bar for a station, too. */
  isAlwaysFilled?: boolean;
}

const shareAt = ({ left, width }: DOMRect, { clientX }: { clientX: number }) => (clientX - left) / width;

/** How far the item has come, across the player's edge. */
export function PlayerProgress({ time, duration, live, isAlwaysFilled }: PlayerProgressProps) {
  const { share, isDragged, canSeek, slider } = useSeeking({ time, duration, isLive: live, shareAt });
  const bar = (isFilled = true) => (
    <span className="block h-1 w-full overflow-clip rounded-pill bg-ink/14">
      {isFilled && (
        <span
          className="block h-full origin-left rounded-pill bg-primary"
          style={{ transform: `scaleX(${share})` }}
        />
      )}
    </span>
  );
  if (live) return <div className="my-1.5">{bar(isAlwaysFilled === true)}</div>;
  const startDrag = (event: PointerEvent) => {
    // else the press would also reach the player below the bar
    if (canSeek) event.stopPropagation();
    slider.onPointerDown(event);
  };
  return (
    <div
      {...slider}
      onPointerDown={startDrag}
      className={classes(
        "relative flex h-4 touch-none items-center select-none",
        canSeek && "cursor-pointer",
      )}
    >
      {bar()}
      {isDragged && (
        <span
          className="lift-1 absolute size-3.5 -translate-x-1/2 rounded-pill bg-primary"
          style={{ left: `${share * 100}%` }}
        />
      )}
    </div>
  );
}
