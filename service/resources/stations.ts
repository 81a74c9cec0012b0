/*
 * Lets people hear a playlist together: no timer runs here, and the present state is worked out
 * from stored times whenever a request comes. Looking, listening and controlling go through
 * `update`, which brings the station to the current moment, applies at most one change, computes
 * the schedule and stores the result. `shown` and `payload` then turn that into a reply for one
 * particular user. Control and removal check rights beforehand, while looking and listening need
 * only the station's id.
 */
import type { Station, StationPayload, StationsReply } from "@/server/api/records";
import { faceOf } from "../chatting/people";
import { managesChannel, type Room, rooms, roomsOf } from "../chatting/rooms";
import { type Api, bodyOf, callerOf, refuse, type Service, textOf } from "../context";
import { areContacts, Library, type StoredTrack } from "../library";
import {
  bringUpTo,
  listenersOf,
  openStation,
  playableOf,
  type StoredStation,
  scheduleOf,
  skip,
  stationsOf,
} from "../stations";

/** So many listeners are shown by their pictures. */
const SHOWN_LISTENERS = 4;

/** Playlists that everybody hears at the same time. */
export function stations(api: Api, service: Service): void {
  const library = new Library(service);
  const kept = stationsOf(service);
  // Goes by the owner alone, so stations this person started in channels end as well.
  service.on("accountDeleted", (userId) => kept.removeWhere(({ owner }) => owner === userId));

  // Undefined for a personal station and also when the channel's room is no longer found; then
  // only the owner has control.
  const channelOf = ({ channel }: StoredStation): Room | undefined =>
    channel ? rooms(service).get(channel) : undefined;
  const controls = (station: StoredStation, userId: string): boolean => {
    const channel = channelOf(station);
    return station.owner === userId || (channel !== undefined && managesChannel(channel, userId));
  };

  /** Brings the station up to date before it changes: tracks may have ended since the last look. */
  const update = (
    station: StoredStation,
    change: (current: StoredStation, tracks: StoredTrack[], now: number) => StoredStation = (same) => same,
  ) => {
    // The clock is read once, so the change, the schedule and `server_now` in the reply all speak
    // of the same moment.
    const now = Date.now();
    const playlist = library.playlists.get(station.playlist);
    if (!playlist) return refuse(404, "Эфир закончился");
    const tracks = playableOf(library.tracksOf(playlist));
    // Catching up comes first, so that a skip or pause acts on the track playing now and not on
    // the one from the last look. The schedule is computed from the changed station.
    const current = change(bringUpTo(now, station, tracks), tracks, now);
    const schedule = scheduleOf(now, current, tracks);
    // Stores the station as the schedule returns it, so even a GET writes.
    kept.put(schedule.station);
    return { ...schedule, playlist, server_now: now };
  };
  type Updated = ReturnType<typeof update>;

  const shown = ({ station, playlist, now, server_now }: Updated, userId: string): Station => {
    const channel = channelOf(station);
    // The number covers all listeners, the preview only the first of them: with 7 listening the
    // reply says 7 and holds 4 pictures.
    const listeners = listenersOf(station, server_now);
    const can_control = controls(station, userId);
    return {
      id: station.id,
      name: playlist.name,
      is_default: playlist.is_default,
      playlist_id: playlist.id,
      mine: can_control,
      can_control,
      paused: station.paused_at !== undefined,
      shuffle: station.shuffle === true,
      ...(now && { now_title: now.track.title }),
      listeners: listeners.length,
      listeners_preview: listeners.slice(0, SHOWN_LISTENERS).map((listener) => {
        const { avatar_url } = faceOf(service, listener);
        return { id: listener, avatar_url };
      }),
      cover_url: playlist.cover_url ?? null,
      channel: channel
        ? { id: channel.id, name: channel.name ?? "", avatar_url: channel.avatar_url ?? null }
        : null,
      owner: faceOf(service, station.owner),
    };
  };
  const payload = (updated: Updated, userId: string): StationPayload => {
    // Swaps the stored track for its shown form and keeps the entry's other fields; used for the
    // current track and those to come.
    const withTrack = <T extends { track: StoredTrack }>(entry: T) => ({
      ...entry,
      track: library.shownTrack(entry.track),
    });
    return {
      station: shown(updated, userId),
      now: updated.now && withTrack(updated.now),
      next: updated.next.map(withTrack),
      server_now: updated.server_now,
    };
  };

  const find = (id: string): StoredStation => kept.get(id) ?? refuse(404, "Эфир закончился");
  const findControlled = (userId: string, id: string): StoredStation => {
    const station = find(id);
    return controls(station, userId) ? station : refuse(403, "Этим эфиром управляют другие");
  };

  api.get("/radio/", (c) => {
    const { userId } = callerOf(c);
    // Serves twice: to tell which channels' stations to offer, and to list the channels where the
    // user may start one.
    const joined = new Map(roomsOf(service, userId).map((room) => [room.id, room]));
    // For a channel's station only membership counts: not even its owner finds it in the list
    // after leaving the channel.
    const isOffered = ({ owner, channel }: StoredStation) =>
      channel ? joined.has(channel) : owner === userId || areContacts(service, owner, userId);
    const reply: StationsReply = {
      stations: kept.filter(isOffered).map((station) => shown(update(station), userId)),
      channels: [...joined.values()]
        .filter((room) => managesChannel(room, userId))
        .map(({ id, name = "", avatar_url = null }) => ({ id, name, avatar_url })),
    };
    return c.json(reply);
  });

  /** A person has one station, and a channel has one: another playlist takes its place. */
  api.post("/radio/", async (c) => {
    const { userId } = callerOf(c);
    const body = await bodyOf(c);
    const playlist = library.findOwn(userId, textOf(body, "playlist_id"));
    // Empty text means no channel, which makes this a personal station.
    const channelId = textOf(body, "channel_id") || undefined;
    const channel = channelId && rooms(service).get(channelId);
    // An unknown channel and one that the user doesn't manage are refused alike.
    if (channelId && !(channel && managesChannel(channel, userId))) {
      refuse(403, "Эфир канала запускают его владелец и админы");
    }
    if (playableOf(library.tracksOf(playlist)).length === 0) refuse(400, "В плейлисте нечего ставить в эфир");
    // A personal station is looked for among those without a channel, so starting one never
    // displaces a station that the same person runs in a channel.
    const before = kept.find((station) =>
      channelId ? station.channel === channelId : !station.channel && station.owner === userId,
    );
    // The same playlist again keeps the running station with its place and listeners, and the
    // reply is 200 instead of 201.
    if (before?.playlist === playlist.id) return c.json(payload(update(before), userId));
    if (before) kept.remove(before.id);
    return c.json(payload(update(openStation(service, userId, playlist.id, channelId)), userId), 201);
  });

  api.get("/radio/:id/", (c) => c.json(payload(update(find(c.req.param("id"))), callerOf(c).userId)));

  api.delete("/radio/:id/", (c) => {
    kept.remove(findControlled(callerOf(c).userId, c.req.param("id")).id);
    return c.body(null, 204);
  });

  api.post("/radio/:id/listen/", (c) => {
    const { userId } = callerOf(c);
    // Stores the time of this request under the user's id, so a repeated call renews the mark and
    // doesn't count the person twice.
    const updated = update(find(c.req.param("id")), (station, _, now) => ({
      ...station,
      listeners: { ...station.listeners, [userId]: now },
    }));
    return c.json(payload(updated, userId));
  });

  api.delete("/radio/:id/listen/", (c) => {
    const { userId } = callerOf(c);
    // Uses `get` and not `find`, so leaving a station that has already ended still gives 204.
    const station = kept.get(c.req.param("id"));
    if (station) {
      const { [userId]: _, ...listeners } = station.listeners ?? {};
      kept.put({ ...station, listeners });
    }
    return c.body(null, 204);
  });

  // Each entry takes the request's `on` and returns a change for `update`; only shuffle makes use
  // of `on`.
  const actions: Record<string, (on: boolean) => Parameters<typeof update>[1]> = {
    skip: () => (station, tracks, now) => (tracks.length > 0 ? skip(station, tracks, now) : station),
    // Keeps the seconds played since the start: started at 100000 and paused at 130000 ms gives
    // 30. A second pause keeps the first value, even when it is 0.
    pause: () => (station, _, now) => ({
      ...station,
      paused_at: station.paused_at ?? (now - station.started_at) / 1000,
    }),
    // Moves the start forward so that the pause doesn't count as playing: with `paused_at` 30 and
    // the clock at 500000, the start becomes 470000. A station that isn't paused is left alone.
    resume: () => (station, _, now) => {
      if (station.paused_at === undefined) return station;
      return { ...station, started_at: now - station.paused_at * 1000, paused_at: undefined };
    },
    // Clears `drawn` too, so nothing drawn under the former setting is carried over.
    shuffle: (on) => (station) => ({ ...station, shuffle: on, drawn: undefined }),
  };
  api.post("/radio/:id/control/", async (c) => {
    const { userId } = callerOf(c);
    const station = findControlled(userId, c.req.param("id"));
    const body = await bodyOf(c);
    const name = textOf(body, "action");
    // Without `hasOwn`, a name that objects inherit, such as "toString", would be taken for an
    // action.
    const action = Object.hasOwn(actions, name) ? actions[name] : undefined;
    if (!action) return refuse(400, "Эфир так не умеет");
    return c.json(payload(update(station, action(body.on === true)), userId));
  });
}
