/*
 * Tests the rail's player in a real browser, against the real player store and a generated sound.
 * Each test begins with a silent rail and starts playback through the store, then reads the result
 * from roles, labels and the store's state. The helpers wait first, because the player appears and
 * learns the sound's length only some time after playback is asked for.
 */
import { act, cleanup, fireEvent, render, screen } from "@testing-library/react";
import { MemoryRouter } from "react-router";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { toasts } from "@/platform/toast";
import { getPlayerState, type PlayerTrack, playLive, playQueue, stopPlayer } from "@/stores/player";
import { setRailCallSlot } from ".";
import { RailPlayer } from "./RailPlayer";
import "./RailTrack"; // loaded beforehand: the tests needn't wait for it
import "@/styles/index.css";

// Hoisted above the imports, so that the language is stored before any module loads. The labels
// below are Russian.
vi.hoisted(() => localStorage.setItem("velk:lang", "ru"));

/** A silent recording, 8,000 samples of one byte a second. */
function makeSound(seconds: number): string {
  // Ten seconds make 80,000 bytes.
  const size = 8000 * seconds;
  const format = [0x20746d66, 16, 0x00010001, 8000, 8000, 0x00080001];
  // Eleven words of 32 bits make 44 bytes. The length near the start leaves out the first 8 of
  // them, hence 36 + size.
  const header = new Int32Array([0x46464952, 36 + size, 0x45564157, ...format, 0x61746164, size]);
  // 128 is the midpoint of unsigned 8-bit samples, which is silence.
  return URL.createObjectURL(new Blob([header, new Uint8Array(size).fill(128)], { type: "audio/wav" }));
}

let track: PlayerTrack;

beforeEach(() => {
  track = { id: "7", raw: makeSound(10), title: "Река", artist: "Лина", source: "track" };
  render(
    <MemoryRouter>
      <RailPlayer mint />
    </MemoryRouter>,
  );
});
afterEach(() => {
  // Stopped while the player is still mounted, so the store's change has to run inside act.
  act(stopPlayer);
  cleanup();
  vi.restoreAllMocks();
});

const buttons = async () => {
  await screen.findByRole("region", { name: "Плеер" });
  return screen.getAllByRole("button").map((button) => button.getAttribute("aria-label"));
};
/** The bar once it shows a length, as a pointer finds it. */
async function seekBar() {
  const bar = await screen.findByRole("slider");
  // Positions on the bar mean seconds only once the length is known.
  await vi.waitFor(() => expect(bar.ariaValueText).toMatch(/ \/ 0:10$/));
  const { left, top, height } = bar.getBoundingClientRect();
  return {
    bar,
    // Measured from the bottom, the inverse of SeekBar's shareAt: on a bar 100 px high, 0.2 lies
    // 80 px below its top.
    at: (share: number) => ({ clientX: left, clientY: top + height * (1 - share), pointerId: 1 }),
  };
}

it("seeks where a drag ends, and not before", async () => {
  await act(() => playQueue([track], 0));
  const { bar, at } = await seekBar();
  fireEvent.pointerDown(bar, at(0.2));
  fireEvent.pointerMove(bar, at(0.5));
  expect(bar.getAttribute("aria-valuenow")).toBe("50");
  expect(getPlayerState().time).toBeLessThan(5); // it plays on
  fireEvent.pointerUp(bar, at(0.8));
  // 0.8 of 10 s. Rounded down, since playback goes on while the test waits.
  await vi.waitFor(() => expect(Math.floor(getPlayerState().time)).toBe(8));

  fireEvent.pointerDown(bar, at(0.1));
  fireEvent.pointerCancel(bar);
  // A cancelled drag drops its 10 % and shows the playing time again, which is at 8 s or later.
  expect(Number(bar.getAttribute("aria-valuenow"))).toBeGreaterThanOrEqual(80);
});

it("offers neither skipping nor seeking nor saving on a live station", async () => {
  await act(() => playQueue([track], 0));
  const forMusic = await buttons();
  await act(() => playLive(track, () => 0, { stationId: "s", name: "Волна" }));
  const { bar, at } = await seekBar();
  const forLive = await buttons();
  // Labels that the live player lacks, in the order in which the music player shows them.
  expect(forMusic.filter((label) => !forLive.includes(label))).toEqual([
    "Предыдущий",
    "Следующий",
    "Скачать",
  ]);
  expect(screen.getByTitle("Река").textContent).toBe("📻 Река");
  fireEvent.pointerDown(bar, at(0.5));
  expect(Number(bar.getAttribute("aria-valuenow"))).toBeLessThan(50);
});

it("adds a track to the own music, and says when it was there", async () => {
  const fetch = vi.spyOn(window, "fetch");
  fetch.mockImplementation(async () => Response.json({ already: true }));
  await act(() => playQueue([{ ...track, raw: "/river.mp3", token: "t" }], 0));
  fireEvent.click(await screen.findByRole("button", { name: "Добавить себе" }));
  await vi.waitFor(() => expect(toasts.get().at(-1)?.text).toBe("Уже в «Моей музыке»"));
  expect(JSON.parse(String(fetch.mock.calls[0]![1]?.body))).toEqual({ track_id: "7", token: "t" });
});

it("gives its place to a minimised call", async () => {
  await act(() => playQueue([track], 0));
  await buttons();
  act(() => setRailCallSlot(true));
  // The place is empty at once, so nothing is awaited.
  expect(screen.queryByRole("region")).toBeNull();
  act(() => setRailCallSlot(false));
  expect(screen.getByRole("region")).toBeTruthy();
});
