import { randomUUID } from "node:crypto";
import type { Context } from "hono";
import { findMessage } from "../chatting/posting";
import { type Api, bodyOf, callerOf, type Env, refuse, type Service, textOf } from "../context";
import { fileOf, formOf } from "./uploads";

interface Playlist {
  id: string;
  owner: string;
  name: string;
  is_default: boolean;
}

interface Track {
  id: string;
  playlist: string;
  owner: string;
  title: string;
  artist: string;
  file_url: string;
  /** Named by the uploader, so that a repeated upload makes no second track. */
  client_id: string;
}

/** The user's own music as far as uploads and "add to my music" need it: one default playlist each. */
export function music(api: Api, service: Service): void {
  const playlists = service.store.collection<Playlist>("playlists");
  const tracks = service.store.collection<Track>("tracks");
  service.on("accountDeleted", (userId) => {
    tracks.removeWhere(({ owner }) => owner === userId);
    playlists.removeWhere(({ owner }) => owner === userId);
  });
  service.allowMedia((userId, key) =>
    tracks.all().some(({ owner, file_url }) => owner === userId && file_url === `s3://${key}`),
  );

  const defaultOf = (userId: string): Playlist =>
    playlists.find(({ owner, is_default }) => owner === userId && is_default) ??
    playlists.put({ id: randomUUID(), owner: userId, name: "Моя музыка", is_default: true });
  const wanted = (userId: string, id: string | undefined): Playlist => {
    const playlist = id === undefined ? defaultOf(userId) : playlists.get(id);
    if (playlist?.owner !== userId) refuse(404, "Такого плейлиста нет");
    return playlist;
  };
  const tracksOf = ({ id }: Playlist) => tracks.filter(({ playlist }) => playlist === id);
  const shown = ({ owner: _, ...playlist }: Playlist) => ({
    ...playlist,
    cover_url: null,
    is_public: false,
    plays: 0,
    likes: 0,
    liked: false,
    tracks_count: tracksOf({ owner: "", ...playlist }).length,
    resume: null,
  });
  const shownTrack = ({ id, title, artist, file_url }: Track) => ({ id, title, artist, file_url });

  api.get("/playlists/", (c) => {
    const { userId } = callerOf(c);
    return c.json({ playlists: playlists.filter(({ owner }) => owner === userId).map(shown) });
  });

  api.get("/playlists/all-tracks/", (c) => {
    const { userId } = callerOf(c);
    const query = (c.req.query("q") ?? "").toLowerCase();
    const found = tracks.filter(
      ({ owner, title, artist }) => owner === userId && `${artist} ${title}`.toLowerCase().includes(query),
    );
    return c.json({
      tracks: found.map((track) => ({
        ...shownTrack(track),
        playlist_name: playlists.get(track.playlist)?.name,
      })),
    });
  });

  const upload = async (c: Context<Env>) => {
    const { userId } = callerOf(c);
    const playlist = wanted(userId, c.req.param("id"));
    const form = await formOf(c, service);
    const client_id = String(form.get("client_id") ?? "");
    const known = tracks.find((track) => track.owner === userId && track.client_id === client_id);
    if (client_id !== "" && known) return c.json(shownTrack(known));
    const upload = fileOf(form, service);
    const file = await service.files.saveBlob({ owner: userId, name: upload.name, open: false }, upload);
    if (!/^(audio|video)\//.test(file.type)) {
      service.files.remove(file.id);
      refuse(400, "Это не музыка");
    }
    const track = tracks.put({
      id: randomUUID(),
      playlist: playlist.id,
      owner: userId,
      ...captionOf(upload.name),
      file_url: `s3://${file.id}`,
      client_id,
    });
    return c.json(shownTrack(track), 201);
  };
  api.post("/playlists/tracks/upload/", upload);
  api.post("/playlists/:id/tracks/upload/", upload);

  /** A track of a message that the user sees, or one of the own tracks. */
  const sourceOf = (userId: string, body: Record<string, unknown>) => {
    const own = tracks.get(textOf(body, "track_id"));
    if (own?.owner === userId) return own;
    const { message } = findMessage(service, userId, textOf(body, "message_id"));
    if (message.file_url) return { file_url: message.file_url, ...captionOf(message.file_name ?? "") };
    return refuse(404, "Такого трека нет");
  };
  const add = async (c: Context<Env>) => {
    const { userId } = callerOf(c);
    const body = await bodyOf(c);
    const playlist = wanted(userId, c.req.param("id"));
    const { file_url, title, artist } = sourceOf(userId, body);
    const already = tracksOf(playlist).some((track) => track.file_url === file_url);
    if (!already) {
      const id = randomUUID();
      tracks.put({ id, playlist: playlist.id, owner: userId, title, artist, file_url, client_id: "" });
    }
    return c.json({ already, playlist: shown(playlist) });
  };
  api.post("/playlists/tracks/", add);
  api.post("/playlists/:id/tracks/", add);

  api.get("/playlists/public/", (c) => {
    callerOf(c);
    return c.json({ playlists: [] });
  });

  api.get("/playlists/:id/", (c) => {
    const playlist = wanted(callerOf(c).userId, c.req.param("id"));
    return c.json({ playlist: shown(playlist), tracks: tracksOf(playlist).map(shownTrack) });
  });
}

/** "Artist - Title.mp3", as most music files are named. */
function captionOf(fileName: string): Pick<Track, "title" | "artist"> {
  const name = fileName.replace(/\.\w{2,5}$/, "");
  const [artist = "", ...title] = name.split(/\s+[-–—]\s+/);
  return title.length > 0 ? { artist, title: title.join(" – ") } : { artist: "", title: name };
}
