import { api } from "@/server/api";
import type { Playlist, PlaylistWithTracks, Track } from "@/server/api/records";

export interface Caption {
  title: string;
  artist: string;
}

/** What the playlist shall become. */
export interface Wishes {
  name: string;
  /** Ids, in the order in which the tracks were taken out. */
  removed: readonly string[];
  captions: ReadonlyMap<string, Caption>;
  /** Ids of the tracks that stay. */
  order: readonly string[];
}

/**
 * Saves an edited playlist step by step. It remembers how far the server has come: after a failure the next try goes on
 * from there, since a track that is gone already can't be removed again.
 */
export class Saving {
  #record: Playlist;
  #name: string;
  #tracks: readonly Track[];
  hasSaved = false;

  constructor(playlist: Playlist, tracks: readonly Track[], title: string) {
    this.#record = playlist;
    this.#name = title;
    this.#tracks = tracks;
  }

  /** Whether the server still has the track. */
  has = (trackId: string): boolean => this.#tracks.some(({ id }) => id === trackId);

  async save({ name, removed, captions, order }: Wishes): Promise<PlaylistWithTracks> {
    const { id } = this.#record;
    if (name !== this.#name) {
      this.#record = { ...this.#record, ...(await api.renamePlaylist(id, name)) };
      this.#name = name;
      this.hasSaved = true;
    }
    for (const trackId of removed.filter(this.has)) {
      await api.removeTrack(id, trackId);
      this.#tracks = this.#tracks.filter((track) => track.id !== trackId);
      this.hasSaved = true;
    }
    for (const trackId of order) await this.#caption(trackId, captions.get(trackId));
    const isSorted = this.#tracks.every((track, at) => track.id === order[at]);
    const reply = await (isSorted ? api.getPlaylist(id) : api.reorderPlaylist(id, [...order]));
    return { playlist: { ...this.#record, ...reply.playlist }, tracks: reply.tracks };
  }

  async #caption(trackId: string, caption: Caption | undefined): Promise<void> {
    const track = this.#tracks.find(({ id }) => id === trackId);
    if (!track || !caption) return;
    const title = caption.title.trim();
    const artist = caption.artist.trim();
    if (title === track.title && artist === (track.artist ?? "")) return;
    await api.editTrack(this.#record.id, trackId, { title, artist });
    this.#tracks = this.#tracks.map((known) => (known === track ? { ...track, title, artist } : known));
    this.hasSaved = true;
  }
}
