/*
 * Tests the choice of clock samples, then the station session with the real player and a server
 * made of `air`, `status` and `held`. A test changes these, lets time pass with `hear`, and looks
 * at the output, the session or the requests in `sent`. The session learns of a change by its next
 * question, by a planned one or by `applyStation`, so the waits are chosen to reach or miss the
 * poll every 15 s.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import type { StationPayload } from "@/server/api/records";
import { getPlayerState, playQueue, stopPlayer, togglePlayback } from "@/stores/player";
import { Output } from "../stand-in";
import { addSample, type ClockSample, serverTime } from "./clock";
import {
  applyStation,
  joinedStation,
  joinStation,
  leaveJoinedStation,
  setStationEndedHandler,
} from "./session";

// Samples are pairs of delay and offset. In the first row two answers took 120 ms, and the earlier
// one wins. In the second, the sixth sample pushes out the quickest, leaving 40 ms as the best. In
// the third, the offsets differ by 179,988 ms where (10 + 90) / 2 + 50 = 100 are allowed, so the
// older sample is dropped.
it.each<[string, ClockSample[], number]>([
  [
    "trusts the quickest answer",
    [
      [300, 90],
      [120, 50],
      [120, 60],
    ].map(sample),
    50,
  ],
  [
    "forgets the oldest",
    [
      [10, 5],
      [50, 1],
      [50, 2],
      [50, 3],
      [50, 4],
      [40, 6],
    ].map(sample),
    6,
  ],
  [
    "starts anew when the device's clock was set",
    [
      [10, 180_000],
      [90, 12],
    ].map(sample),
    12,
  ],
])("%s", (_, samples, offset) => {
  const kept = samples.reduce<ClockSample[]>(addSample, []);
  expect(serverTime(kept, 1000)).toBe(1000 + offset);
});
/**
 * Has to be a function declaration: the table above calls it while the module loads, before this
 * line is reached.
 */
function sample([delay = 0, offset = 0]: number[]): ClockSample {
  return { delay, offset };
}

/** Its clock is three minutes ahead of the page's. */
const AHEAD_MS = 180_000;
const station = { id: "s", name: "Волна", playlist_id: "p", listeners: 1, owner: { id: "o", username: "o" } };
/**
 * While the station runs, `started_at` decides the place; while it is paused, `position` does.
 * Without `length` no change of track can be planned, and the poll alone brings news.
 */
let air: { track: string; started_at: number; position: number; paused: boolean; length?: number };
let sent: string[];
let status: number;
/** Answers that the test holds back. */
let held: Array<() => void> | null;
let ended: string[];

const serverNow = () => Date.now() + AHEAD_MS;
const payload = (): StationPayload => ({
  station: { ...station, paused: air.paused },
  now: {
    track: {
      id: air.track,
      title: air.track,
      file_url: `https://x.example/${air.track}`,
      duration: air.length,
    },
    started_at: air.started_at,
    position: air.position,
  },
  next: [],
  server_now: serverNow(),
});

beforeEach(() => {
  vi.useFakeTimers({ now: 1_000_000_000_000 });
  // The station is 42 s into its track when a test joins.
  air = { track: "a", started_at: serverNow() - 42_000, position: 0, paused: false };
  sent = [];
  ended = [];
  status = 200;
  held = null;
  vi.stubGlobal("window", new EventTarget());
  vi.stubGlobal("Audio", Output);
  vi.stubGlobal("localStorage", { getItem: () => "token", setItem() {}, removeItem() {} });
  vi.stubGlobal("fetch", async (url: string, { method }: RequestInit) => {
    sent.push(`${method} ${new URL(url).pathname.replace("/api/radio/", "")}`);
    // Built before the wait, so a held answer tells what was true when it was asked for.
    const reply = Response.json(payload(), { status });
    if (held) await new Promise<void>((resolve) => held?.push(resolve));
    return reply;
  });
  setStationEndedHandler((text) => ended.push(text));
});
afterEach(() => {
  // The session, its timers and the player live in modules, so they are cleared while the fake
  // clock and fetch are still in place.
  leaveJoinedStation();
  stopPlayer();
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

/** Time passes for the clocks and for what sounds. */
async function hear(seconds: number) {
  // Clock and sound move on in turn by a quarter of a second. Longer steps of more than 1 s would
  // look like jumps to `Settling`, which would then start measuring anew.
  for (let passed = 0; passed < seconds; passed += 0.25) {
    await vi.advanceTimersByTimeAsync(250);
    Output.last.sound(0.25);
  }
}
/**
 * The output reports its metadata only when told, and the player needs that to go to the live
 * second.
 */
async function join() {
  await joinStation("s");
  Output.last.tell("durationchange");
  Output.last.tell("loadedmetadata");
}
/**
 * Seconds by which the sound is late, negative when it is ahead. It counts from `started_at`, so
 * it means nothing while the station is paused.
 */
const behind = () => (serverNow() - air.started_at) / 1000 - Output.last.currentTime;

it("plays the second that all others hear, and puts its start right once", async () => {
  await join();
  expect(Output.last.currentTime).toBeCloseTo(42, 1);
  // A lag of 0.9 s is over the 0.25 s limit and calls for a jump. One of 0.2 s is made up by pace
  // instead: 1 + 0.2 / 1.2, about 1.17, for 1.2 s.
  Output.last.currentTime -= 0.9; // the sound came late, and a jump lands late as well
  await hear(0.75);
  Output.last.currentTime -= 0.2;
  await hear(2.5);
  expect(Math.abs(behind())).toBeLessThan(0.05);
  // Settling is over by now, so only the drift limit of 1.5 s counts: 1 s is left alone, and the
  // second one below makes 2 s, which the next poll corrects.
  Output.last.currentTime -= 1;
  await hear(20);
  expect(behind()).toBeCloseTo(1, 1); // not worth a jump
  Output.last.currentTime -= 1;
  await hear(20);
  expect(Math.abs(behind())).toBeLessThan(0.3);
});

it("sounds again by itself when its file was lost on the way", async () => {
  await join();
  await hear(5);
  Output.last.pause();
  Output.last.tell("error");
  expect(getPlayerState().playing).toBe(false);
  // The poll at second 15 finds the failed file and loads it again. Its metadata comes at second
  // 20, and the start place is worked out only then, so the wait isn't lost.
  await hear(15);
  Output.last.tell("loadedmetadata");
  expect([getPlayerState().playing, Math.abs(behind()) < 0.5]).toEqual([true, true]);
});

it("goes on when a single track comes round again", async () => {
  air.length = 50;
  await join();
  Output.last.duration = 50;
  await hear(8);
  expect(Output.last.ended).toBe(true);
  // The sound has ended at 50 s, but the next question is planned 150 ms after the change. The new
  // start is on air by then, and the same track id with another start makes the player begin
  // again.
  air.started_at += 50_000;
  await hear(2);
  expect([Output.last.paused, Math.abs(behind()) < 0.5]).toEqual([false, true]);
});

it("stands with the station, also while its track loads", async () => {
  Object.assign(air, { paused: true, position: 12 });
  await join();
  expect([Output.last.paused, Output.last.currentTime]).toEqual([true, 12]);
  // The station goes on from second 12. The page hears of it with the poll 15 s later and jumps to
  // 27.
  Object.assign(air, { paused: false, started_at: serverNow() - 12_000 });
  await hear(15);
  expect([getPlayerState().playing, Math.abs(behind()) < 0.3]).toEqual([true, true]);
  // Pausing a live item only mutes it; the output runs on with the station.
  await togglePlayback();
  expect(getPlayerState()).toMatchObject({ liveMuted: true, playing: false });
  expect(Output.last.paused).toBe(false);
});

it("believes the owner's own action, not an answer from before it", async () => {
  await join();
  held = [];
  await vi.advanceTimersByTimeAsync(15_000);
  const [answer] = held; // it says that the station runs
  held = null;
  // 42 s at the start and 15 s until the poll make 57.
  Object.assign(air, { paused: true, position: 57 });
  applyStation(payload());
  expect(Output.last.paused).toBe(true);
  // The owner's action came after this question, so its answer is thrown away and the server is
  // asked again.
  answer?.();
  await vi.advanceTimersByTimeAsync(0);
  expect([Output.last.paused, joinedStation().data?.station.paused]).toEqual([true, true]);
});

it("leaves when something else is played, also while it still connects", async () => {
  const song = { id: "x", raw: "https://x.example/x", title: "x", source: "mine" } as const;
  status = 500;
  await joinStation("s");
  expect(joinedStation()).toMatchObject({ stationId: "s", joining: true });
  // Nothing live is in the player yet, so the changed queue is what makes the session give up.
  // That also cancels the planned retry, and no further question is sent in 30 s.
  await playQueue([song], 0);
  status = 200;
  await hear(30);
  expect([joinedStation().stationId, getPlayerState().live]).toEqual([null, null]);
  expect(sent).toEqual(["POST s/listen/", "DELETE s/listen/"]);

  await join();
  await playQueue([song], 0);
  expect(sent.slice(2)).toEqual(["POST s/listen/", "DELETE s/listen/"]);
});

it("says once that a station is over, and asks no more", async () => {
  await join();
  status = 404;
  // Four poll periods, yet the end is told once, because the session is cleared with the first
  // 404. It is cleared before the player stops, so no DELETE goes out either.
  await hear(60);
  expect([ended, getPlayerState().index, sent.filter((line) => line.startsWith("DELETE"))]).toEqual([
    ["Эфир закончился"],
    -1,
    [],
  ]);
});
