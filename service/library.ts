import { randomUUID } from "node:crypto";
import type { Playlist, PlaylistCounters, PlaylistProgress, Track } from "@/server/api/records";
import { faceOf } from "./chatting/people";
import { findRoom, messagesOf, rooms } from "./chatting/rooms";
import { refuse, type Service } from "./context";
import { endStationsOf, hearsOnAir } from "./stations";
import type { Collection } from "./store";

export interface StoredPlaylist extends Pick<Playlist, "id" | "name" | "cover_url" | "is_public"> {
  owner: string;
  is_default: boolean;
  /** Part of the playlist's share link: whoever has it may listen. */
  share_token?: string;
  plays?: number;
  liked_by?: string[];
  /** Whose like has reached the owner's vibe: it counts once, however often it comes and goes. */
  thanked?: string[];
  /** Where each listener stopped. */
  places?: Record<string, PlaylistProgress>;
}

export interface StoredTrack extends Pick<Track, "id" | "title" | "file_url" | "duration"> {
  playlist: string;
  owner: string;
  artist: string;
  /** Rises from the first track to the last; numbers may be missing. */
  place?: number;
  /** The message in which the track was found, if it comes from one. */
  message?: { chat: string; id: string };
  /** Named by the uploader, so that a repeated upload makes no second track. */
  client_id: string;
}

export type NewTrack = Pick<StoredTrack, "title" | "artist" | "file_url" | "duration" | "message">;

/** Everybody's music. */
export class Library {
  readonly playlists: Collection<StoredPlaylist>;
  readonly tracks: Collection<StoredTrack>;

  constructor(private readonly service: Service) {
    this.playlists = service.store.collection("playlists");
    this.tracks = service.store.collection("tracks");
  }

  defaultOf(userId: string): StoredPlaylist {
    return (
      this.playlists.find(({ owner, is_default }) => owner === userId && is_default) ??
      this.playlists.put({ id: randomUUID(), owner: userId, name: "Моя музыка", is_default: true })
    );
  }

  findOwn(userId: string, id: string): StoredPlaylist {
    const playlist = this.playlists.get(id);
    return playlist?.owner === userId ? playlist : refuse(404, "Такого плейлиста нет");
  }

  /** The default one first. */
  playlistsOf(userId: string): StoredPlaylist[] {
    const first = this.defaultOf(userId);
    return [first, ...this.playlists.filter(({ owner, is_default }) => owner === userId && !is_default)];
  }

  tracksOf({ id }: Pick<StoredPlaylist, "id">): StoredTrack[] {
    return this.tracks
      .filter(({ playlist }) => playlist === id)
      .sort((one, other) => (one.place ?? 0) - (other.place ?? 0));
  }

  /** Adds a track at the end. */
  add(playlist: StoredPlaylist, track: NewTrack, client_id = ""): StoredTrack {
    const { title, artist, file_url, duration, message } = track;
    const { id: list, owner } = playlist;
    return this.tracks.put({
      id: randomUUID(),
      playlist: list,
      owner,
      title,
      artist,
      file_url,
      duration,
      place: (this.tracksOf(playlist).at(-1)?.place ?? 0) + 1,
      ...(message && { message }),
      client_id,
    });
  }

  /** A playlist of one's own with the same tracks, which outlives the other. */
  copy(source: StoredPlaylist, userId: string, name: string): StoredPlaylist {
    const copy = this.playlists.put({ id: randomUUID(), owner: userId, name, is_default: false });
    for (const track of this.tracksOf(source)) this.add(copy, track);
    return copy;
  }

  removePlaylist(playlist: StoredPlaylist): void {
    this.tracks.removeWhere((track) => track.playlist === playlist.id);
    this.playlists.remove(playlist.id);
    endStationsOf(this.service, playlist.id);
  }

  /**
   * A playlist is open to its owner, to people with its link, to listeners while it is on air and, if it is public, to
   * the owner's contacts.
   */
  isOpenTo(playlist: StoredPlaylist, userId: string, token = ""): boolean {
    const { id, owner, share_token, is_public } = playlist;
    return (
      owner === userId ||
      (token !== "" && share_token === token) ||
      (is_public === true && areContacts(this.service, owner, userId)) ||
      hearsOnAir(this.service, userId, id)
    );
  }

  /**
   * The same for requests that can't carry a token, such as signed addresses. Ids and keys can't be guessed: whoever
   * names one of a shared playlist has had its link.
   */
  hasFound({ playlist: id }: StoredTrack, userId: string): boolean {
    const playlist = this.playlists.get(id);
    return playlist !== undefined && this.isOpenTo(playlist, userId, playlist.share_token);
  }

  /** The playlist, for those who may hear it. */
  open(id: string, userId: string, token: string): StoredPlaylist {
    const playlist = this.playlists.get(id);
    return playlist && this.isOpenTo(playlist, userId, token)
      ? playlist
      : refuse(404, "Такого плейлиста нет");
  }

  countersOf({ plays = 0, liked_by = [] }: StoredPlaylist, userId: string): PlaylistCounters {
    return { plays, likes: liked_by.length, liked: liked_by.includes(userId) };
  }

  shown(playlist: StoredPlaylist, userId: string): Playlist {
    const {
      id,
      name,
      is_default,
      cover_url = null,
      is_public = false,
      owner,
      share_token,
      places,
    } = playlist;
    return {
      id,
      name,
      is_default,
      cover_url,
      is_public,
      ...this.countersOf(playlist, userId),
      ...(owner === userId && { share_token: share_token ?? "" }),
      tracks_count: this.tracksOf(playlist).length,
      resume: places?.[userId] ?? null,
    };
  }

  /** The playlist as others find it among the public ones. */
  shownWithOwner(playlist: StoredPlaylist, userId: string): Playlist {
    return { ...this.shown(playlist, userId), owner: faceOf(this.service, playlist.owner) };
  }

  /** What a client needs to play it. The sound of a message lies in a folder of its own, and outlives the message. */
  shownTrack = ({ id, title, artist, file_url, duration, message }: StoredTrack): Track => ({
    id,
    title,
    artist,
    file_url: message ? file_url.replace("s3://", "s3://messages/") : file_url,
    ...(duration && { duration }),
    source: message ? (this.#isThere(message) ? "message" : "") : "upload",
  });

  shownWithTracks = (playlist: StoredPlaylist, userId: string) => ({
    playlist: this.shown(playlist, userId),
    tracks: this.tracksOf(playlist).map(this.shownTrack),
  });

  #isThere({ chat, id }: NonNullable<StoredTrack["message"]>): boolean {
    const room = rooms(this.service).get(chat);
    const message = room && messagesOf(this.service, room).get(id);
    return message !== undefined && !message.deleted;
  }
}

/** Whether the two have a private chat that both have accepted. */
export function areContacts(service: Service, one: string, other: string): boolean {
  const room = findRoom(service, "direct", [one, other]);
  return room !== undefined && !room.pending_for;
}

/** "Artist - Title.mp3", as most music files are named. */
export function captionOf(fileName: string): Pick<StoredTrack, "title" | "artist"> {
  const name = fileName.replace(/\.\w{2,5}$/, "");
  const [artist = "", ...title] = name.split(/\s+[-–—]\s+/);
  return title.length > 0 ? { artist, title: title.join(" – ") } : { artist: "", title: name };
}
