import { randomUUID } from "node:crypto";
import type { Service } from "./context";
import type { Collection } from "./store";

/** A playlist that everybody hears at the same time. */
export interface StoredStation {
  id: string;
  owner: string;
  playlist: string;
  /** The channel that runs it, if one does. */
  channel?: string;
  /** Ms, when its first track began. */
  started_at: number;
}

export const stationsOf = (service: Service): Collection<StoredStation> =>
  service.store.collection<StoredStation>("stations");

/** Whether a station lets this person hear the playlist. Whoever has a station's link may listen. */
export const hearsOnAir = (service: Service, _userId: string, playlistId: string): boolean =>
  stationsOf(service).find(({ playlist }) => playlist === playlistId) !== undefined;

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
