import { randomUUID } from "node:crypto";
import type { StationPayload } from "@/server/api/records";
import { nameOf, senderOf } from "../chatting/people";
import { rooms } from "../chatting/rooms";
import { type Api, bodyOf, callerOf, refuse, type Service, textOf } from "../context";
import { Library, type StoredPlaylist, type StoredTrack } from "../library";

/** A playlist that everybody hears at the same time. */
export interface StoredStation {
  id: string;
  owner: string;
  playlist: string;
  /** The channel that runs it, if one does. */
  channel?: string;
  /** Ms, when its first track began. */
  started_at: number;
}

/** Of tracks that don't say how long they are. */
const USUAL_SECONDS = 180;
const secondsOf = ({ duration }: StoredTrack): number => duration || USUAL_SECONDS;

/** Playlists that people pass on by a link, and stations. */
export function sharedMusic(api: Api, service: Service): void {
  const library = new Library(service);
  const { playlists, tracks } = library;
  const stations = service.store.collection<StoredStation>("stations");
  service.on("accountDeleted", (userId) => stations.removeWhere(({ owner }) => owner === userId));
  // whoever has a link to the playlist learnt the key from it
  service.allowMedia((_userId, key) =>
    tracks
      .filter(({ file_url }) => file_url === `s3://${key}`)
      .some(
        ({ playlist }) =>
          playlists.get(playlist)?.share_token ||
          stations.all().some((station) => station.playlist === playlist),
      ),
  );

  api.post("/playlists/:id/share/", (c) => {
    const playlist = library.open(c.req.param("id"), callerOf(c).userId, "");
    const share_token = playlist.share_token || randomUUID();
    playlists.put({ ...playlist, share_token });
    return c.json({ share_token });
  });

  api.delete("/playlists/:id/share/", (c) => {
    const playlist = library.open(c.req.param("id"), callerOf(c).userId, "");
    playlists.put({ ...playlist, share_token: undefined });
    return c.json({});
  });

  const byToken = (token: string): StoredPlaylist =>
    playlists.find(({ share_token }) => share_token === token) ??
    refuse(404, "Плейлист не найден или ссылка отозвана");

  api.get("/playlists/shared/:token/", (c) => {
    const { userId } = callerOf(c);
    const playlist = byToken(c.req.param("token"));
    return c.json({
      playlist: library.shown(playlist, userId),
      owner: nameOf(service, playlist.owner),
      tracks: library.tracksOf(playlist).map(library.shownTrack),
    });
  });

  /** A copy of one's own, which outlives the link. */
  api.post("/playlists/shared/:token/", (c) => {
    const { userId } = callerOf(c);
    const source = byToken(c.req.param("token"));
    const name = source.is_default ? nameOf(service, source.owner) : source.name;
    const copy = playlists.put({ id: randomUUID(), owner: userId, name, is_default: false });
    for (const track of library.tracksOf(source)) library.add(copy, track);
    return c.json({ playlist: library.shown(copy, userId) }, 201);
  });

  api.post("/playlists/:id/play/", async (c) => {
    const { userId } = callerOf(c);
    const playlist = library.open(c.req.param("id"), userId, textOf(await bodyOf(c), "token"));
    const played = playlists.put({ ...playlist, plays: (playlist.plays ?? 0) + 1 });
    return c.json(library.countersOf(played, userId));
  });

  for (const [method, isLiked] of [
    ["POST", true],
    ["DELETE", false],
  ] as const) {
    api.on(method, "/playlists/:id/like/", async (c) => {
      const { userId } = callerOf(c);
      const playlist = library.open(c.req.param("id"), userId, textOf(await bodyOf(c), "token"));
      if (playlist.owner === userId) refuse(400, "Свой плейлист не лайкнуть");
      const others = (playlist.liked_by ?? []).filter((id) => id !== userId);
      const liked = playlists.put({ ...playlist, liked_by: isLiked ? [...others, userId] : others });
      return c.json(library.countersOf(liked, userId));
    });
  }

  api.put("/playlists/:id/progress/", async (c) => {
    const { userId } = callerOf(c);
    const body = await bodyOf(c);
    const playlist = library.open(c.req.param("id"), userId, textOf(body, "token"));
    const place = { track_id: textOf(body, "track_id"), position: Math.max(0, Number(body.position) || 0) };
    if (tracks.get(place.track_id)?.playlist !== playlist.id) refuse(400, "В плейлисте нет такого трека");
    playlists.put({ ...playlist, places: { ...playlist.places, [userId]: place } });
    return c.json({});
  });

  api.get("/radio/:id/", (c) => {
    const { userId } = callerOf(c);
    const station = stations.get(c.req.param("id"));
    const playlist = station && playlists.get(station.playlist);
    const list = playlist ? library.tracksOf(playlist) : [];
    if (!station || !playlist || list.length === 0) return refuse(404, "Эфир закончился");
    const { id, username = "", avatar_url } = senderOf(service, station.owner);
    const channel = station.channel ? rooms(service).get(station.channel) : undefined;
    const payload: StationPayload = {
      station: {
        id: station.id,
        name: playlist.name,
        is_default: playlist.is_default,
        playlist_id: playlist.id,
        mine: station.owner === userId,
        can_control: station.owner === userId,
        paused: false,
        shuffle: false,
        listeners: 0,
        listeners_preview: [],
        cover_url: playlist.cover_url ?? null,
        channel: channel
          ? { id: channel.id, name: channel.name ?? "", avatar_url: channel.avatar_url ?? null }
          : null,
        owner: { id, username, avatar_url },
      },
      ...onAir(library, list, station.started_at),
    };
    return c.json(payload);
  });
}

/** What sounds now and next: the list runs in a circle. */
function onAir(
  library: Library,
  list: readonly StoredTrack[],
  startedAt: number,
): Pick<StationPayload, "now" | "next" | "server_now"> {
  const server_now = Date.now();
  const roundMs = list.reduce((sum, track) => sum + secondsOf(track) * 1000, 0);
  let started_at = server_now - ((server_now - startedAt) % roundMs);
  let index = 0;
  while (started_at + secondsOf(list[index]!) * 1000 <= server_now) {
    started_at += secondsOf(list[index]!) * 1000;
    index++;
  }
  const coming = [...list.slice(index), ...list.slice(0, index)].map((track) => {
    const entry = { track: library.shownTrack(track), started_at };
    started_at += secondsOf(track) * 1000;
    return entry;
  });
  const [now, ...next] = coming;
  return { now: now ? { ...now, position: 0 } : null, next, server_now };
}
