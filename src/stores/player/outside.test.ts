/*
 * Checks what the player tells a desktop shell and an Android phone, and how it obeys their
 * commands. Each test stubs its host before it imports the player, because the player looks for
 * the host while it loads. A fake output then plays under a fake clock, and whatever the host was
 * told gathers in a list that the test empties between steps.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import type { MediaPlaybackUpdate, PlayerWidgetState } from "@/platform/host";
import type { PlayerTrack } from "./state";

const song: PlayerTrack = {
  id: "a",
  raw: "https://x.example/a",
  title: "Река",
  artist: "Хор",
  source: "mine",
};

/**
 * Its length is known from the start, and a new address doesn't move its position back.
 */
class Output extends EventTarget {
  static last: Output;
  paused = true;
  ended = false;
  currentTime = 0;
  duration = 100;
  constructor() {
    super();
    Output.last = this;
  }
  load() {}
  removeAttribute() {}
  tell = (event: string) => this.dispatchEvent(new Event(event));
  async play() {
    this.paused = false;
    this.tell("play");
  }
  pause() {
    this.paused = true;
    this.tell("pause");
  }
}

/** Ten steady seconds, four times a second told. */
async function playOn(seconds: number) {
  // Clock and position move by the same quarter second, so a host that counts by itself agrees
  // with the output.
  for (let n = 0; n < seconds * 4; n++) {
    await vi.advanceTimersByTimeAsync(250);
    Output.last.currentTime += 0.25;
    Output.last.tell("timeupdate");
  }
}

beforeEach(() => {
  vi.useFakeTimers();
  vi.resetModules();
  vi.stubGlobal("window", new EventTarget());
  vi.stubGlobal("Audio", Output);
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

it("keeps the desktop shell's player up to date, and obeys its buttons", async () => {
  const told: Array<Partial<PlayerWidgetState>> = [];
  let press = (_: string) => {};
  vi.stubGlobal("desktopBridge", {
    playerState: (state: Partial<PlayerWidgetState>) => void told.push(state),
    onPlayerCmd: (callback: typeof press) => {
      press = callback;
    },
  });
  const player = await import(".");
  // its window still shows what the last page played
  expect(told.splice(0)).toEqual([
    { hasTrack: false, title: "", artist: "", playing: false, live: false, time: 0, duration: 0 },
  ]);
  await player.playQueue([song, { ...song, id: "b" }], 0);
  expect(told.at(-1)).toMatchObject({ hasTrack: true, title: "Река", artist: "Хор", playing: true });
  told.length = 0;
  await playOn(10);
  // Forty time events fall into these ten seconds, but the shell is told at most once a second.
  expect(told.length).toBeLessThanOrEqual(10);
  expect(Object.keys(told.at(-1) ?? {})).toEqual(["time", "duration"]);
  told.length = 0;
  press("toggle");
  // Each object inherits this name, so it shows that just the shell's own four commands are looked
  // up.
  press("constructor");
  await vi.advanceTimersByTimeAsync(5000);
  // Five seconds on, time alone wouldn't hold a message back: the volume isn't part of what the
  // shell shows, and the position hasn't moved.
  player.setVolume(0.5);
  expect(told).toMatchObject([{ playing: false, title: "Река" }]);
  await player.playLive(song, () => 0, { stationId: "s", name: "Волна" });
  expect(told.at(-1)).toMatchObject({ artist: "📻 Волна", live: true });
  press("stop");
  expect(told.at(-1)).toMatchObject({ hasTrack: false, title: "" });
});

it("keeps a phone's notification up to date with few words", async () => {
  const told: Array<MediaPlaybackUpdate | "stop"> = [];
  let press = (_: { cmd: string; position?: number }) => {};
  const MediaPlayback = {
    update: async (state: MediaPlaybackUpdate) => void told.push(state),
    stop: async () => void told.push("stop"),
    addListener: async (_: string, listener: typeof press) => {
      press = listener;
    },
  };
  vi.stubGlobal("CapacitorCustomPlatform", { name: "android", plugins: { MediaPlayback } });
  const player = await import(".");
  expect(told.splice(0)).toEqual(["stop"]);
  await player.playQueue([song], 0);
  await playOn(1);
  told.length = 0;
  await playOn(20);
  // The position stays within three seconds of what the phone has counted, so there is nothing to
  // tell.
  expect(told).toEqual([]);
  press({ cmd: "seek", position: 60 });
  // One step of a quarter second: the seek reaches the state with the output's next time event,
  // hence 60.25.
  await playOn(0.25);
  expect(told.splice(0)).toMatchObject([{ position: 60.25, hasNext: false, artist: "Хор" }]);
  // It plays already: a plain toggle would pause it here.
  press({ cmd: "play" });
  expect(player.getPlayerState().playing).toBe(true);
  press({ cmd: "pause" });
  expect(told.splice(0)).toMatchObject([{ playing: false }]);
  await player.playLive(song, () => 0, { stationId: "s", name: "Волна" });
  expect(told.splice(0).at(-1)).toMatchObject({ artist: "Хор · 📻 Волна", hasPrev: false });
  press({ cmd: "stop" });
  // With no track left the phone is told to stop once, and later changes to the state don't repeat
  // it.
  expect([told.at(-1), told.filter((word) => word === "stop")]).toEqual(["stop", ["stop"]]);
});
