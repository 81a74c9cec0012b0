import { after, Cleanup } from "@/platform/cleanup";
import { on } from "@/platform/events";
import { translate } from "@/platform/i18n";
import { createStore } from "@/platform/store";
import { toast, toastFailure } from "@/platform/toast";
import { api } from "@/server/api";
import type { Playlist, Track } from "@/server/api/records";
import { forgetSharedReads } from "@/server/http";
import { musicLists, playOn, readCachedTracks, refreshPlaylists, writeCachedTracks } from "@/stores/music";
import { getPlayerState } from "@/stores/player";

export interface Opened {
  playlist: Playlist;
  /** null until they are known. */
  tracks: readonly Track[] | null;
}

/** Going on waits this long for the server: another device may be further by now. */
const PLACE_LIMIT_MS = 3000;

/** Small files follow each other quickly: one reload does for several. */
const RELOAD_AFTER_MS = 1000;

/** Puts a track back behind the nearest one that stood before it. */
function putBack(tracks: readonly Track[], track: Track, order: readonly Track[]): readonly Track[] {
  if (tracks.some(({ id }) => id === track.id)) return tracks;
  const before = order.slice(
    0,
    order.findIndex(({ id }) => id === track.id),
  );
  const at = tracks.findLastIndex(({ id }) => before.some((earlier) => earlier.id === id));
  return tracks.toSpliced(at + 1, 0, track);
}

/**
 * One of the user's playlists while its page is open. Each has its own object, so that a late answer can't change
 * another playlist.
 */
export class OpenPlaylist {
  readonly state;
  readonly id: string;
  /** The last request: answers to earlier ones are out of date. */
  #loading: Promise<boolean> | null = null;
  /** Ids of tracks removed here: an answer that was on its way may still contain them. */
  readonly #removed = new Set<string>();
  #isSwitching = false;

  constructor(playlist: Playlist) {
    this.id = playlist.id;
    this.state = createStore<Opened>({ playlist, tracks: readCachedTracks(playlist.id) });
  }

  /** Reloads when the playlist changes elsewhere, until undone. */
  follow(): () => void {
    const cleanup = new Cleanup();
    cleanup.add(
      on("velk:playlist-place", ({ id, ...resume }) => {
        if (id === this.id) this.change({ resume });
      }),
    );
    let isDue = false;
    const reloadSoon = () => {
      if (isDue) return;
      isDue = true;
      const reload = () => {
        isDue = false;
        void this.load();
      };
      cleanup.add(after(RELOAD_AFTER_MS, reload));
    };
    cleanup.add(
      on("velk:track-uploaded", ({ playlistId }) => {
        if (playlistId ? playlistId === this.id : this.state.get().playlist.is_default) reloadSoon();
      }),
    );
    // tracks may also be added from the player, or on another device: then the list's count differs
    let knownCount = this.#listedCount();
    cleanup.add(
      musicLists.subscribe(() => {
        const count = this.#listedCount();
        if (count === knownCount) return;
        knownCount = count;
        if (count !== undefined && count !== this.state.get().tracks?.length) reloadSoon();
      }),
    );
    return () => cleanup.run();
  }

  #listedCount = (): number | undefined =>
    musicLists.get().playlists?.find(({ id }) => id === this.id)?.tracks_count;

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

  take(playlist: Playlist, loaded: readonly Track[]): void {
    const tracks = loaded.filter(({ id }) => !this.#removed.has(id));
    this.state.set((opened) => {
      // an answer from before the switch would turn it back
      const { is_public } = this.#isSwitching ? opened.playlist : playlist;
      return { playlist: { ...opened.playlist, ...playlist, is_public }, tracks };
    });
    writeCachedTracks(this.id, tracks);
  }

  async goOn(): Promise<void> {
    const limit = new Promise((resolve) => setTimeout(resolve, PLACE_LIMIT_MS));
    const { queue } = getPlayerState();
    if (navigator.onLine) await Promise.race([this.#loading, limit]);
    // something was started meanwhile, perhaps this by an earlier tap: playing it again would pause it
    if (getPlayerState().queue !== queue) return;
    const { playlist, tracks } = this.state.get();
    if (tracks) playOn({ tracks, source: { playlistId: this.id }, isMine: true }, playlist.resume);
  }

  /** Shows the playlist to the user's contacts, or hides it. One request at a time, or the last answer would win. */
  async togglePlaylistPublic(): Promise<void> {
    if (this.#isSwitching) return;
    this.#isSwitching = true;
    const is_public = !this.state.get().playlist.is_public;
    this.change({ is_public });
    try {
      const reply = await api.setPlaylistPublic(this.id, is_public);
      this.change({ is_public: reply.is_public ?? is_public });
      toast.success(translate(is_public ? "Плейлист видят ваши собеседники" : "Плейлист снова только ваш"));
      void refreshPlaylists();
    } catch (error) {
      this.change({ is_public: !is_public });
      toastFailure(error, "Не получилось");
    }
    this.#isSwitching = false;
  }

  async removeTrack(track: Track): Promise<void> {
    const order = this.state.get().tracks ?? [];
    const setTracks = (change: (tracks: readonly Track[]) => readonly Track[]) =>
      this.state.set((opened) => ({ ...opened, tracks: opened.tracks && change(opened.tracks) }));
    this.#removed.add(track.id);
    setTracks((tracks) => tracks.filter(({ id }) => id !== track.id));
    try {
      await api.removeTrack(this.id, track.id);
    } catch {
      this.#removed.delete(track.id);
      setTracks((tracks) => putBack(tracks, track, order));
      toast.error(translate("Не удалось убрать трек"));
      return;
    }
    writeCachedTracks(this.id, this.state.get().tracks ?? []);
    void refreshPlaylists();
  }

  /** The token of the playlist's link; makes one if there is none. */
  async openLink(): Promise<string> {
    const token = this.state.get().playlist.share_token || (await api.sharePlaylist(this.id));
    this.change({ share_token: token });
    return token;
  }

  async closeLink(): Promise<void> {
    try {
      await api.unsharePlaylist(this.id);
    } catch {
      toast.error(translate("Не получилось"));
      return;
    }
    this.change({ share_token: "" });
    toast.success(translate("Ссылка отозвана"));
    void refreshPlaylists();
  }
}
