/*
 * Lets a playlist be used by people other than its owner: a share token or the public list leads
 * to it, and it can then be viewed, copied, played and liked. Handlers get the playlist through a
 * lookup that refuses when access is missing, and write only after that. Likes, plays and
 * listening places all live on the one stored playlist record, and writes mostly put back the
 * record just read with one field replaced. Copies made by link and from the public list go
 * through the same helper, which picks the name.
 */
import { randomUUID } from "node:crypto";
import { nameOf } from "../chatting/people";
import { type Api, bodyOf, callerOf, refuse, type Service, textOf } from "../context";
import { Library, type StoredPlaylist } from "../library";
import { changeVibe } from "./vibe-history";

/** Playlists of others: found by a link or among the public ones, played, liked and copied. */
export function sharedMusic(api: Api, service: Service): void {
  const library = new Library(service);
  const { playlists, tracks } = library;

  api.post("/playlists/:id/share/", (c) => {
    const playlist = library.findOwn(callerOf(c).userId, c.req.param("id"));
    // An existing token is kept, so sharing twice gives the same link. After the DELETE below a
    // new one is drawn, and the old link stays dead.
    const share_token = playlist.share_token || randomUUID();
    playlists.put({ ...playlist, share_token });
    return c.json({ share_token });
  });
  api.delete("/playlists/:id/share/", (c) => {
    const playlist = library.findOwn(callerOf(c).userId, c.req.param("id"));
    playlists.put({ ...playlist, share_token: undefined });
    return c.json({});
  });

  /** A default playlist is called the same with everybody: a copy goes by its owner. */
  const copy = (source: StoredPlaylist, userId: string) => {
    const name = source.is_default ? nameOf(service, source.owner) : source.name;
    return { playlist: library.shown(library.copy(source, userId, name), userId) };
  };

  // A playlist that isn't shared has an undefined token, which never equals a string from the
  // path.
  const byToken = (token: string): StoredPlaylist =>
    playlists.find(({ share_token }) => share_token === token) ??
    refuse(404, "Плейлист не найден или ссылка отозвана");
  api.get("/playlists/shared/:token/", (c) => {
    const { userId } = callerOf(c);
    const playlist = byToken(c.req.param("token"));
    return c.json({
      ...library.shownWithTracks(playlist, userId),
      owner: nameOf(service, playlist.owner),
    });
  });
  api.post("/playlists/shared/:token/", (c) =>
    c.json(copy(byToken(c.req.param("token")), callerOf(c).userId), 201),
  );

  /** Whether the playlist is shown among the public ones: those of people with whom the user talks. */
  const isOffered = (playlist: StoredPlaylist, userId: string): boolean =>
    playlist.is_public === true && playlist.owner !== userId && library.isOpenTo(playlist, userId);
  // An unknown id and a playlist that isn't offered get the same 404, so the reply doesn't tell
  // which it was.
  const offered = (userId: string, id: string): StoredPlaylist => {
    const playlist = playlists.get(id);
    return playlist && isOffered(playlist, userId) ? playlist : refuse(404, "Плейлист не найден или закрыт");
  };
  api.get("/playlists/public/", (c) => {
    const { userId } = callerOf(c);
    const found = playlists.filter((playlist) => isOffered(playlist, userId));
    return c.json({ playlists: found.map((playlist) => library.shownWithOwner(playlist, userId)) });
  });
  api.get("/playlists/public/:id/", (c) => {
    const { userId } = callerOf(c);
    const playlist = offered(userId, c.req.param("id"));
    return c.json({
      ...library.shownWithTracks(playlist, userId),
      playlist: library.shownWithOwner(playlist, userId),
    });
  });
  api.post("/playlists/public/:id/", (c) => {
    const { userId } = callerOf(c);
    return c.json(copy(offered(userId, c.req.param("id")), userId), 201);
  });

  api.post("/playlists/:id/play/", async (c) => {
    const { userId } = callerOf(c);
    // The body is awaited before the playlist is opened: nothing else can run between reading the
    // count and storing it, so no play is lost.
    const playlist = library.open(c.req.param("id"), userId, textOf(await bodyOf(c), "token"));
    const played = playlists.put({ ...playlist, plays: (playlist.plays ?? 0) + 1 });
    return c.json(library.countersOf(played, userId));
  });

  api.on(["POST", "DELETE"], "/playlists/:id/like/", async (c) => {
    const { userId } = callerOf(c);
    const playlist = library.open(c.req.param("id"), userId, textOf(await bodyOf(c), "token"));
    if (playlist.owner === userId) refuse(400, "Свой плейлист не лайкнуть");
    // The caller is taken out first, so a repeated like leaves one entry: ["a", "b"] liked again
    // by "a" becomes ["b", "a"].
    const others = (playlist.liked_by ?? []).filter((id) => id !== userId);
    const isLiked = c.req.method === "POST";
    const liked = playlists.put({ ...playlist, liked_by: isLiked ? [...others, userId] : others });
    if (isLiked) thank(liked, userId);
    return c.json(library.countersOf(liked, userId));
  });
  /** Somebody's first like does the owner good. */
  const thank = (playlist: StoredPlaylist, by: string) => {
    const { id, owner, name, thanked = [] } = playlist;
    // Removing a like doesn't touch `thanked`, so like, unlike and like again bring the owner one
    // point, not two.
    if (thanked.includes(by)) return;
    playlists.patch(id, { thanked: [...thanked, by] });
    changeVibe(service, owner, { kind: "playlist_like", by, points: 1, playlist: name });
  };

  api.put("/playlists/:id/progress/", async (c) => {
    const { userId } = callerOf(c);
    const body = await bodyOf(c);
    const playlist = library.open(c.req.param("id"), userId, textOf(body, "token"));
    // Anything that isn't a number becomes 0, and so does a negative one: "abc" and -5 both give
    // 0, "12.5" gives 12.5.
    const place = { track_id: textOf(body, "track_id"), position: Math.max(0, Number(body.position) || 0) };
    // An unknown track gives undefined here, which differs from the id too, so one comparison
    // refuses both cases.
    if (tracks.get(place.track_id)?.playlist !== playlist.id) refuse(400, "В плейлисте нет такого трека");
    playlists.put({ ...playlist, places: { ...playlist.places, [userId]: place } });
    return c.json({});
  });
}
