import { raise } from "@/platform/events";
import { api } from "@/server/api";
import type { PlaylistCounters, PlaylistProgress, Track } from "@/server/api/records";
import {
  currentTrack,
  getPlayerState,
  getPlaySource,
  isCurrentTrack,
  type PlayerTrack,
  type PlaySource,
  playQueue,
} from "@/stores/player";
import { keepPlaces } from "./progress";

// called here: the build would leave out a module that is only imported
keepPlaces();

export const toPlayerTrack = (
  { id, file_url, title, artist }: Track,
  source: PlayerTrack["source"],
  token?: string,
): PlayerTrack => ({ id, raw: file_url, title, source, ...(artist && { artist }), ...(token && { token }) });

/** A playlist as somebody listens to it. */
export interface HeardPlaylist {
  tracks: readonly Track[];
  source: PlaySource;
  /** The user's own playlist, whose plays aren't counted. */
  isMine: boolean;
}

const converterFor =
  ({ isMine, source }: HeardPlaylist) =>
  (track: Track): PlayerTrack =>
    toPlayerTrack(track, isMine ? "mine" : "track", source.token);

/** Plays from this track on. If it is in the player already, it is paused or resumed, and no play counted. */
export function playFrom(playlist: HeardPlaylist, index: number): void {
  const { tracks, source, isMine } = playlist;
  const isNew = getPlayerState().live !== null || !isCurrentTrack(tracks[index]?.id ?? "");
  void playQueue(tracks.map(converterFor(playlist)), index, { source });
  if (isNew && !isMine) void notePlaylistPlayed(source.playlistId, source.token);
}

/** Plays from where the listener stopped, or from the first track. */
export function playOn(playlist: HeardPlaylist, progress?: PlaylistProgress | null): void {
  const { tracks, source, isMine } = playlist;
  void startPlaylistQueue(tracks, converterFor(playlist), source, progress);
  if (!isMine) void notePlaylistPlayed(source.playlistId, source.token);
}

/** Starts a playlist where its listener stopped, or with its first track. */
export function startPlaylistQueue(
  tracks: readonly Track[],
  convert: (track: Track) => PlayerTrack,
  source: PlaySource,
  progress?: PlaylistProgress | null,
): Promise<void> {
  const index = progress ? tracks.findIndex(({ id }) => id === progress.track_id) : -1;
  const at = index < 0 ? undefined : progress?.position;
  return playQueue(tracks.map(convert), Math.max(0, index), { source, at });
}

/** The track to offer for going on; none while the playlist is in the player. */
export function resumeCandidate(
  tracks: readonly Track[],
  playlistId: string,
  progress?: PlaylistProgress | null,
): Track | undefined {
  const isPlaying = getPlaySource()?.playlistId === playlistId && currentTrack() !== null;
  return isPlaying ? undefined : tracks.find(({ id }) => id === progress?.track_id);
}

/** Tells the new numbers to every screen that shows this playlist. */
export const tellPlaylistCounters = (
  id: string,
  { plays = 0, likes = 0, liked = false }: Partial<PlaylistCounters>,
): boolean => raise("velk:playlist-stats", { id, plays, likes, liked });

const COUNT_EVERY_MS = 30 * 60_000;
const countedAt = new Map<string, number>();

/** Counts a play of somebody else's playlist, at most once in half an hour. */
export async function notePlaylistPlayed(id: string, token?: string): Promise<void> {
  if (Date.now() - (countedAt.get(id) ?? Number.NEGATIVE_INFINITY) < COUNT_EVERY_MS) return;
  countedAt.set(id, Date.now());
  try {
    tellPlaylistCounters(id, await api.playlistPlayed(id, token));
  } catch {
    countedAt.delete(id);
  }
}
