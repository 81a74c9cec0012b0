import type { Track } from "@/server/api/records";
import { readCache, writeCache } from "@/server/cache";

const MOST_PLAYLISTS = 10;

/** A playlist's tracks as they were last seen, or null. */
export function readCachedTracks(playlistId: string): Track[] | null {
  const tracks = readCache("playlistTracks")?.[playlistId];
  return Array.isArray(tracks) ? tracks : null;
}

/** Keeps the tracks of the playlists that were opened last; what is seen again keeps its turn. */
export function writeCachedTracks(playlistId: string, tracks: readonly Track[]): void {
  const kept = { ...readCache("playlistTracks"), [playlistId]: [...tracks] };
  const [oldest, ...others] = Object.keys(kept);
  if (oldest !== undefined && others.length >= MOST_PLAYLISTS) delete kept[oldest];
  writeCache("playlistTracks", kept);
}
