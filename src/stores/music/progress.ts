import { raise } from "@/platform/events";
import { api } from "@/server/api";
import {
  currentTrack,
  getPlayerState,
  getPlaySource,
  type PlayerState,
  type PlayerTrack,
  type PlaySource,
  subscribePlayer,
} from "@/stores/player";

const SAVE_EVERY_MS = 15_000;
/** So near to its end an item counts as heard. */
const HEARD_SECONDS = 3;

interface Snapshot extends Pick<PlayerState, "queue" | "index" | "time" | "duration" | "playing"> {
  source: PlaySource;
  item: PlayerTrack;
}

let previous: Snapshot | null = null;
let savedAt = 0;
/** The place last sent to the server. */
let savedKey = "";

function takeSnapshot(): Snapshot | null {
  const { live, queue, index, time, duration, playing } = getPlayerState();
  const source = getPlaySource();
  const item = currentTrack();
  return source && item && !live ? { source, item, queue, index, time, duration, playing } : null;
}

/** The place to go on from: the next track when this one was heard to its end. */
function placeOf({ queue, index, time, duration, item }: Snapshot) {
  const isHeard = duration > 0 && time > duration - HEARD_SECONDS;
  const next = queue[index + 1] ?? queue[0] ?? item;
  return isHeard ? { trackId: next.id, position: 0 } : { trackId: item.id, position: time };
}

async function save(snapshot: Snapshot): Promise<void> {
  const { playlistId, token } = snapshot.source;
  const { trackId, position } = placeOf(snapshot);
  const key = `${playlistId}:${trackId}:${Math.round(position)}`;
  savedAt = Date.now();
  if (key === savedKey) return;
  savedKey = key;
  // screens that show the playlist would otherwise offer an older place
  raise("velk:playlist-place", { id: playlistId, track_id: trackId, position });
  try {
    await api.savePlaylistProgress(playlistId, trackId, position, token);
  } catch {
    if (savedKey === key) savedKey = ""; // the next save sends it again
  }
}

function follow(): void {
  const before = previous;
  const now = takeSnapshot();
  previous = now;
  const hasPaused = before?.playing && !now?.playing;
  const isDue = now?.playing && Date.now() - savedAt > SAVE_EVERY_MS;
  if (before && before.source.playlistId !== now?.source.playlistId) saveMoved(before);
  else if (now && before && before.item.id !== now.item.id) void save({ ...now, time: 0 });
  else if (now && (hasPaused || isDue)) saveMoved(now);
}

/** Not at second 0: the player reports that it plays before it has jumped to its start position. */
function saveMoved(snapshot: Snapshot): void {
  if (snapshot.time > 0) void save(snapshot);
}

/** Keeps the listener's place in the playlist that plays, for as long as the client runs. */
export const keepPlaces = (): void => void subscribePlayer(follow);
