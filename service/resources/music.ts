import { randomUUID } from "node:crypto";
import type { Context } from "hono";
import { findMessage } from "../chatting/posting";
import { type Api, bodyOf, callerOf, type Env, refuse, type Service, textOf } from "../context";
import { captionOf, Library, type StoredPlaylist } from "../library";
import { fileOf, formOf } from "./uploads";

/** The user's own music as far as uploads and "add to my music" need it: one default playlist each. */
export function music(api: Api, service: Service): void {
  const library = new Library(service);
  const { playlists, tracks } = library;
  service.on("accountDeleted", (userId) => {
    tracks.removeWhere(({ owner }) => owner === userId);
    playlists.removeWhere(({ owner }) => owner === userId);
  });
  service.allowMedia((userId, key) =>
    tracks.all().some(({ owner, file_url }) => owner === userId && file_url === `s3://${key}`),
  );

  const wanted = (userId: string, id: string | undefined): StoredPlaylist => {
    const playlist = id === undefined ? library.defaultOf(userId) : playlists.get(id);
    if (playlist?.owner !== userId) refuse(404, "Такого плейлиста нет");
    return playlist;
  };

  api.get("/playlists/", (c) => {
    const { userId } = callerOf(c);
    library.defaultOf(userId); // everybody has one
    const own = playlists.filter(({ owner }) => owner === userId);
    return c.json({ playlists: own.map((playlist) => library.shown(playlist, userId)) });
  });

  api.post("/playlists/", async (c) => {
    const { userId } = callerOf(c);
    const name = textOf(await bodyOf(c), "name").trim();
    if (!name) refuse(400, "Название пустое");
    const playlist = playlists.put({ id: randomUUID(), owner: userId, name, is_default: false });
    return c.json(library.shown(playlist, userId), 201);
  });

  api.get("/playlists/all-tracks/", (c) => {
    const { userId } = callerOf(c);
    const query = (c.req.query("q") ?? "").toLowerCase();
    const found = tracks.filter(
      ({ owner, title, artist }) => owner === userId && `${artist} ${title}`.toLowerCase().includes(query),
    );
    return c.json({
      tracks: found.map((track) => ({
        ...library.shownTrack(track),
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
    if (client_id !== "" && known) return c.json(library.shownTrack(known));
    const upload = fileOf(form, service);
    const file = await service.files.saveBlob({ owner: userId, name: upload.name, open: false }, upload);
    if (!/^(audio|video)\//.test(file.type)) {
      service.files.remove(file.id);
      refuse(400, "Это не музыка");
    }
    const caption = captionOf(upload.name);
    const track = library.add(playlist, { ...caption, file_url: `s3://${file.id}` }, client_id);
    return c.json(library.shownTrack(track), 201);
  };
  api.post("/playlists/tracks/upload/", upload);
  api.post("/playlists/:id/tracks/upload/", upload);

  /** An own track, one of a playlist whose link the user has, or one of a message that the user sees. */
  const sourceOf = (userId: string, body: Record<string, unknown>) => {
    const track = tracks.get(textOf(body, "track_id"));
    if (track) {
      library.open(track.playlist, userId, textOf(body, "token"));
      return track;
    }
    const { message } = findMessage(service, userId, textOf(body, "message_id"));
    if (message.file_url) return { file_url: message.file_url, ...captionOf(message.file_name ?? "") };
    return refuse(404, "Такого трека нет");
  };
  const add = async (c: Context<Env>) => {
    const { userId } = callerOf(c);
    const body = await bodyOf(c);
    const playlist = wanted(userId, c.req.param("id"));
    const track = sourceOf(userId, body);
    const already = library.tracksOf(playlist).some(({ file_url }) => file_url === track.file_url);
    if (!already) library.add(playlist, track);
    return c.json({ already, playlist: library.shown(playlist, userId) });
  };
  api.post("/playlists/tracks/", add);
  api.post("/playlists/:id/tracks/", add);

  api.get("/playlists/public/", (c) => {
    callerOf(c);
    return c.json({ playlists: [] });
  });

  api.get("/playlists/:id/", (c) => {
    const { userId } = callerOf(c);
    const playlist = wanted(userId, c.req.param("id"));
    return c.json({
      playlist: library.shown(playlist, userId),
      tracks: library.tracksOf(playlist).map(library.shownTrack),
    });
  });
}
