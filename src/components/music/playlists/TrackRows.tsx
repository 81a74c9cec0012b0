import { type ReactNode, useEffect, useState } from "react";
import type { Track } from "@/server/api/records";

/** More than a screenful. */
const FIRST = 16;
/** So many more with each frame: few enough to be drawn between two. */
const STEP = 12;

interface TrackRowsProps {
  tracks: readonly Track[];
  children: (track: Track, index: number) => ReactNode;
}

/** A list of tracks, however long: what one sees comes at once, the rest in the frames after it. */
export function TrackRows({ tracks, children }: TrackRowsProps) {
  const [drawn, setDrawn] = useState(FIRST);
  const isComplete = drawn >= tracks.length;
  useEffect(() => {
    if (isComplete) return;
    const frame = requestAnimationFrame(() => setDrawn(drawn + STEP));
    return () => cancelAnimationFrame(frame);
  }, [drawn, isComplete]);
  return <ul className="plate divided shrink-0 overflow-hidden">{tracks.slice(0, drawn).map(children)}</ul>;
}
