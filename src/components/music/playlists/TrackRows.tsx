import { memo, type ReactNode, useEffect, useState } from "react";
import type { Track } from "@/server/api/records";

/** More than a screenful. */
const FIRST = 16;
/** So many more with each frame: few enough to be drawn between two. */
const STEP = 8;

interface TrackRowsProps {
  tracks: readonly Track[];
  children: (track: Track, index: number) => ReactNode;
}

/** Drawn once, while the pieces after it come. */
const Piece = memo(({ tracks, children, from, to }: TrackRowsProps & { from: number; to: number }) =>
  tracks.slice(from, to).map((track, index) => children(track, from + index)),
);

/** A list of tracks, however long: what one sees comes at once, the rest in the frames after it. */
export function TrackRows({ tracks, children }: TrackRowsProps) {
  const [steps, setSteps] = useState(0);
  const isComplete = FIRST + steps * STEP >= tracks.length;
  useEffect(() => {
    if (isComplete) return;
    const frame = requestAnimationFrame(() => setSteps(steps + 1));
    return () => cancelAnimationFrame(frame);
  }, [steps, isComplete]);
  return (
    <ul className="plate divided shrink-0 overflow-hidden">
      <Piece tracks={tracks} from={0} to={FIRST}>
        {children}
      </Piece>
      {Array.from({ length: steps }, (_, step) => (
        <Piece key={step} tracks={tracks} from={FIRST + step * STEP} to={FIRST + (step + 1) * STEP}>
          {children}
        </Piece>
      ))}
    </ul>
  );
}
