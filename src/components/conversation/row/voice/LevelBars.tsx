import { WAVEFORM_BARS } from "./waveform";

const HIGHEST_PX = 22;
const LOWEST_PX = 3;
/** All bars but the last have a pixel beside them. */
const BAR_WIDTH = `calc((100cqw - ${WAVEFORM_BARS - 1}px) / ${WAVEFORM_BARS})`;
/** The round ends stand out by half a bar at either side. */
const ENDS_PX = 3;

/** One line a bar, from the middle up and down. */
const drawBars = (levels: readonly number[]): string =>
  levels
    .map((level, bar) => {
      const line = Math.max(LOWEST_PX, Math.round(level * HIGHEST_PX)) - ENDS_PX;
      return `M${bar + 0.5} ${(HIGHEST_PX - line) / 2}v${line || 0.01}`;
    })
    .join("");

interface LevelBarsProps {
  levels: readonly number[];
  /** Share of what has been heard. */
  progress: number;
}

/** How loud a recording is: two drawings instead of forty elements, since a chat may hold many recordings. */
export function LevelBars({ levels, progress }: LevelBarsProps) {
  const heard = Math.round(progress * WAVEFORM_BARS);
  const path = drawBars(levels);
  return (
    <svg
      aria-hidden
      viewBox={`0 0 ${WAVEFORM_BARS} ${HIGHEST_PX}`}
      preserveAspectRatio="none"
      stroke="currentColor"
      strokeLinecap="round"
      className="block w-full overflow-visible"
      style={{ height: HIGHEST_PX, strokeWidth: BAR_WIDTH }}
    >
      <path d={path} vectorEffect="non-scaling-stroke" opacity={0.45} />
      {heard > 0 && (
        <path d={drawBars(levels.slice(0, heard))} vectorEffect="non-scaling-stroke" opacity={0.95} />
      )}
    </svg>
  );
}
