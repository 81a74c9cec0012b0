import { randomUUID } from "node:crypto";
import type { Service } from "./context";
import type { StoredTrack } from "./library";
import type { Collection } from "./store";

/** A playlist that everybody hears at the same time. */
export interface StoredStation {
  id: string;
  owner: string;
  playlist: string;
  /** The channel that runs it, if one does. */
  channel?: string;
  /** On air; nothing while the playlist is empty. */
  track?: string;
  /** The track's place in the playlist: where to go on when it is taken out. */
  place?: number;
  /** Ms, when the track began. */
  started_at: number;
  /** Seconds into the track, while the station is paused. */
  paused_at?: number;
  shuffle?: boolean;
  /** What a shuffled station plays next: drawn beforehand, so that all hear the same. */
  drawn?: string[];
  /** Who listens, and when each one last asked (ms). */
  listeners?: Record<string, number>;
}

/** Closed pages say nothing, and hidden ones that are silent ask only once a minute. */
const LISTENER_LIFE_MS = 90_000;
/** How many coming tracks clients are told. */
const TOLD = 5;

export const stationsOf = (service: Service): Collection<StoredStation> =>
  service.store.collection<StoredStation>("stations");

/** Whether this person hears the playlist on a station. */
export const hearsOnAir = (service: Service, userId: string, playlistId: string): boolean =>
  stationsOf(service).find(
    ({ playlist, listeners }) => playlist === playlistId && listeners?.[userId] !== undefined,
  ) !== undefined;

/** The playlist is gone, and what played it with it. */
export const endStationsOf = (service: Service, playlistId: string): void =>
  stationsOf(service).removeWhere(({ playlist }) => playlist === playlistId);

export const openStation = (
  service: Service,
  owner: string,
  playlist: string,
  channel?: string,
): StoredStation =>
  stationsOf(service).put({ id: randomUUID(), owner, playlist, channel, started_at: Date.now() });

export const listenersOf = ({ listeners = {} }: StoredStation, now: number): string[] =>
  Object.keys(listeners).filter((userId) => listeners[userId]! > now - LISTENER_LIFE_MS);

const lengthMs = ({ duration }: StoredTrack): number => (duration ?? 0) * 1000;

/** Nobody could say when a track of unknown length ends. */
export const playableOf = (tracks: readonly StoredTrack[]): StoredTrack[] =>
  tracks.filter((track) => lengthMs(track) > 0);

/** What comes after the track on air: in a circle, or in rounds of random order. */
function comingOf(station: StoredStation, tracks: readonly StoredTrack[]): StoredTrack[] {
  const at = tracks.findIndex(({ id }) => id === station.track);
  const round = [...tracks.slice(at + 1), ...tracks.slice(0, at + 1)];
  if (!station.shuffle) return Array.from({ length: TOLD }, (_, i) => round[i % round.length]!);
  const coming = (station.drawn ?? []).flatMap((id) => tracks.find((track) => track.id === id) ?? []);
  while (coming.length < TOLD) coming.push(...drawRound(tracks, coming.at(-1)?.id ?? station.track));
  return coming;
}

/** All of them in random order; the last one doesn't come again at once. */
function drawRound(tracks: readonly StoredTrack[], last: string | undefined): StoredTrack[] {
  const left = [...tracks];
  const round: StoredTrack[] = [];
  while (left.length > 0) round.push(...left.splice(Math.floor(Math.random() * left.length), 1));
  if (round.length > 1 && round[0]!.id === last) round.push(round.shift()!);
  return round;
}

function putOnAir(station: StoredStation, track: StoredTrack, started_at: number): StoredStation {
  return { ...station, track: track.id, place: track.place, started_at };
}

/** The next track begins; a paused station stands at its beginning. */
export function skip(
  station: StoredStation,
  tracks: readonly StoredTrack[],
  startedAt: number,
): StoredStation {
  const coming = comingOf(station, tracks);
  const next = putOnAir(station, coming[0]!, startedAt);
  return {
    ...next,
    ...(station.shuffle && { drawn: coming.slice(1).map(({ id }) => id) }),
    ...(station.paused_at !== undefined && { paused_at: 0 }),
  };
}

/** The station as it is now: tracks have ended since it was last looked at, or were taken out. */
export function bringUpTo(
  now: number,
  station: StoredStation,
  tracks: readonly StoredTrack[],
): StoredStation {
  if (tracks.length === 0) return { ...station, track: undefined, started_at: now };
  let current = station;
  if (!tracks.some(({ id }) => id === station.track)) {
    const after = tracks.find(({ place = 0 }) => place > (station.place ?? 0)) ?? tracks[0]!;
    current = putOnAir(station, after, station.track === undefined ? station.started_at : now);
    if (station.paused_at !== undefined) current.paused_at = 0;
  }
  if (current.paused_at !== undefined) return current;
  for (;;) {
    const track = tracks.find(({ id }) => id === current.track)!;
    const end = current.started_at + lengthMs(track);
    if (end > now) return current;
    current = skip(current, tracks, end);
  }
}

interface Schedule {
  now: { track: StoredTrack; started_at: number; position: number } | null;
  next: Array<{ track: StoredTrack; started_at: number }>;
  /** The station, with the tracks that were drawn for it. */
  station: StoredStation;
}

/** What sounds and what comes, of a station that is up to date. */
export function scheduleOf(now: number, station: StoredStation, tracks: readonly StoredTrack[]): Schedule {
  const track = tracks.find(({ id }) => id === station.track);
  if (!track) return { now: null, next: [], station };
  const position = station.paused_at ?? 0;
  const started_at = station.paused_at === undefined ? station.started_at : now - position * 1000;
  const coming = comingOf(station, tracks);
  let startsAt = started_at + lengthMs(track);
  const next = coming.slice(0, TOLD).map((entry) => {
    const told = { track: entry, started_at: startsAt };
    startsAt += lengthMs(entry);
    return told;
  });
  const drawn = station.shuffle ? coming.map(({ id }) => id) : undefined;
  return { now: { track, started_at, position }, next, station: { ...station, drawn } };
}
