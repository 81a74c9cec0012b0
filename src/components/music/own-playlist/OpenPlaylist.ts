import { Cleanup } from "@/platform/cleanup";
import { on } from "@/platform/events";
import { createStore } from "@/platform/store";
import { api } from "@/server/api";
import type { Playlist, Track } from "@/server/api/records";
import { forgetSharedReads } from "@/server/http";
import { playOn, readCachedTracks, writeCachedTracks } from "@/stores/music";

export interface Opened {
  playlist: Playlist;
  /** null until they are known. */
  tracks: readonly Track[] | null;
}

/** The place to go on from may be yesterday's, and another device further by now: a tap waits for it, but not long. */
const PLACE_LIMIT_MS = 3000;

/**
 * One of the user's playlists while its page is open. Everything here concerns this one only, so an answer that comes
 * late changes no other.
 */
export class OpenPlaylist {
  readonly state;
  readonly id: string;
  /** The last request: an older one knows less. */
  #loading: Promise<boolean> | null = null;

  constructor(playlist: Playlist) {
    this.id = playlist.id;
    this.state = createStore<Opened>({ playlist, tracks: readCachedTracks(playlist.id) });
  }

  /** Follows what others change, until undone. */
  follow(): () => void {
    const cleanup = new Cleanup();
    const isMine = ({ id }: { id: string }) => id === this.id;
    cleanup.add(on("velk:playlist-place", ({ id, ...resume }) => isMine({ id }) && this.change({ resume })));
    return () => cleanup.run();
  }

  change = (fields: Partial<Playlist>): void =>
    this.state.set((opened) => ({ ...opened, playlist: { ...opened.playlist, ...fields } }));

  /** Asks for the playlist anew; false when it can't be had and nothing of it is known. */
  load(): Promise<boolean> {
    forgetSharedReads();
    const loading: Promise<boolean> = api.getPlaylist(this.id).then(
      ({ playlist, tracks }) => {
        if (this.#loading === loading) this.take(playlist, tracks);
        return true;
      },
      () => this.#loading !== loading || this.state.get().tracks !== null,
    );
    this.#loading = loading;
    return loading;
  }

  take(playlist: Playlist, tracks: readonly Track[]): void {
    this.state.set((opened) => ({ playlist: { ...opened.playlist, ...playlist }, tracks }));
    writeCachedTracks(this.id, tracks);
  }

  async goOn(): Promise<void> {
    const limit = new Promise((resolve) => setTimeout(resolve, PLACE_LIMIT_MS));
    if (navigator.onLine) await Promise.race([this.#loading, limit]);
    const { playlist, tracks } = this.state.get();
    if (tracks) playOn({ tracks, source: { playlistId: this.id }, isMine: true }, playlist.resume);
  }
}
