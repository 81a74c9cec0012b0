/*
 * Runs the player in a real browser and checks how it deals with its surroundings: the system's
 * media session, videos on the page and calls. Every test starts sound through `play`, then
 * switches what plays or sends an event, and reads the result from the media session or the
 * player's state. That state outlives a test, so the clean-up stops the player and empties the
 * page.
 */
import { afterEach, expect, it, vi } from "vitest";
import { userEvent } from "vitest/browser";
import { raise } from "@/platform/events";
import {
  getPlayerState,
  type PlayerTrack,
  playLive,
  playQueue,
  resumePlayback,
  stopPlayer,
  togglePlayback,
} from ".";

/** Ten silent seconds, 8,000 samples of one byte each. */
const size = 80_000;
const format = [0x20746d66, 16, 0x00010001, 8000, 8000, 0x00080001];
const header = new Int32Array([0x46464952, 36 + size, 0x45564157, ...format, 0x61746164, size]);
/**
 * Samples of one byte are unsigned in a WAV, so silence is 128, not 0.
 */
const raw = URL.createObjectURL(new Blob([header, new Uint8Array(size).fill(128)], { type: "audio/wav" }));

const track: PlayerTrack = { id: "1", raw, title: "Река", artist: "Лина", source: "mine" };
const shown = () => `${navigator.mediaSession.metadata?.title} / ${navigator.mediaSession.metadata?.artist}`;

async function play(start: () => Promise<void>) {
  await userEvent.click(document.body); // browsers let nobody play unasked
  await start();
  await vi.waitFor(() => expect(getPlayerState().playing).toBe(true));
}

afterEach(() => {
  stopPlayer();
  document.body.replaceChildren();
});

it("tells the system what plays", async () => {
  await play(() => playQueue([track], 0));
  expect([shown(), navigator.mediaSession.playbackState]).toEqual(["Река / Лина", "playing"]);
  await playQueue([{ ...track, id: "2", artist: undefined }], 0);
  expect(shown()).toBe("Река / OVK");
  await playLive(track, () => 0, { stationId: "s", name: "Волна" });
  expect(shown()).toBe("Река / Лина · 📻 Волна");
});

it.each([
  ["a video with sound", {}, false],
  ["a silent one", { muted: true }, true],
  ["a call's picture", { srcObject: new MediaStream() }, true],
])("knows when to give way: %s", async (_, kind, playsOn) => {
  await play(() => playQueue([track], 0));
  const video = Object.assign(document.createElement("video"), kind);
  document.body.append(video);
  // This event doesn't bubble: the player's capturing listener on `document` hears it only because
  // the video is already in the page.
  video.dispatchEvent(new Event("play"));
  await vi.waitFor(() => expect(getPlayerState().playing).toBe(playsOn));
});

it("is silent in a call, also with what begins to play by itself; a press brings the sound back", async () => {
  await play(() => playQueue([track], 0));
  stopPlayer();
  // Not awaited yet, so that the call begins while the queue is still starting.
  const isStarting = playQueue([track], 0);
  raise("velk:call-begins");
  await isStarting;
  expect(getPlayerState().playing).toBe(false);

  await playLive(track, () => 0, { stationId: "s", name: "Волна" }, false);
  raise("velk:call-begins");
  // Resuming leaves the station muted; only the toggle below clears `liveMuted`.
  await resumePlayback(); // the station's owner
  expect(getPlayerState()).toMatchObject({ playing: false, liveMuted: true });
  await togglePlayback();
  expect(getPlayerState()).toMatchObject({ playing: true, liveMuted: false });
});
