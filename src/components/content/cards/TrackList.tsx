/*
 * Lists a playlist's tracks inside its card, each row a play button with an optional button that
 * adds the track. It keeps no state: the caller passes in what is playing and what was added, and
 * hears of taps through `onPlay` and `onAdded`.
 */
import { Pause, Play } from "lucide-react";
import { AddToMyMusic } from "@/components/music/playlists";
import type { Track } from "@/server/api/records";

interface TrackListProps {
  tracks: readonly Track[];
  token: string;
  /** Each track can be added to the user's own music. */
  canAdd: boolean;
  /** Ids of the tracks added; kept outside the list, which may be closed and opened again. */
  added: readonly string[];
  onAdded: (trackId: string) => void;
  /**
   * Undefined when the player's track isn't in this list; then no row is marked.
   */
  currentId?: string;
  isPlaying: boolean;
  /**
   * Gets the position in `tracks`, not an id, so the caller must play from the same array in the
   * same order.
   */
  onPlay: (index: number) => void;
}

export function TrackList({
  tracks,
  token,
  canAdd,
  added,
  onAdded,
  currentId,
  isPlaying,
  onPlay,
}: TrackListProps) {
  return (
    <ul className="-mx-1 max-h-60 overflow-y-auto overscroll-contain">
      {tracks.map((track, index) => {
        // Stays true in a pause: the row is still marked as current, but its sign goes back to
        // play.
        const isCurrent = track.id === currentId;
        const Sign = isCurrent && isPlaying ? Pause : Play;
        return (
          <li key={track.id} className="flex items-center">
            <button
              type="button"
              aria-current={isCurrent || undefined}
              className="press flex min-h-10 min-w-0 flex-1 items-center gap-2.5 rounded-[10px] px-1.5 py-1 text-left hover:tint-8"
              onClick={() => onPlay(index)}
            >
              <Sign aria-hidden size={14} fill="currentColor" className={isCurrent ? "" : "opacity-60"} />
              <span className="min-w-0 flex-1">
                <span className="block truncate text-small font-semibold">{track.title}</span>
                {track.artist && <span className="block truncate text-tiny">{track.artist}</span>}
              </span>
            </button>
            {canAdd && (
              <AddToMyMusic
                trackId={track.id}
                token={token}
                isAdded={added.includes(track.id)}
                onAdded={() => onAdded(track.id)}
                className="hover:tint-10"
              />
            )}
          </li>
        );
      })}
    </ul>
  );
}
