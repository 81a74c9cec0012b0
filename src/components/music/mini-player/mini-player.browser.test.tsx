/*
 * Runs the mini player in a real browser against the real player store, with a silent sound made
 * here. Each test starts with a phone-sized page at /chat, queues a track and then looks at what
 * is drawn or at the store's state. The tests share that store, so whatever starts a track relies
 * on the teardown to stop it. Changes to the store or the route go through act, and what comes
 * later is awaited.
 */
import "@/styles/index.css";
import { act, cleanup, fireEvent, render, screen, waitFor } from "@testing-library/react";
import { MemoryRouter, useNavigate } from "react-router";
import { afterEach, beforeEach, expect, it } from "vitest";
import { page } from "vitest/browser";
import { PageHeader } from "@/components/kit";
import { setLanguage } from "@/platform/i18n";
import {
  getPlayerState,
  type PlayerTrack,
  playLive,
  playQueue,
  setOpenChat,
  setVolume,
  stopPlayer,
} from "@/stores/player";
import { MiniPlayerBar } from ".";
import "./FloatingPlayer"; // loaded beforehand: the tests needn't wait for it

/** Ten silent seconds, 8,000 samples of one byte each. */
const size = 80_000;
const format = [0x20746d66, 16, 0x00010001, 8000, 8000, 0x00080001];
/**
 * 80,000 bytes at 8,000 a second make the ten seconds that the seeking test counts with.
 */
const header = new Int32Array([0x46464952, 36 + size, 0x45564157, ...format, 0x61746164, size]);
/**
 * Samples of eight bits are unsigned here, so silence is the middle value 128 and not 0.
 */
const sound = new Blob([header, new Uint8Array(size).fill(128)], { type: "audio/wav" });
/**
 * A data URL and not an object URL: the test of the offered buttons uses an object URL for a track
 * that must stay on this device.
 */
const raw = await new Promise<string>((resolve) => {
  const reader = new FileReader();
  reader.onload = () => resolve(String(reader.result));
  reader.readAsDataURL(sound);
});

const song: PlayerTrack = { id: "1", raw, title: "Река", source: "track" };
const voice: PlayerTrack = { id: "2", raw, title: "Голос", source: "message", kind: "voice", chatId: "c" };

/**
 * Set when Guide renders inside the router, so a test may call it only after beforeEach.
 */
let goTo: (path: string) => void;
function Guide() {
  goTo = useNavigate();
  return null;
}

// The language is fixed because the tests find buttons and regions by their Russian labels.
beforeEach(async () => {
  setLanguage("ru");
  await page.viewport(390, 800);
  render(
    <MemoryRouter initialEntries={["/chat"]}>
      <Guide />
      <MiniPlayerBar />
      <div className="relative flex h-screen flex-col">
        <PageHeader title="Почта" />
        <main className="under-header min-h-0 flex-1 overflow-y-auto">Первая строка</main>
      </div>
    </MemoryRouter>,
  );
});
// The player is stopped while the components are still mounted, hence act. Without this the track
// and the open chat would reach into the next test.
afterEach(() => {
  act(stopPlayer);
  setOpenChat(null);
  cleanup();
});

/**
 * Gives null instead of throwing, so that absence can be tested, too.
 */
const bar = () => screen.queryByRole("region", { name: "Плеер" });
/**
 * Read from the root element's inline style, where the player's published height is expected.
 */
const height = () => document.documentElement.style.getPropertyValue("--player-h");

// Each row holds a name, the track, the path, the screen's width, the open chat and whether the
// player should show.
it.each<[string, PlayerTrack, string, number, string | null, boolean]>([
  ["a song over the chats of a phone", song, "/chat", 390, null, true],
  ["a song beside the rail", song, "/profile/", 1000, null, false],
  ["a song on a wide page without a rail", song, "/profile/edit", 1000, null, true],
  ["a song where music has its own player", song, "/music", 390, null, false],
  ["a voice message in its open chat", voice, "/chat", 390, "c", false],
  ["a voice message over another chat", voice, "/chat", 390, "d", true],
])(
  "shows itself or not for %s, and says how much room it takes",
  async (_, track, path, width, chat, shown) => {
    // Every case first brings the player up with the song. A case that expects no player thus sees
    // it go away, and can't pass merely because nothing was drawn yet.
    await act(() => playQueue([song], 0));
    await waitFor(() => expect(bar()).toBeTruthy());
    await page.viewport(width, 800);
    await act(async () => {
      goTo(path);
      setOpenChat(chat);
      if (track !== song) await playQueue([track], 0);
    });
    await waitFor(() => expect(bar() !== null).toBe(shown));
    // a changed size is told with the next frame
    await waitFor(() => expect(height()).toBe(shown ? `${bar()?.offsetHeight}px` : "0px"));
  },
);

it("covers nothing of the page below it", async () => {
  await act(() => playQueue([song], 0));
  await waitFor(() => expect(bar()).toBeTruthy());
  // A range measures the line of text itself; the box of main may well reach under the player.
  const line = document.createRange();
  line.selectNodeContents(screen.getByText("Первая строка"));
  // The plate inside is measured, since the section around it has padding of its own.
  const plate = bar()?.firstElementChild;
  await waitFor(() =>
    expect(line.getBoundingClientRect().top).toBeGreaterThanOrEqual(plate!.getBoundingClientRect().bottom),
  );
});

it("seeks where a drag ends, and neither before nor when it is broken off", async () => {
  await act(() => playQueue([song], 0));
  const slider = await screen.findByRole("slider", { name: "Перемотка" });
  // Until the duration is known, useSeeking ignores the pointer, and the drag below would do
  // nothing.
  await waitFor(() => expect(slider.ariaValueText).toMatch(/ \/ 0:10$/));
  const { left, width } = slider.getBoundingClientRect();
  const at = (share: number) => ({ clientX: left + width * share, pointerId: 1 });
  fireEvent.pointerDown(slider, at(0.2));
  fireEvent.pointerMove(slider, at(0.6));
  // The slider follows the drag, 0.6 of the bar being 60, although the player hasn't been told
  // yet.
  expect(slider.getAttribute("aria-valuenow")).toBe("60");
  fireEvent.pointerCancel(slider, at(0.6));
  // Had the broken-off drag sought, the time would be at least 0.6 × 10 = 6 seconds.
  expect(getPlayerState().time).toBeLessThan(6); // it plays on
  fireEvent.pointerDown(slider, at(0.2));
  fireEvent.pointerUp(slider, at(0.8));
  // 0.8 × 10 seconds is 8; rounded down, because the sound may have played on a little.
  await waitFor(() => expect(Math.floor(getPlayerState().time)).toBe(8));
});

it("offers what fits the item", async () => {
  const offered = () => screen.getAllByRole("button").map(({ ariaLabel }) => ariaLabel);
  await act(() => playQueue([song], 0));
  await waitFor(() => expect(bar()).toBeTruthy());
  const forSong = offered();
  // Names the song's buttons that are no longer offered; new ones don't show up in it.
  const missing = () => forSong.filter((label) => !offered().includes(label));
  expect(forSong).toContain("Поделиться треком");

  await act(() => playLive(song, () => 0, { stationId: "s", name: "Волна" }));
  expect(missing()).toEqual(["Предыдущий", "Следующий"]);
  expect(bar()?.textContent).toContain("📻 Волна");
  expect(screen.queryByRole("slider")).toBeNull();
  // what a secret chat opened stays on this device
  await act(() => playQueue([{ ...song, id: "3", raw: URL.createObjectURL(sound) }], 0));
  expect(missing()).toEqual(["В плейлист", "Поделиться треком"]);
});

it("brings the full sound back after silence", async () => {
  // The volume is drawn on wide screens only, and /terms is a page where a wide screen still has
  // the floating player.
  await page.viewport(1000, 800);
  act(() => goTo("/terms"));
  await act(() => playQueue([song], 0));
  // Neither silent nor full, so the last line proves that the sound returns at 1 and not at the
  // level before.
  act(() => setVolume(0.3));
  fireEvent.click(await screen.findByRole("button", { name: "Выключить звук" }));
  expect(getPlayerState().volume).toBe(0);
  fireEvent.click(screen.getByRole("button", { name: "Включить звук" }));
  expect(getPlayerState().volume).toBe(1);
});
