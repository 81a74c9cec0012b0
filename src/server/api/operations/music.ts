/*
 * Describes the requests for playlists, their tracks and radio stations, and uploads tracks. Two
 * helpers carry the common choices: `tracksOf` picks between a named playlist and the user's own
 * tracks, and `withToken` adds the token of a shared link. The rows of `table` only describe
 * requests. `uploadTrack` is added beside them because it sends its form itself, in one of two
 * ways, depending on whether the caller wants to follow the progress.
 */
import { runBusy } from "@/platform/log";
import { apiBase, type ProgressCallback, uploadWithProgress } from "@/server/http";
import { DELETE, filled, GET, makeForm, operations, PATCH, POST, PUT, send } from "../operation";
import type {
  Playlist,
  PlaylistCounters,
  PlaylistWithTracks,
  SharedPlaylistReply,
  StationPayload,
  StationsReply,
  Track,
  TrackAddReply,
} from "../records";

interface TrackUploadOptions {
  /** The same id again gives the track that the first upload made. */
  clientId?: string;
  /**
   * Giving this changes how the file is sent, not just what is reported: see `uploadTrack`.
   */
  onProgress?: ProgressCallback;
}

/** A playlist's tracks, or the user's own when no playlist is named. */
const tracksOf = (playlistId?: string | null) =>
  playlistId ? POST`/playlists/${playlistId}/tracks/` : POST`/playlists/tracks/`;

/** A shared playlist answers to its link's token. */
const withToken = (token?: string | null) => filled({ token });

const table = operations({
  listPlaylists: () => GET`/playlists/`.lists<Playlist>("playlists").or("Не удалось загрузить плейлисты"),
  getPlaylist: (id: string) => GET`/playlists/${id}/`.gives<PlaylistWithTracks>().or("Плейлист не найден"),
  createPlaylist: (name: string) =>
    POST`/playlists/`.json({ name }).mayGive<Playlist>().errorOr("Не удалось создать плейлист"),
  renamePlaylist: (id: string, name: string) =>
    PATCH`/playlists/${id}/`.json({ name }).mayGive<Playlist>().errorOr("Не удалось переименовать"),
  // Uses the same path and method as `renamePlaylist`, but each sends its one field, so neither
  // overwrites what the other set.
  setPlaylistPublic: (id: string, isPublic: boolean) =>
    PATCH`/playlists/${id}/`.json({ is_public: isPublic }).mayGive<Playlist>().errorOr("Не получилось"),
  // what is gone already counts as deleted: another device did it, or a try whose answer was lost
  deletePlaylist: (id: string) => DELETE`/playlists/${id}/`.accepts(404).errorOr("Не удалось удалить"),
  /** Without a file the playlist loses its cover. */
  setPlaylistCover: (id: string, file?: Blob | null) =>
    (file
      ? POST`/playlists/${id}/cover/`.form({
          file: new File([file], file.type === "image/png" ? "cover.png" : "cover.jpg", { type: file.type }),
        })
      : DELETE`/playlists/${id}/cover/`
    )
      .mayGive<{ id: string; cover_url: string | null }>()
      .errorOr("Не удалось сменить обложку"),
  listAllTracks: (query?: string) =>
    GET`/playlists/all-tracks/`
      .ask(filled({ q: query }))
      .lists<Track>("tracks")
      .or("Не удалось загрузить музыку"),
  // The track is named by the message that holds it, so no file is sent again. Without a playlist
  // it goes to the user's own tracks.
  addTrackFromMessage: (messageId: string, playlistId?: string | null) =>
    tracksOf(playlistId)
      .json({ message_id: messageId })
      .mayGive<TrackAddReply>()
      .errorOr("Не удалось добавить"),
  // The token comes before the playlist, and both are optional strings, so the type checker won't
  // notice if they are swapped. The token belongs to the playlist the track comes from,
  // `playlistId` to the one it goes into.
  addTrackFromPublic: (trackId: string, token?: string | null, playlistId?: string | null) =>
    tracksOf(playlistId)
      .json({ track_id: trackId, ...withToken(token) })
      .mayGive<TrackAddReply>()
      .errorOr("Не удалось добавить"),
  // The order of `trackIds` is the new order, so the array must not be sorted or regrouped on its
  // way here.
  reorderPlaylist: (id: string, trackIds: string[]) =>
    POST`/playlists/${id}/tracks/reorder/`
      .json({ ids: trackIds })
      .gives<PlaylistWithTracks>()
      .errorOr("Не удалось сохранить порядок"),
  // A title or artist left undefined drops out of the JSON, so one can be sent without the other.
  editTrack: (id: string, trackId: string, fields: { title?: string; artist?: string }) =>
    PATCH`/playlists/${id}/tracks/${trackId}/`.json(fields).errorOr("Не удалось сохранить"),
  // A 404 is accepted, so removing a track twice doesn't fail.
  removeTrack: (id: string, trackId: string) =>
    DELETE`/playlists/${id}/tracks/${trackId}/`.accepts(404).or("Не удалось убрать трек"),
  // Takes no playlist: the track's id alone names what to take down, and the reply counts the
  // tracks and messages concerned.
  takedownTrack: (trackId: string) =>
    POST`/music/takedown/`
      .json({ track_id: trackId })
      .mayGive<{ tracks: number; messages: number }>()
      .errorOr("Не получилось"),
  // Gives the bare token, not the playlist. It is what `getSharedPlaylist` and `savePlaylistCopy`
  // put into their path.
  sharePlaylist: (id: string) =>
    POST`/playlists/${id}/share/`.picks<string>("share_token").or("Не удалось открыть доступ"),
  unsharePlaylist: (id: string) => DELETE`/playlists/${id}/share/`.or("Не удалось закрыть доступ"),
  getSharedPlaylist: (token: string) =>
    GET`/playlists/shared/${token}/`
      .gives<SharedPlaylistReply>()
      .or("Плейлист не найден или ссылка отозвана"),
  // The same path as `getSharedPlaylist`: GET reads the shared playlist, POST saves a copy of it.
  savePlaylistCopy: (token: string) =>
    POST`/playlists/shared/${token}/`.picks<Playlist>("playlist").errorOr("Не удалось сохранить"),
  listPublicPlaylists: () =>
    GET`/playlists/public/`.lists<Playlist>("playlists").or("Не удалось загрузить плейлисты"),
  getPublicPlaylist: (id: string) =>
    GET`/playlists/public/${id}/`.gives<PlaylistWithTracks>().or("Плейлист не найден или закрыт"),
  savePublicPlaylist: (id: string) =>
    POST`/playlists/public/${id}/`.picks<Playlist>("playlist").errorOr("Не удалось сохранить"),
  // The token is for a playlist opened by a shared link; a caller that came another way leaves it
  // out.
  playlistPlayed: (id: string, token?: string | null) =>
    POST`/playlists/${id}/play/`.json(withToken(token)).mayGive<PlaylistCounters>().errorOr("Не получилось"),
  // Track and position go together in each PUT, since a position means nothing without its track.
  // Sending the same pair again changes nothing more.
  savePlaylistProgress: (id: string, trackId: string, position: number, token?: string | null) =>
    PUT`/playlists/${id}/progress/`
      .json({ track_id: trackId, position, ...withToken(token) })
      .or("Не получилось"),
  // `like` picks the method, POST to like and DELETE to take it back. The parentheses make that
  // choice before the template is applied.
  likePlaylist: (id: string, like: boolean, token?: string | null) =>
    (like ? POST : DELETE)`/playlists/${id}/like/`
      .json(withToken(token))
      .mayGive<PlaylistCounters>()
      .errorOr("Не получилось"),

  listStations: () => GET`/radio/`.gives<StationsReply>().or("Не удалось загрузить эфиры"),
  // `channel_id` goes through `filled` because a station can be started without a channel;
  // `playlist_id` is needed and stays outside.
  startStation: (playlistId: string, channelId?: string | null) =>
    POST`/radio/`
      .json({ playlist_id: playlistId, ...filled({ channel_id: channelId }) })
      .gives<StationPayload>()
      .errorOr("Не удалось запустить эфир"),
  getStation: (id: string) => GET`/radio/${id}/`.gives<StationPayload>().or("Эфир закончился"),
  /** `gone` tells a station that is over from one that can't be heard just now. */
  listenStation: (id: string) =>
    POST`/radio/${id}/listen/`
      .gives<StationPayload>()
      .or("Эфир закончился")
      .tells(({ status }) => ({ gone: status === 404 })),
  // The counterpart of `listenStation`: the same path, with DELETE in place of POST.
  leaveStation: (id: string) => DELETE`/radio/${id}/listen/`.ignored(),
  // `extra` is spread after `action`, so it must not hold a key of that name, or it would replace
  // the action.
  controlStation: (
    id: string,
    action: "skip" | "pause" | "resume" | "shuffle",
    extra?: Record<string, unknown>,
  ) =>
    POST`/radio/${id}/control/`
      .json({ action, ...extra })
      .gives<StationPayload>()
      .errorOr("Не получилось"),
  // A 404 is accepted: a station that is over already counts as stopped.
  stopStation: (id: string) => DELETE`/radio/${id}/`.accepts(404).or("Не удалось остановить эфир"),
});

/**
 * `uploadTrack` can't be a row like the others, since rows describe a request and leave the
 * sending to others.
 */
export const music = {
  ...table,

  // The reply is typed `unknown`, so a caller has to check its shape before reading from it.
  uploadTrack(
    file: File,
    playlistId?: string | null,
    { clientId, onProgress }: TrackUploadOptions = {},
  ): Promise<unknown> {
    // Null, undefined or an empty id means the user's own tracks, as in `tracksOf`.
    const operation = playlistId
      ? POST`/playlists/${playlistId}/tracks/upload/`
      : POST`/playlists/tracks/upload/`;
    // The form is made once up front because both ways of sending below need it: the row holds it,
    // and `uploadWithProgress` takes it directly.
    const form = makeForm({ file, client_id: clientId });
    // The failure text is part of the row, so it goes along with `send` only. `uploadWithProgress`
    // gets just the address, the form and the callback.
    const row = operation.form(form).mayGive().errorOr("Не удалось загрузить трек");
    // `runBusy` gets a function and not a running promise, so the upload starts only when that
    // function is called. With a callback and a path the form goes to the base address plus
    // `row.path`; in any other case the row goes through `send`.
    return runBusy("upload", () =>
      onProgress && row.path ? uploadWithProgress(apiBase() + row.path, form, onProgress) : send(row),
    );
  },
};
