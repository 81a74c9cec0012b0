/*
 * Renders real players in a browser and checks the waveform, seeking, the speed button and the
 * match between a message and its track. The player's store is the real one, while the play prop
 * is a mock: a call to it means that the message didn't find itself to be the current track.
 * Speed, queue and waveform cache live in modules and outlast a render, so tests have to tidy up
 * or allow for them.
 */
import "@/styles/index.css";
import { act, cleanup, fireEvent, render, screen, waitFor } from "@testing-library/react";
import { afterEach, expect, it, vi } from "vitest";
import { currentVoiceSpeed, playQueue, setVoiceSpeed, stopPlayer } from "@/stores/player";
import melody from "../../../../../service/sample/files/voice-mama.webm?url";
import { VoiceMessagePlayer, type VoiceMessagePlayerProps } from "./VoiceMessagePlayer";

const play = vi.fn();
afterEach(() => {
  cleanup();
  // The speed is shared by all players and survives unmounting; without this the next test would
  // start at the last one chosen.
  setVoiceSpeed(1);
  vi.restoreAllMocks();
  play.mockClear();
});

/**
 * The query makes different addresses out of one file, so each has its own entry in the waveform
 * cache.
 */
const address = (name: string) => new URL(`${melody}?${name}`, location.href).href;
const show = (...players: Array<Partial<VoiceMessagePlayerProps>>) =>
  render(
    <div style={{ height: 400, overflowY: "auto" }}>
      {players.map((props, at) => (
        <VoiceMessagePlayer key={at} id="1" url={address("a")} seconds={10} play={play} {...props} />
      ))}
    </div>,
  );
const slider = (at = 0) => screen.getAllByRole("slider", { name: "Перемотка" })[at]!;
/**
 * The first path is the dim one with all the bars, so progress doesn't change it.
 */
const bars = (at = 0) => slider(at).querySelector("path")!.getAttribute("d");

// Has to come before the other tests that show address a: once its waveform is cached, the
// placeholder expected first would never be drawn.
it("draws how loud a recording is, asking for each file once, and for long ones never", async () => {
  const fetched = vi.spyOn(window, "fetch");
  // One second over the limit of 180, so it is never fetched.
  const long = { url: address("b"), seconds: 181 };
  const { unmount } = show({}, long);
  const placeholder = bars(1);
  expect(bars()).toBe(placeholder);
  await waitFor(() => expect(bars()).not.toBe(placeholder));
  const drawn = bars();
  expect(bars(1)).toBe(placeholder);
  unmount();
  // The order is swapped: the short one, now second, must get its bars from the cache without
  // another request.
  show(long, {});
  await waitFor(() => expect(bars(1)).toBe(drawn));
  const asked = fetched.mock.calls.map(([url]) => String(url)).filter((url) => url.includes("voice-"));
  expect(asked).toEqual([address("a")]);
});

it("starts from where it is touched, by pointer and by keyboard", () => {
  show({});
  const { left, width, top } = slider().getBoundingClientRect();
  slider().setPointerCapture = () => {};
  const at = (share: number) => ({ pointerId: 1, clientX: left + width * share, clientY: top + 5 });
  fireEvent.pointerDown(slider(), at(0.2));
  fireEvent.pointerMove(slider(), at(0.5));
  // Half of 10 seconds, shown during the drag; playing starts only on release.
  expect(screen.getByText("00:05")).toBeVisible();
  fireEvent.pointerUp(slider(), at(0.5));
  expect(play.mock.lastCall?.[0]).toBeCloseTo(5, 1);
  play.mockClear();
  // that one asks for the message's menu
  fireEvent.pointerDown(slider(), { ...at(0.5), button: 2 });
  fireEvent.pointerUp(slider(), { ...at(0.5), button: 2 });
  expect(play).not.toHaveBeenCalled();
  // Nothing is current, so progress is 0: one step of 0.05 of 10 seconds gives 0.5.
  fireEvent.keyDown(slider(), { key: "ArrowRight" });
  expect(play.mock.lastCall?.[0]).toBeCloseTo(0.5);
});

it("steps through the speeds at a tap, and offers all of them when held", async () => {
  show({}, { id: "2" });
  // The label contains the speed, hence the pattern; hidden ones count too, since an open menu may
  // hide the page behind it from assistive technology.
  const buttons = () => screen.getAllByRole("button", { name: /^Скорость/, hidden: true });
  const button = () => buttons()[0]!;
  const tap = () => {
    fireEvent.pointerDown(button());
    fireEvent.click(button(), { detail: 1 });
  };
  tap();
  // all of them play as fast
  expect([...buttons().map(({ textContent }) => textContent), currentVoiceSpeed()]).toEqual([
    "1.5×",
    "1.5×",
    1.5,
  ]);
  // No click follows, so the hold of 380 ms runs out and opens the menu.
  fireEvent.pointerDown(button());
  const entry = await screen.findByRole("menuitem", { name: "0.75×" });
  // The click that ends a long press: the hold is already null and detail isn't 0, so the speed
  // stays.
  fireEvent.click(button(), { detail: 1 });
  expect(currentVoiceSpeed()).toBe(1.5);
  act(() => entry.click());
  expect(currentVoiceSpeed()).toBe(0.75);
  await waitFor(() => expect(screen.queryByRole("menu")).toBeNull());
  // 0.75 isn't in the cycle: indexOf gives -1, and the step leads to index 0, which is 1.
  tap();
  expect(currentVoiceSpeed()).toBe(1);
});

it("still has its track in hand when the message is sent meanwhile", async () => {
  await playQueue([{ id: "key", raw: address("a"), title: "", source: "message", kind: "voice" }], 0);
  show({ id: "sent", unsentId: "key" });
  // The queue knows the track as key, the message is now sent. Matching unsentId makes it current,
  // so the click toggles playback instead of calling play.
  fireEvent.click(screen.getByRole("button", { name: /Пауза|Играть/ }));
  expect(play).not.toHaveBeenCalled();
  stopPlayer();
});
