/*
 * Runs the music store against the real player, with the browser's window, Audio, localStorage and
 * fetch replaced before each test. Tests that play something start a queue, move the sound by hand
 * through `Output.last`, and compare the requests collected in `sent` or the events that came of
 * it. The stores keep their state in modules, where it outlives a test, so the tests of places and
 * plays use playlist ids of their own, p1 to p4.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { on, raise } from "@/platform/events";
import { toasts } from "@/platform/toast";
import type { Track } from "@/server/api/records";
import { commentTrackId, playQueue, stopPlayer, togglePlayback } from "@/stores/player";
import {
  addToPlaylist,
  fileTitle,
  musicLists,
  notePlaylistPlayed,
  openMusicLists,
  resumeCandidate,
  startPlaylistQueue,
  toPlayerTrack,
  toPlaylistPickItem,
} from ".";
import { Output } from "./stand-in";

const tracks: Track[] = ["a", "b"].map((id) => ({ id, title: id, file_url: `https://x.example/${id}` }));
const convert = (track: Track) => toPlayerTrack(track, "track", "token");
/**
 * Without a position there is no saved progress and the queue begins with track a. With one, the
 * progress names track b, so the two kinds of start can be told apart.
 */
const start = (playlistId: string, position?: number) =>
  startPlaylistQueue(
    tracks,
    convert,
    { playlistId, token: "token" },
    position === undefined ? null : { track_id: "b", position },
  );

let sent: string[];
let isRefusing = false;

beforeEach(() => {
  sent = [];
  isRefusing = false;
  vi.useFakeTimers({ now: Date.now() });
  vi.stubGlobal("window", new EventTarget());
  vi.stubGlobal("Audio", Output);
  vi.stubGlobal("localStorage", { getItem: () => "token", setItem() {}, removeItem() {} });
  vi.stubGlobal("fetch", async (url: string, { method, body }: RequestInit) => {
    const { track_id = "", position = "" } = JSON.parse(String(body));
    // A path that ends in "/p1/progress/" splits into "p1", "progress" and an empty last part, so
    // the slice gives "p1 progress".
    const name = new URL(url).pathname.split("/").slice(-3, -1).join(" ");
    sent.push(`${method} ${name} ${track_id} ${position}`.trim());
    return Response.json({ plays: 5, likes: 1, liked: false }, { status: isRefusing ? 500 : 200 });
  });
});
afterEach(() => {
  // Comes before the clock and the globals are restored: stopping can save a place once more, and
  // that request has to meet the stubbed fetch.
  stopPlayer();
  vi.useRealTimers();
  vi.unstubAllGlobals();
});
const settle = () => vi.advanceTimersByTimeAsync(10);

it("keeps the listener's place: while playing, at a pause, at a change of track, and on leaving", async () => {
  await start("p1");
  expect(sent).toEqual([]); // the output stands at 0 before it jumps
  // Nothing has been saved so far, so the first place past 0 is due at once. Second 10 follows
  // without any time passing and is not sent.
  Output.last.runTo(1);
  Output.last.runTo(10);
  // Just over the 15 s between two saves; exactly 15 s would not be enough.
  await vi.advanceTimersByTimeAsync(15_100);
  Output.last.runTo(16);
  // A pause saves too, but second 16 has just been sent under the same key, so no second request
  // follows.
  await togglePlayback();
  await playQueue(tracks.map(convert), 1, { source: { playlistId: "p1" } });
  Output.last.tell("durationchange");
  // Of 240 s, 238 lies within the last 3, so b counts as heard. Nothing comes after it in the
  // queue, and the place saved on leaving is the first track at 0.
  Output.last.runTo(238);
  stopPlayer();
  await settle();
  expect(sent).toEqual([
    "PUT p1 progress a 1",
    "PUT p1 progress a 16",
    "PUT p1 progress b 0",
    "PUT p1 progress a 0",
  ]);
});

it("starts where the listener stopped", async () => {
  await start("p2", 30);
  Output.last.tell("durationchange");
  Output.last.tell("loadedmetadata");
  expect([Output.last.src, Output.last.currentTime]).toEqual(["https://x.example/b", 30]);
});

it("offers to go on with a track that is still there, unless the playlist plays", async () => {
  const offer = (track_id: string) => resumeCandidate(tracks, "p4", { track_id, position: 3 })?.id;
  expect([offer("b"), offer("gone"), resumeCandidate(tracks, "p4", null)]).toEqual([
    "b",
    undefined,
    undefined,
  ]);
  await start("p4");
  expect(offer("b")).toBeUndefined();
  stopPlayer();
  expect(offer("b")).toBe("b");
});

/** What the service says to each track: "new", "known", or why not. */
it.each<[string[], boolean, string[]]>([
  [["new"], true, ["success: Добавлено в «Лес»"]],
  [["known"], true, ["success: Уже в плейлисте"]],
  [["known", "known"], true, ["success: Все уже в плейлисте"]],
  [["new", "known", "new"], true, ["success: В «Лес» добавлено: 2, уже были: 1"]],
  [["new", "Нельзя"], true, ["success: В «Лес» добавлено: 1", "error: Не добавилось: 1"]],
  [["known", "Нельзя"], true, ["error: Не добавилось: 1"]],
  [["Нельзя", "Поздно"], false, ["error: Нельзя"]],
])("sums up what became of %j", async (answers, isDone, said) => {
  toasts.set([]);
  const asked: string[] = [];
  vi.stubGlobal("fetch", async (url: string, { body }: RequestInit) => {
    // Read before the push, the length is the index of this request, so the third request gets the
    // third answer.
    const answer = answers[asked.length] ?? "";
    asked.push(`${new URL(url).pathname.split("/").at(-3)} ${body}`);
    if (answer !== "new" && answer !== "known") return Response.json({ error: answer }, { status: 400 });
    // The server's name for the list differs from the one passed in; the expected toasts show the
    // caller's.
    return Response.json({ already: answer === "known", playlist: { id: "l", name: "Другое" } });
  });
  const items = answers.map((_, i) => ({ key: `${i}`, title: "", message: `m${i}` }));
  // One item that is in the playlist, new or known, is enough for true: "known" with a refusal
  // gives true, two refusals give false.
  expect(await addToPlaylist(items, { id: "l", name: "Лес" })).toBe(isDone);
  expect(toasts.get().map(({ kind, text }) => `${kind}: ${text}`)).toEqual(said);
  // A refusal doesn't stop the rest: each item is sent once, in order.
  expect(asked).toEqual(answers.map((_, i) => `l {"message_id":"m${i}"}`));
});

it("asks for its lists again once there is a connection", async () => {
  vi.stubGlobal("fetch", () => Promise.reject(new TypeError("offline")));
  const close = openMusicLists();
  await vi.advanceTimersByTimeAsync(60_000);
  expect(musicLists.get().playlists).toEqual([]);
  vi.stubGlobal("fetch", async () => Response.json({ playlists: [{ id: "p", name: "Лес" }] }));
  raise("velk:socket-open");
  // The lists arrive some promises after the event, so the check is repeated until they are there.
  await vi.waitFor(() => expect(musicLists.get().playlists).toHaveLength(1));
  close();
});

it("puts no voice message and nothing of a secret chat or a comment into playlists", () => {
  const song = { id: "1", raw: "/a.mp3", title: "Река", source: "message" } as const;
  expect(toPlaylistPickItem(song)).toEqual({ key: "1", title: "Река", message: "1" });
  expect(toPlaylistPickItem({ ...song, source: "track", token: "t" })).toMatchObject({
    track: "1",
    token: "t",
  });
  expect(toPlaylistPickItem({ ...song, kind: "voice" })).toBeNull();
  expect(toPlaylistPickItem({ ...song, id: commentTrackId("1") })).toBeNull();
  // The id and source would do for a playlist; the blob address alone rules the item out.
  expect(toPlaylistPickItem({ ...song, raw: "blob:https://client.test/1" })).toBeNull();
});

// Only the last extension goes, so "a.b.ogg" keeps its inner dot. Where nothing is left, or there
// was no name, the fallback title stands in.
it("makes titles of file names", () =>
  expect(["song.mp3", "a.b.ogg", ".mp3", "", null].map(fileTitle)).toEqual([
    "song",
    "a.b",
    "Аудиофайл",
    "Аудиофайл",
    "Аудиофайл",
  ]));

it("counts one play in half an hour, and tells everybody who shows it", async () => {
  const told: number[] = [];
  const stop = on("velk:playlist-stats", ({ plays }) => told.push(plays));
  isRefusing = true;
  // The refused call gives its half hour back, so the next one is counted although no half hour
  // has passed.
  await Promise.all([notePlaylistPlayed("p3"), settle()]);
  isRefusing = false;
  await notePlaylistPlayed("p3");
  await notePlaylistPlayed("p3");
  // Exactly the half hour is enough, since a play is held back only while less has passed. The two
  // numbers told come from the call after the refusal and from the one after this wait.
  await vi.advanceTimersByTimeAsync(30 * 60_000);
  await notePlaylistPlayed("p3");
  stop();
  expect(told).toEqual([5, 5]);
});
