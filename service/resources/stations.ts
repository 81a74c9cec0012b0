import type { StationPayload } from "@/server/api/records";
import { senderOf } from "../chatting/people";
import { rooms } from "../chatting/rooms";
import { type Api, callerOf, refuse, type Service } from "../context";
import { Library, type StoredTrack } from "../library";
import { stationsOf } from "../stations";

/** Of tracks that don't say how long they are. */
const USUAL_SECONDS = 180;
const secondsOf = ({ duration }: StoredTrack): number => duration || USUAL_SECONDS;

/** Playlists that everybody hears at the same time. */
export function stations(api: Api, service: Service): void {
  const library = new Library(service);
  const kept = stationsOf(service);
  service.on("accountDeleted", (userId) => kept.removeWhere(({ owner }) => owner === userId));

  api.get("/radio/:id/", (c) => {
    const { userId } = callerOf(c);
    const station = kept.get(c.req.param("id"));
    const playlist = station && library.playlists.get(station.playlist);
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
