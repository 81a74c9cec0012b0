/*
 * Checks the station clock twice: as plain functions on made-up tracks, then through HTTP with two
 * guests. The first two tests pass `now` in, so no timer runs: bringUpTo settles what is on air,
 * scheduleOf lists what follows, and skip moves on by one. The last test is one long story whose
 * steps build on each other: upload, open, listen, pause, resume, channel, close. Moving a step
 * there changes what later ones find.
 */
import { expect, it } from "vitest";
import type { Station, StationPayload } from "@/server/api/records";
import type { StoredTrack } from "./library";
import { Guest } from "./resources/chat-people";
import { hum } from "./sample/drawings";
import { bringUpTo, type StoredStation, scheduleOf, skip } from "./stations";
import { startTestService } from "./test-service";

/**
 * Durations are in seconds, while `now` and started_at are in ms. The cast leaves out the fields
 * that the clock doesn't read.
 */
const track = (id: string, place: number, duration: number) => ({ id, place, duration }) as StoredTrack;
/**
 * One full circle takes 10 + 20 + 30 = 60 seconds, so the expected times below can be added up by
 * hand.
 */
const [a, b, c] = [track("a", 1, 10), track("b", 2, 20), track("c", 3, 30)];
const station: StoredStation = { id: "s", owner: "o", playlist: "p", started_at: 0 };

// Each row holds a title, now, changes to the station, the tracks, and the expected track with its
// start. In the second row 100 circles end at 6,000,000 and "a" at 6,010,000, so "b" is on air at
// 6,012,000. In the fourth, "x" is gone: the first place above 1.5 is that of "b", which starts at
// now, not at the old start.
it.each<[string, number, Partial<StoredStation>, StoredTrack[], [string | undefined, number]]>([
  ["begins with the first track", 5000, {}, [a, b, c], ["a", 0]],
  ["runs in a circle", 60_000 * 100 + 12_000, {}, [a, b, c], ["b", 60_000 * 100 + 10_000]],
  ["repeats a single track as a new start", 25_000, { track: "a" }, [a], ["a", 20_000]],
  ["goes on behind a track that was taken out", 5000, { track: "x", place: 1.5 }, [a, b, c], ["b", 5000]],
  ["stands while it is paused", 500_000, { track: "b", place: 2, paused_at: 3 }, [a, b, c], ["b", 0]],
  ["is silent without tracks", 5000, { track: "a" }, [], [undefined, 5000]],
])("%s", (_, now, fields, tracks, expected) => {
  const { track, started_at } = bringUpTo(now, { ...station, ...fields }, tracks);
  expect([track, started_at]).toEqual(expected);
});

it("tells what comes past the end of the list, and draws it beforehand when it is shuffled", () => {
  const now = 4000;
  // "b" began at 0 and lasts 20 seconds, so "c" starts at 20,000, "a" 30 seconds later at 50,000,
  // and so on round the circle. The value of now doesn't shift these times, as the station isn't
  // paused.
  const told = scheduleOf(now, { ...station, track: "b", place: 2 }, [a, b, c]);
  expect(told.next.map((entry) => [entry.track.id, entry.started_at])).toEqual([
    ["c", 20_000],
    ["a", 50_000],
    ["b", 60_000],
    ["c", 80_000],
    ["a", 110_000],
  ]);
  let shuffled = scheduleOf(now, { ...station, track: "b", place: 2, shuffle: true }, [a, b, c]);
  // The order is random, so one pass proves little. With three tracks, twenty skips cross several
  // seams between rounds, where the same track could come twice in a row.
  for (let round = 0; round < 20; round++) {
    const wanted = shuffled.next.map((entry) => entry.track.id);
    expect(wanted[0]).not.toBe(shuffled.station.track);
    // Carries on with the returned station, since that holds the drawn order. With the old one,
    // the next call would draw afresh and break what was told.
    shuffled = scheduleOf(now, skip(shuffled.station, [a, b, c], now), [a, b, c]);
    // Five tracks were told; after the skip the first of them is on air and the other four lead
    // the list. The slice cuts off the entry that wasn't told before.
    expect([shuffled.station.track, ...shuffled.next.map((entry) => entry.track.id)].slice(0, 5)).toEqual(
      wanted,
    );
  }
});

it("goes on air for one's contacts or a channel's readers, and obeys those who run it", async () => {
  const at = await startTestService();
  const anna = new Guest(at, await at.join("anna"));
  const boris = new Guest(at, await at.join("boris"));
  const [{ id: playlist_id }] = (await anna.call("GET", "/playlists/")).playlists;
  // Nothing has been uploaded yet, so there is nothing to put on air.
  expect(await anna.refusal("POST", "/radio/", { playlist_id })).toBe(400);
  const upload = async (name: string, content: Buffer) => {
    const form = new FormData();
    form.set("file", new File([new Uint8Array(content)], name));
    return anna.call("POST", "/playlists/tracks/upload/", form);
  };
  // Has the start of an MP3 but no sound to measure. What sounds further down must be the other
  // file, as a track without a known length can't be scheduled.
  await upload("Неизвестно сколько.mp3", Buffer.from("ID3\x04 and so on"));
  const song = await upload("Раз.wav", hum([440], 30));

  const { station: own }: StationPayload = await anna.call("POST", "/radio/", { playlist_id });
  // Opening the same playlist again gives back the running station instead of a second one.
  expect((await anna.call("POST", "/radio/", { playlist_id })).station.id).toBe(own.id);
  const listed = async (): Promise<Station[]> => (await boris.call("GET", "/radio/")).stations;
  expect(await listed()).toEqual([]);

  const file = `/media/sign/?key=${song.file_url.replace("s3://", "")}`;
  // The file is refused until its reader listens to the station; the same request goes through
  // after the listen call.
  expect(await boris.refusal("GET", file)).toBe(404);
  // Listening works by id, although the list just came back empty for this guest.
  const heard: StationPayload = await boris.call("POST", `/radio/${own.id}/listen/`);
  expect(heard).toMatchObject({
    now: { track: { id: song.id } },
    station: { listeners: 1, can_control: false },
  });
  await boris.call("GET", file);
  await boris.call("POST", "/playlists/tracks/", { track_id: song.id });
  expect(await boris.refusal("POST", `/radio/${own.id}/control/`, { action: "skip" })).toBe(403);

  const paused = await anna.call("POST", `/radio/${own.id}/control/`, { action: "pause" });
  const later: StationPayload = await boris.call("GET", `/radio/${own.id}/`);
  // A paused station reports its stored position, so a later request sees the same one.
  expect([later.station.paused, later.now?.position]).toEqual([true, paused.now.position]);
  const running: StationPayload = await anna.call("POST", `/radio/${own.id}/control/`, { action: "resume" });
  // Resuming moves the start back by the seconds already played. The precision of -1 allows a
  // difference of less than 5 ms.
  expect(running.server_now - running.now!.started_at).toBeCloseTo(paused.now.position * 1000, -1);

  const { channel } = await anna.call("POST", "/channels/", { name: "Двор" });
  expect((await anna.call("GET", "/radio/")).channels).toMatchObject([{ id: channel.id, name: "Двор" }]);
  await boris.call("POST", `/channels/${channel.id}/subscribe/`);
  expect(await boris.refusal("POST", "/radio/", { playlist_id, channel_id: channel.id })).toBe(404);
  await anna.call("POST", "/radio/", { playlist_id, channel_id: channel.id });
  // An array in toMatchObject must also match in length, so this shows too that the owner's
  // private station is still not listed.
  expect(await listed()).toMatchObject([{ channel: { name: "Двор" }, mine: false }]);

  await boris.call("DELETE", `/radio/${own.id}/listen/`);
  expect(await boris.refusal("DELETE", `/radio/${own.id}/`)).toBe(403);
  await anna.call("DELETE", `/radio/${own.id}/`);
  // The guest could listen by this id before, so the 404 comes from the station's end.
  expect(await boris.refusal("POST", `/radio/${own.id}/listen/`)).toBe(404);
});
