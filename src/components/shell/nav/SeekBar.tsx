/*
 * Draws an upright seek bar from the share that useSeeking works out; the hook's slider props
 * carry the role and the pointer handling, while this component adds the measure for a vertical
 * bar, the fill and a knob during a drag.
 */
import { classes } from "@/components/kit";
import { useSeeking } from "@/components/music/mini-player";

/**
 * With the bottom at 300, a height of 200 and the pointer at 250 this gives 0.25. It isn't clamped
 * here: a pointer below the bar gives a negative share.
 */
const shareAt = ({ bottom, height }: DOMRect, { clientY }: { clientY: number }) =>
  (bottom - clientY) / height;

/** Upright, filling from the bottom. */
export function SeekBar(props: { time: number; duration: number; isLive: boolean; className?: string }) {
  const { share, isDragged, canSeek, slider } = useSeeking({ ...props, isUpright: true, shareAt });
  return (
    <div
      {...slider}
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
      {isDragged && (
        <span
          data-knob
          className="lift-1 absolute left-1/2 size-3.5 -translate-x-1/2 translate-y-1/2 rounded-pill bg-primary"
          style={{ bottom: `${share * 100}%` }}
        />
      )}
    </div>
  );
}
