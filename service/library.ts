import { randomUUID } from "node:crypto";
import type { Playlist, PlaylistCounters, PlaylistProgress, Track } from "@/server/api/records";
import { refuse, type Service } from "./context";
import type { Collection } from "./store";

export interface StoredPlaylist extends Pick<Playlist, "id" | "name" | "cover_url"> {
  owner: string;
  is_default: boolean;
  /** Whoever has it may listen. */
  share_token?: string;
  plays?: number;
  liked_by?: string[];
  /** Where each listener stopped. */
  places?: Record<string, PlaylistProgress>;
}

export interface StoredTrack extends Pick<Track, "id" | "title" | "file_url" | "duration"> {
  playlist: string;
  owner: string;
  artist: string;
  /** Named by the uploader, so that a repeated upload makes no second track. */
  client_id: string;
}

/** Everybody's music. */
export class Library {
  readonly playlists: Collection<StoredPlaylist>;
  readonly tracks: Collection<StoredTrack>;

  constructor(service: Service) {
    this.playlists = service.store.collection("playlists");
    this.tracks = service.store.collection("tracks");
  }

  defaultOf(userId: string): StoredPlaylist {
    return (
      this.playlists.find(({ owner, is_default }) => owner === userId && is_default) ??
      this.playlists.put({ id: randomUUID(), owner: userId, name: "Моя музыка", is_default: true })
    );
  }

  tracksOf({ id }: Pick<StoredPlaylist, "id">): StoredTrack[] {
    return this.tracks.filter(({ playlist }) => playlist === id);
  }

  add(
    playlist: StoredPlaylist,
    track: Pick<StoredTrack, "title" | "artist" | "file_url" | "duration">,
    client_id = "",
  ): StoredTrack {
    const { title, artist, file_url, duration } = track;
    const { id: list, owner } = playlist;
    return this.tracks.put({
      id: randomUUID(),
      playlist: list,
      owner,
      title,
      artist,
      file_url,
      duration,
      client_id,
    });
  }

  /** The playlist, for its owner or for whoever names the token of its link. */
  open(id: string, userId: string, token: string): StoredPlaylist {
    const playlist = this.playlists.get(id);
    const isOpen = playlist?.owner === userId || (token !== "" && playlist?.share_token === token);
    return playlist && isOpen ? playlist : refuse(404, "Такого плейлиста нет");
  }

  countersOf({ plays = 0, liked_by = [] }: StoredPlaylist, userId: string): PlaylistCounters {
    return { plays, likes: liked_by.length, liked: liked_by.includes(userId) };
  }

  shown(playlist: StoredPlaylist, userId: string): Playlist {
    const { id, name, is_default, cover_url = null, owner, share_token, places } = playlist;
    return {
      id,
      name,
      is_default,
      cover_url,
      is_public: false,
      ...this.countersOf(playlist, userId),
      ...(owner === userId && { share_token: share_token ?? "" }),
      tracks_count: this.tracksOf(playlist).length,
      resume: places?.[userId] ?? null,
    };
  }

  shownTrack = ({ id, title, artist, file_url, duration }: StoredTrack): Track => ({
    id,
    title,
    artist,
    file_url,
    ...(duration && { duration }),
  });
}

/** "Artist - Title.mp3", as most music files are named. */
export function captionOf(fileName: string): Pick<StoredTrack, "title" | "artist"> {
  const name = fileName.replace(/\.\w{2,5}$/, "");
  const [artist = "", ...title] = name.split(/\s+[-–—]\s+/);
  return title.length > 0 ? { artist, title: title.join(" – ") } : { artist: "", title: name };
}
