/*
 * Tests the playlist's state object and the reading of dropped folders without a server or
 * browser. A stubbed `fetch` leaves each request hanging in `waiting` until the test calls
 * `answer`, so the order of replies is chosen exactly. Toasts, stubs and waiting requests are
 * reset around each test.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { toasts } from "@/platform/toast";
import type { Track } from "@/server/api/records";
import { getPlayerState } from "@/stores/player";
import { collectDroppedFiles } from "./dropped";
import { OpenPlaylist } from "./OpenPlaylist";

/**
 * One-letter ids let the order be compared as a string such as "abd".
 */
const tracks: Track[] = ["a", "b", "c", "d"].map((id) => ({ id, title: id, file_url: `/${id}` }));
/** Requests that wait for their answer, by method and the end of their path. */
let waiting: Map<string, (status: number, reply?: object) => Promise<void>>;

beforeEach(() => {
  waiting = new Map();
  toasts.set([]);
  vi.stubGlobal("localStorage", { getItem: () => "token", setItem() {}, removeItem() {} });
  vi.stubGlobal("fetch", (url: string, { method = "GET" }: RequestInit) => {
    // The last but one piece is taken because the paths end in a slash: `/x/p/` splits into "",
    // "x", "p", "", which gives "GET p". A second request of the same name replaces the first in
    // the map.
    const name = `${method} ${new URL(url).pathname.split("/").at(-2)}`;
    return new Promise((resolve) => {
      waiting.set(name, async (status, reply = {}) => {
        // A 204 response may not have a body, so it can't be built by `Response.json`.
        resolve(status === 204 ? new Response(null, { status }) : Response.json(reply, { status }));
        // Gives the awaiting code time to act on the reply before the test goes on.
        await new Promise((next) => setTimeout(next, 5));
      });
    });
  });
});
afterEach(() => vi.unstubAllGlobals());

const answer = async (name: string, status: number, reply?: object) => {
  // The request may be sent a little later than the call that causes it. Deleting the name
  // afterwards makes the next `answer` wait for a new request.
  await vi.waitFor(() => expect([...waiting.keys()]).toContain(name));
  await waiting.get(name)?.(status, reply);
  waiting.delete(name);
};

it("brings back only the track whose removal failed, at its place, and keeps the others away", async () => {
  const page = new OpenPlaylist({ id: "p", name: "Лес" });
  const shown = () =>
    page.state
      .get()
      .tracks?.map(({ id }) => id)
      .join("");
  void page.load();
  await answer("GET p", 200, { playlist: { id: "p" }, tracks });
  const [, b, c] = tracks;
  void page.removeTrack(b!);
  void page.removeTrack(c!);
  void page.load(); // asked before the server knew of the change
  expect(shown()).toBe("ad");
  await answer("DELETE b", 400);
  expect(shown()).toBe("abd");
  // This reply still lists all four tracks, yet `c` must stay hidden because its removal is
  // unanswered.
  await answer("GET p", 200, { playlist: { id: "p" }, tracks });
  expect(shown()).toBe("abd");
  await answer("DELETE c", 204);
  expect(shown()).toBe("abd");
  expect(toasts.get().map(({ text }) => text)).toEqual(["Не удалось убрать трек"]);
});

it("switches one way at a time", async () => {
  const page = new OpenPlaylist({ id: "p", name: "Лес", is_public: false });
  void page.togglePlaylistPublic();
  // Ignored while the first switch is unanswered; were it obeyed, the value would be back at
  // false.
  void page.togglePlaylistPublic();
  expect(page.state.get().playlist.is_public).toBe(true);
  await answer("PATCH p", 500, { error: "Нельзя" });
  // The refusal restores the old value, and no second PATCH was queued behind the first.
  expect([page.state.get().playlist.is_public, waiting.has("PATCH p")]).toEqual([false, false]);
});

/** The browser's audio element, as far as it can be told to play. */
class Output extends EventTarget {
  paused = true;
  async play() {
    this.paused = false;
    this.dispatchEvent(new Event("play"));
  }
  pause() {
    this.paused = true;
    this.dispatchEvent(new Event("pause"));
  }
}

it("goes on once, however often that is tapped while the newest place is awaited", async () => {
  vi.stubGlobal("Audio", Output);
  vi.stubGlobal("navigator", { onLine: true });
  const page = new OpenPlaylist({ id: "p", name: "Лес" });
  void page.load();
  // Both taps come before the answer, so they must wait for the resume place in it: track `b`,
  // index 1.
  const taps = [page.goOn(), page.goOn()];
  const resume = { track_id: "b", position: 0 };
  await answer("GET p", 200, { playlist: { id: "p", resume }, tracks });
  await Promise.all(taps);
  expect(getPlayerState()).toMatchObject({ index: 1, playing: true });
});

/** As a browser gives them: a folder in pieces, its entries as the disk has them. */
const fileEntry = (name: string) => ({
  name,
  isFile: true,
  file: (done: (file: File) => void, fail: () => void) =>
    name === "broken" ? fail() : done(new File([], name)),
});
const folderEntry = (name: string, ...children: object[]) => ({
  name,
  isFile: false,
  // Each read takes two entries out, so three children come as 2, 1 and 0; the empty batch tells
  // the reader to stop.
  createReader: () => ({ readEntries: (done: (batch: object[]) => void) => done(children.splice(0, 2)) }),
});

it("takes dropped folders in the order of their names", async () => {
  const album = folderEntry(
    "Альбом",
    fileEntry("10.mp3"),
    fileEntry("2.mp3"),
    folderEntry("CD", fileEntry("1.mp3")),
  );
  // The failure at "broken" loses `c.mp3` too, but keeps `a.mp3` and doesn't stop the next dropped
  // item.
  const half = folderEntry("Половина", fileEntry("a.mp3"), fileEntry("broken"), fileEntry("c.mp3"));
  const items = [album, half, fileEntry("z.mp3")].map((entry) => ({ webkitGetAsEntry: () => entry }));
  const found = await collectDroppedFiles({ items, files: [] } as unknown as DataTransfer);
  expect(found.map(({ name }) => name)).toEqual(["2.mp3", "10.mp3", "1.mp3", "a.mp3", "z.mp3"]);
});
