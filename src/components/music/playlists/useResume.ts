import { useEffect, useState } from "react";
import { on } from "@/platform/events";
import type { Playlist, PlaylistProgress } from "@/server/api/records";

/** Where the listener stopped: from the playlist's record, then from the player's events. */
export function useResume({ id, resume = null }: Pick<Playlist, "id" | "resume">): PlaylistProgress | null {
  const [heard, setHeard] = useState<{ record: typeof resume; place: PlaylistProgress } | null>(null);
  useEffect(
    () =>
      on("velk:playlist-place", ({ id: told, track_id, position }) => {
        if (told === id) setHeard({ record: resume, place: { track_id, position } });
      }),
    [id, resume],
  );
  // a newer record has replaced the one that this place belongs to
  return heard && heard.record === resume ? heard.place : resume;
}
