import { raise } from "@/platform/events";
import {
  areAccountEntriesClosed,
  closeAccountEntries,
  readStoredJson,
  removeAccountEntries,
  writeStored,
} from "@/platform/storage";
import type { Chat, Playlist, ProfileRecord, Station, Track, WallState } from "@/server/api/records";

/** What each entry of the session cache holds. */
interface SessionCache {
  user: ProfileRecord;
  /** The chats in which people write now, and the list's others. */
  chats: Chat[];
  otherChats: Chat[];
  saved: Chat;
  playlists: Playlist[];
  playlistTracks: Record<string, Track[]>;
  publicPlaylists: Playlist[];
  stations: Station[];
  wall: WallState;
}
type SessionCacheName = keyof SessionCache;

const STORAGE_KEYS: Record<SessionCacheName, string> = {
  user: "cache_user",
  chats: "cache_chats",
  otherChats: "cache_other_chats",
  saved: "cache_saved_chat",
  playlists: "cache_playlists",
  playlistTracks: "cache_playlist_tracks",
  publicPlaylists: "cache_public_playlists",
  stations: "cache_stations",
  wall: "cache_wall",
};
const LISTS: ReadonlySet<SessionCacheName> = new Set([
  "chats",
  "otherChats",
  "playlists",
  "publicPlaylists",
  "stations",
]);

/** The chat list writes this one itself; it names the account's people. */
const PARTICIPANTS_KEY = "chat_participants_cache";
/** Addresses that open the account's media for everybody who has them. */
const SIGNED_MEDIA_KEY = "velk:signed";
/** Earlier versions didn't mark the drafts as the account's. */
const DRAFTS_KEY = "velk:drafts";

/** From now on no cache takes a write: the account is being left, the page is about to reload. */
export const freezeCaches = closeAccountEntries;

/** True once `freezeCaches` ran: databases take nothing any more. */
export const cachesFrozen = areAccountEntriesClosed;

/** The last known value, or null when there is none that can be read. */
export function readCache<K extends SessionCacheName>(name: K): SessionCache[K] | null {
  const value = readStoredJson(STORAGE_KEYS[name]) ?? null;
  // a list that isn't one would break its screen at every start
  if (LISTS.has(name) && !Array.isArray(value)) return null;
  return value as SessionCache[K] | null;
}

export function writeCache<K extends SessionCacheName>(name: K, value: SessionCache[K]): void {
  if (cachesFrozen()) return;
  writeStored(STORAGE_KEYS[name], JSON.stringify(value), "account");
  if (name === "user") raise("velk:sections");
}

/** Whether another tab has just written this entry: `key` is that of the page's "storage" event. */
export const isCacheKey = (name: SessionCacheName, key: string | null): boolean => key === STORAGE_KEYS[name];

/** Forgets the cached records; with `keepDrafts` unsent texts and the account's other entries stay. */
export function clearSessionCache({ keepDrafts = false }: { keepDrafts?: boolean } = {}): void {
  for (const key of [...Object.values(STORAGE_KEYS), PARTICIPANTS_KEY, SIGNED_MEDIA_KEY])
    writeStored(key, null);
  if (!keepDrafts) {
    writeStored(DRAFTS_KEY, null);
    removeAccountEntries();
  }
  raise("velk:session-cleared");
}
