import { type KeyboardEvent, type PointerEvent, useState } from "react";
import { classes } from "@/components/kit";
import { useT } from "@/platform/i18n";
import { formatTime, seekTo } from "@/stores/player";

const KEY_STEP_SECONDS = 5;

/** Upright, filling from the bottom. A drag seeks when it is let go. */
export function SeekBar(props: { time: number; duration: number; isLive: boolean; className?: string }) {
  const { time, duration, isLive } = props;
  const t = useT();
  /** The dragged share, 0 to 1. */
  const [dragged, setDragged] = useState<number | null>(null);
  const canSeek = duration > 0 && !isLive;
  const share = dragged ?? (duration > 0 ? Math.min(1, time / duration) : 0);
  const clock = duration > 0 ? `${formatTime(time)} / ${formatTime(duration)}` : formatTime(time);

  const shareAt = ({ currentTarget, clientY }: PointerEvent) => {
    const { bottom, height } = currentTarget.getBoundingClientRect();
    return height > 0 ? Math.min(1, Math.max(0, (bottom - clientY) / height)) : 0;
  };
  const startDrag = (event: PointerEvent) => {
    if (!canSeek || event.button !== 0) return;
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
    if (!step || !canSeek) return;
    event.preventDefault();
    seekTo(time + step * KEY_STEP_SECONDS);
  };

  return (
    <div
      role="slider"
      tabIndex={canSeek ? 0 : -1}
      title={clock}
      aria-label={t("Перемотка")}
      aria-orientation="vertical"
      aria-valuemin={0}
      aria-valuemax={100}
      aria-valuenow={Math.round(share * 100)}
      aria-valuetext={clock}
      aria-disabled={!canSeek}
      onPointerDown={startDrag}
      onPointerMove={(event) => dragged !== null && setDragged(shareAt(event))}
      onPointerUp={endDrag}
      onPointerCancel={() => setDragged(null)}
      onKeyDown={stepByKey}
      className={classes(
        "group relative w-7 touch-none rounded-pill select-none pointer-coarse:w-11",
        canSeek && "cursor-pointer",
        props.className,
      )}
    >
      <span className="absolute inset-y-0 left-1/2 w-1 -translate-x-1/2 overflow-clip rounded-pill bg-ink/14">
        <span
          data-fill
          className="absolute inset-0 origin-bottom rounded-pill bg-primary"
          style={{ transform: `scaleY(${share})` }}
        />
      </span>
      {dragged !== null && (
        <span
          data-knob
          className="lift-1 absolute left-1/2 size-3.5 -translate-x-1/2 translate-y-1/2 rounded-pill bg-primary"
          style={{ bottom: `${share * 100}%` }}
        />
      )}
    </div>
  );
}
