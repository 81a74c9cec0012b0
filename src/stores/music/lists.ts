import { on } from "@/platform/events";
import { createStore } from "@/platform/store";
import { api } from "@/server/api";
import type { Playlist, Station, StationChannel } from "@/server/api/records";
import { readCache, writeCache } from "@/server/cache";
import { forgetSharedReads } from "@/server/http";

/** What the music page lists. null is still to come. */
interface MusicLists {
  /** One's own. */
  playlists: readonly Playlist[] | null;
  /** Of the people with whom one talks. */
  publicPlaylists: readonly Playlist[] | null;
  stations: readonly Station[] | null;
  /** Channels for which the user may go on air; not cached for the next run. */
  channels: readonly StationChannel[] | null;
}

export const musicLists = createStore<MusicLists>({
  playlists: null,
  publicPlaylists: null,
  stations: null,
  channels: null,
});

const change = (fields: Partial<MusicLists>) => musicLists.set((lists) => ({ ...lists, ...fields }));

type ListName = "playlists" | "publicPlaylists" | "stations";
/** The last request for each list: an answer to an earlier one is dropped, even if it comes later. */
const asked: Partial<Record<ListName, symbol>> = {};
/** How to ask for the lists again that couldn't be had. */
const missed = new Map<ListName, () => void>();

async function refresh<Reply>(
  name: ListName,
  load: () => Promise<Reply>,
  take: (reply: Reply) => Partial<MusicLists>,
): Promise<void> {
  const request = Symbol(name);
  asked[name] = request;
  missed.delete(name);
  forgetSharedReads(); // most refreshes follow a change, which an answer from before wouldn't know
  let reply: Reply;
  try {
    reply = await load();
  } catch {
    // a known list stays; with an empty one the page shows its own text for that
    if (asked[name] !== request) return;
    missed.set(name, () => void refresh(name, load, take));
    if (musicLists.get()[name] === null) change({ [name]: [] });
    return;
  }
  if (asked[name] !== request) return;
  change(take(reply));
  writeCache(name, musicLists.get()[name] as never);
}

export const refreshPlaylists = (): Promise<void> =>
  refresh("playlists", api.listPlaylists, (playlists) => ({ playlists }));

export const refreshPublicPlaylists = (): Promise<void> =>
  refresh("publicPlaylists", api.listPublicPlaylists, (publicPlaylists) => ({ publicPlaylists }));

export const refreshStations = (): Promise<void> =>
  refresh("stations", api.listStations, ({ stations = [], channels = [] }) => ({ stations, channels }));

/** Shows the lists of the last run until the server's are there. Gives the undo. */
export function openMusicLists(): () => void {
  const { playlists, publicPlaylists, stations } = musicLists.get();
  change({
    playlists: playlists ?? readCache("playlists"),
    publicPlaylists: publicPlaylists ?? readCache("publicPlaylists"),
    stations: stations ?? readCache("stations"),
  });
  void refreshPlaylists();
  void refreshPublicPlaylists();
  void refreshStations();
  return on("velk:socket-open", () => {
    for (const askAgain of [...missed.values()]) askAgain();
  });
}

/** Adds or changes one of the user's playlists without waiting for the next refresh. */
export function putPlaylist(playlist: Playlist): void {
  const list = musicLists.get().playlists ?? [];
  const at = list.findIndex(({ id }) => id === playlist.id);
  change({ playlists: at < 0 ? [...list, playlist] : list.with(at, { ...list[at], ...playlist }) });
}

/** Takes out a playlist that was deleted, or a station that was stopped, without waiting for the next refresh. */
export function dropListed(gone: string): void {
  const isLeft = ({ id }: { id: string }) => id !== gone;
  const { playlists, stations } = musicLists.get();
  change({ playlists: playlists?.filter(isLeft) ?? null, stations: stations?.filter(isLeft) ?? null });
}

/** Changes a playlist wherever it is listed; false where it isn't. */
function patchPlaylist(id: string, fields: Partial<Playlist>): boolean {
  const isWanted = (playlist: Playlist) => playlist.id === id;
  const patch = (list: readonly Playlist[] | null) =>
    list?.map((playlist) => (isWanted(playlist) ? { ...playlist, ...fields } : playlist)) ?? null;
  const { playlists, publicPlaylists } = musicLists.get();
  if (!playlists?.some(isWanted) && !publicPlaylists?.some(isWanted)) return false;
  change({ playlists: patch(playlists), publicPlaylists: patch(publicPlaylists) });
  return true;
}

on("velk:playlist-stats", ({ id, ...counters }) => patchPlaylist(id, counters));
on("velk:playlist-place", ({ id, ...resume }) => {
  if (!patchPlaylist(id, { resume })) return;
  // stored at once: without a network the next run knows only this place
  const { playlists, publicPlaylists } = musicLists.get();
  if (playlists) writeCache("playlists", [...playlists]);
  if (publicPlaylists) writeCache("publicPlaylists", [...publicPlaylists]);
});
