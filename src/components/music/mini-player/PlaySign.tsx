import { Pause, Play } from "lucide-react";

/** What a press on the main button does. */
export const PlaySign = ({ isPlaying, size }: { isPlaying: boolean; size: number }) =>
  isPlaying ? (
    <Pause size={size} fill="currentColor" strokeWidth={0} />
  ) : (
    // moved by a pixel: the triangle's weight lies on the left
    <Play size={size} fill="currentColor" className="translate-x-px" />
  );
