import { type KeyboardEvent, type PointerEvent, useState } from "react";
import { classes } from "@/components/kit";
import { useT } from "@/platform/i18n";
import { formatTime, seekTo } from "@/stores/player";

const KEY_STEP_SECONDS = 5;

export interface PlayerProgressProps {
  /** Seconds. */
  time: number;
  /** Seconds; 0 until it is known. */
  duration: number;
  /** A station can't be sought. */
  live: boolean;
  className?: string;
}

/** How far the item has come. A drag seeks when it is let go. */
export function PlayerProgress({ time, duration, live, className }: PlayerProgressProps) {
  const t = useT();
  /** The dragged share, 0 to 1. */
  const [dragged, setDragged] = useState<number | null>(null);
  if (live) return <div className={classes("h-1 rounded-pill bg-ink/14", className)} />;
  const share = dragged ?? (duration > 0 ? Math.min(1, time / duration) : 0);

  const shareAt = ({ currentTarget, clientX }: PointerEvent) => {
    const { left, width } = currentTarget.getBoundingClientRect();
    return width > 0 ? Math.min(1, Math.max(0, (clientX - left) / width)) : 0;
  };
  const startDrag = (event: PointerEvent) => {
    if (duration <= 0 || event.button !== 0) return;
    event.stopPropagation();
    try {
      event.currentTarget.setPointerCapture(event.pointerId);
    } catch {
      // the pointer is gone already; its end still arrives here
    }
    setDragged(shareAt(event));
  };
  const endDrag = (event: PointerEvent) => {
    if (dragged === null) return;
    seekTo(shareAt(event) * duration);
    setDragged(null);
  };
  const stepByKey = (event: KeyboardEvent) => {
    const step = { ArrowUp: 1, ArrowRight: 1, ArrowDown: -1, ArrowLeft: -1 }[event.key];
    if (!step || duration <= 0) return;
    event.preventDefault();
    seekTo(time + step * KEY_STEP_SECONDS);
  };
  return (
    <div
      role="slider"
      tabIndex={duration > 0 ? 0 : -1}
      aria-label={t("Перемотка")}
      aria-valuemin={0}
      aria-valuemax={100}
      aria-valuenow={Math.round(share * 100)}
      aria-valuetext={formatTime(share * duration)}
      aria-disabled={duration <= 0}
      onPointerDown={startDrag}
      onPointerMove={(event) => dragged !== null && setDragged(shareAt(event))}
      onPointerUp={endDrag}
      onPointerCancel={() => setDragged(null)}
      onKeyDown={stepByKey}
      className={classes(
        "relative flex h-4 touch-none items-center select-none",
        duration > 0 && "cursor-pointer",
        className,
      )}
    >
      <span className="h-1 w-full overflow-clip rounded-pill bg-ink/14">
        <span
          data-fill
          className="block h-full origin-left rounded-pill bg-primary"
          style={{ transform: `scaleX(${share})` }}
        />
      </span>
      {dragged !== null && (
        <span
          data-knob
          className="lift-1 absolute size-3.5 -translate-x-1/2 rounded-pill bg-primary"
          style={{ left: `${share * 100}%` }}
        />
      )}
    </div>
  );
}
