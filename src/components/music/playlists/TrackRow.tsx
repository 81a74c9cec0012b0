import { Pause, Play } from "lucide-react";
import type { ReactNode } from "react";
import { classes } from "@/components/kit";
import type { Track } from "@/server/api/records";
import { currentTrack, formatTime, type PlayerState, usePlayerSelector } from "@/stores/player";

/** Not while a station plays the same track: pressing the row couldn't pause that. */
const isHeard = (state: PlayerState, id: string) => !state.live && currentTrack(state)?.id === id;

interface TrackRowProps {
  track: Pick<Track, "id" | "title">;
  /** Below the title. */
  hint?: ReactNode;
  onPlay: () => void;
  /** The row's own buttons. */
  children?: ReactNode;
}

/** A track that plays when it is tapped. While it does, it alone is drawn anew. */
export function TrackRow({ track: { id, title }, hint, onPlay, children }: TrackRowProps) {
  const isCurrent = usePlayerSelector((state) => isHeard(state, id));
  const isPlaying = usePlayerSelector((state) => state.playing && isHeard(state, id));
  const Sign = isPlaying ? Pause : Play;
  return (
    // with large text the row's own buttons stand below its name
    <li className="flex min-h-14 flex-wrap items-center justify-end pr-2 transition-colors [contain-intrinsic-size:auto_3.5rem] [content-visibility:auto] has-[>button:hover]:bg-ink/4 has-[>button:active]:bg-ink/8">
      <button
        type="button"
        aria-current={isCurrent || undefined}
        // many double-click a track to hear it: the second click would pause it again
        onClick={({ detail }) => detail < 2 && onPlay()}
        className="focus-inside flex min-w-0 flex-[1_1_9rem] items-center gap-3 self-stretch py-2 pr-2 pl-4 text-left"
      >
        <span
          className={classes(
            "grid size-9 shrink-0 place-items-center rounded-[12px] transition-colors",
            isCurrent ? "bg-accent text-accent-foreground" : "bg-surface-4 text-ink",
          )}
        >
          <Sign aria-hidden size={15} fill="currentColor" strokeWidth={isPlaying ? 0 : undefined} />
        </span>
        <span className="grid min-w-0 flex-1 gap-0.5">
          <span className="truncate text-row">{title}</span>
          {hint && <span className="truncate text-small text-muted-foreground">{hint}</span>}
        </span>
        {isCurrent && <Clock />}
      </button>
      {children}
    </li>
  );
}

function Clock() {
  const time = usePlayerSelector((state) => (state.duration > 0 ? formatTime(state.time) : null));
  return time && <span className="figures shrink-0 text-small text-muted-foreground">{time}</span>;
}
