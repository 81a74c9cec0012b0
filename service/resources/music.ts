/*
 * Serves the routes by which users keep their own playlists: list, create, read, change, delete
 * and set a cover. Storage and the shape of the answers are left to one shared library, while this
 * code checks names and finds the playlist through its owner before touching it. It also hooks
 * into the service to clean up after deleted accounts and to open track files to those who can
 * find them.
 */
import { randomUUID } from "node:crypto";
import { type Api, bodyOf, callerOf, refuse, type Service, textOf } from "../context";
import { Library, type StoredPlaylist } from "../library";
import { keepPicture } from "./pictures";
import { fileOf, formOf } from "./uploads";

const LONGEST_NAME = 60;

/** The user's own playlists. */
export function music(api: Api, service: Service): void {
  const library = new Library(service);
  const { playlists, tracks } = library;
  service.on("accountDeleted", (userId) => {
    for (const playlist of playlists.filter(({ owner }) => owner === userId))
      library.removePlaylist(playlist);
  });
  // A file may be fetched when some track points to it and the user has come across that track.
  // Tracks store the address with its scheme and the key comes without, so it is added for the
  // comparison.
  service.allowMedia((userId, key) =>
    tracks.all().some((track) => track.file_url === `s3://${key}` && library.hasFound(track, userId)),
  );

  // Trimmed before it is measured, so spaces around a name neither fill it nor count towards the
  // 60.
  const nameIn = (body: Record<string, unknown>): string => {
    const name = textOf(body, "name").trim();
    if (!name) refuse(400, "Название пустое");
    if (name.length > LONGEST_NAME) refuse(400, "Название длиннее 60 символов");
    return name;
  };

  api.get("/playlists/", (c) => {
    const { userId } = callerOf(c);
    return c.json({
      playlists: library.playlistsOf(userId).map((playlist) => library.shown(playlist, userId)),
    });
  });

  api.post("/playlists/", async (c) => {
    const { userId } = callerOf(c);
    const name = nameIn(await bodyOf(c));
    const playlist = playlists.put({ id: randomUUID(), owner: userId, name, is_default: false });
    return c.json(library.shown(playlist, userId), 201);
  });

  api.get("/playlists/:id/", (c) => {
    const { userId } = callerOf(c);
    return c.json(library.shownWithTracks(library.findOwn(userId, c.req.param("id")), userId));
  });

  api.patch("/playlists/:id/", async (c) => {
    const { userId } = callerOf(c);
    const body = await bodyOf(c);
    // Looked up only once the body is there: with no wait between reading and writing, a change
    // made meanwhile is not overwritten by an old copy.
    const playlist = library.findOwn(userId, c.req.param("id"));
    // Fields that were not sent keep their value, and is_public changes only for a real boolean,
    // so the text "false" does nothing.
    const changed = playlists.put({
      ...playlist,
      ...("name" in body && { name: nameIn(body) }),
      ...(typeof body.is_public === "boolean" && { is_public: body.is_public }),
    });
    return c.json(library.shown(changed, userId));
  });

  api.delete("/playlists/:id/", (c) => {
    const playlist = library.findOwn(callerOf(c).userId, c.req.param("id"));
    if (playlist.is_default) refuse(400, "Этот плейлист не удалить");
    library.removePlaylist(playlist);
    return c.body(null, 204);
  });

  /** A new address each time, since pictures are cached by theirs; pages that show the old one keep it. */
  const setCover = ({ id }: StoredPlaylist, cover_url: string | null) => {
    playlists.patch(id, { cover_url });
    return { id, cover_url };
  };
  api.post("/playlists/:id/cover/", async (c) => {
    const { userId } = callerOf(c);
    // Checked first, so that no picture is stored for a playlist that is not the caller's.
    library.findOwn(userId, c.req.param("id"));
    const cover_url = await keepPicture(service, userId, fileOf(await formOf(c, service), service));
    // Found once more, because the playlist may have been deleted while the picture was being
    // uploaded.
    return c.json(setCover(library.findOwn(userId, c.req.param("id")), cover_url));
  });
  api.delete("/playlists/:id/cover/", (c) =>
    c.json(setCover(library.findOwn(callerOf(c).userId, c.req.param("id")), null)),
  );
}
