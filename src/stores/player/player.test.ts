import { beforeEach, describe, expect, it, vi } from "vitest";
import { raise } from "@/platform/events";
import { nextQueueIndex, played } from "./order";
import type { PlayerTrack } from "./state";

/** The browser's audio element as far as it can be heard. */
class FakeAudio extends EventTarget {
  static last: FakeAudio;
  paused = true;
  ended = false;
  muted = false;
  volume = 1;
  playbackRate = 1;
  defaultPlaybackRate = 1;
  duration = Number.NaN;
  currentTime = 0;
  /** Every address that reached the output. */
  readonly loaded: string[] = [];
  #src = "";

  constructor() {
    super();
    FakeAudio.last = this;
  }
  get src() {
    return this.#src;
  }
  /**
   * As in a browser, a new address starts over: paused, at 0, with the length unknown until `know`
   * is called.
   */
  set src(address: string) {
    this.#src = address;
    this.loaded.push(address);
    this.load();
  }
  /**
   * Tells no event, so what the state shows after a load comes from the player itself.
   */
  load() {
    Object.assign(this, { paused: true, ended: false, duration: Number.NaN, currentTime: 0 });
  }
  removeAttribute() {
    this.#src = "";
  }
  async play() {
    this.paused = false;
    this.tell("play");
  }
  pause() {
    // An output that is paused already has no change to tell.
    if (this.paused) return;
    this.paused = true;
    this.tell("pause");
  }
  tell(...events: string[]) {
    for (const event of events) this.dispatchEvent(new Event(event));
  }
  /** The media says how long it is. */
  know(duration: number) {
    this.duration = duration;
    // The first event brings the length into the state; the second also sets off the jump to the
    // start position.
    this.tell("durationchange", "loadedmetadata");
  }
  runTo(seconds: number) {
    this.currentTime = seconds;
    this.tell("timeupdate");
  }
  finish() {
    // Both flags are set before the events: the player tells an end from a real pause by `ended`,
    // and keeps showing the item as playing.
    Object.assign(this, { paused: true, ended: true });
    this.tell("pause", "ended");
  }
}

const item = (id: string, more: Partial<PlayerTrack> = {}): PlayerTrack => ({
  id,
  raw: `https://host/${id}`,
  title: id,
  source: "mine",
  ...more,
});
const voice = (id: string) => item(id, { kind: "voice", source: "message" });
const music = ["a", "b", "c"].map((id) => item(id));
const stored = new Map<string, string>();
/** Answers of the server that signs, oldest first. */
let signatures: Array<(status: number) => void>;
let player: typeof import(".");

/**
 * Looked up at each call, since a freshly loaded player makes a new output with its first item.
 */
const out = () => FakeAudio.last;
/**
 * The check can't fail: awaiting it just gives pending promises their turn.
 */
const settle = () => vi.waitFor(() => {});
/**
 * The time comes from the state, not the output. After a jump the two differ until the next
 * "timeupdate".
 */
const now = () => {
  const { playing, time } = player.getPlayerState();
  return `${player.currentTrack()?.id ?? "nothing"} ${playing ? "plays" : "stands"} at ${time}`;
};

async function load(volume?: string) {
  vi.resetModules();
  stored.clear();
  // Has to be there before the import, because the volume is read while the player loads.
  if (volume !== undefined) stored.set("velk:volume", volume);
  player = await import(".");
}

beforeEach(async () => {
  signatures = [];
  vi.stubGlobal("Audio", FakeAudio);
  vi.stubGlobal("window", new EventTarget());
  vi.stubGlobal("localStorage", {
    getItem: (key: string) => stored.get(key) ?? null,
    setItem: (key: string, text: string) => stored.set(key, text),
    removeItem: (key: string) => stored.delete(key),
  });
  // Each request stays open until the test calls its entry in `signatures` with a status, so
  // answers can come late, in another order, or as a failure.
  vi.stubGlobal("fetch", (address: string) => {
    const key = new URL(address).searchParams.get("key");
    return new Promise((resolve) => {
      signatures.push((status) => resolve(Response.json({ url: `https://signed/${key}` }, { status })));
    });
  });
  await load();
});

describe("a voice message", () => {
  it.each([true, false])("gives the music back where it was (playing: %s)", async (wasPlaying) => {
    await player.playQueue(music, 1, { source: { playlistId: "p" } });
    player.cycleRepeat();
    player.toggleShuffle();
    out().know(200);
    out().runTo(70);
    if (!wasPlaying) await player.togglePlayback();

    await player.playQueue([voice("v1"), voice("v2")], 0);
    // A second voice message on top of the first must not take the place of the music that was set
    // aside.
    await player.playQueue([voice("w")], 0);
    expect(player.getPlaySource()).toBeNull();
    out().finish();
    await settle();
    // The music is loaded anew, so the jump to 70 has to wait for the length, and the state for
    // the time event after it.
    out().know(200);
    out().tell("timeupdate");
    expect(now()).toBe(`b ${wasPlaying ? "plays" : "stands"} at 70`);
    expect(player.getPlaySource()).toEqual({ playlistId: "p" });
  });

  it("is followed by the next one, whatever the music is set to", async () => {
    player.toggleShuffle();
    player.cycleRepeat();
    player.cycleRepeat();
    await player.playQueue([voice("v1"), voice("v2")], 0);
    const heard = [];
    // The limit ends the loop should the queue start repeating.
    while (player.currentTrack() && heard.length < 9) {
      heard.push(player.currentTrack()?.id);
      out().finish();
      await settle();
    }
    expect(heard).toEqual(["v1", "v2"]);
  });

  it("falls silent when it is taken back, and gives the music back", async () => {
    await player.playQueue([item("a"), item("m", { source: "message" })], 0);
    await player.playQueue([voice("v1"), voice("v2")], 0);
    // "m" waits in the music that was set aside, "v1" is playing: both queues must lose their
    // item. The music comes back at once, with "a" alone.
    raise("velk:gone", { ids: ["m", "v1"] });
    await settle();
    expect(now()).toBe("a plays at 0");
    expect(player.getPlayerState().queue).toHaveLength(1);
    await player.playQueue([voice("v2")], 0);
    // Music chosen over a voice message replaces what was set aside. Once "m" is gone too, there
    // is nothing to go back to.
    await player.playQueue([item("m", { source: "message" })], 0);
    raise("velk:gone", { ids: ["m"] });
    expect([now(), out().src]).toEqual(["nothing stands at 0", ""]);
  });

  it("keeps its own pace, and changes it while it plays", async () => {
    const spoken = voice("v");
    await player.playQueue([spoken, item("a")], 0);
    player.setVoiceRate(1.5);
    expect(out().playbackRate).toBe(1.5);
    // The pace belongs to the voice item: the song after it plays at 1, and going back brings 1.5
    // again.
    await player.playNext();
    expect(out().playbackRate).toBe(1);
    await player.playPrevious();
    expect(out().playbackRate).toBe(1.5);
  });
});

it("pauses and resumes the item that is asked for again, without loading it anew", async () => {
  await player.playQueue(music, 0);
  out().runTo(5);
  // The same track in another queue counts as a tap on it, so it pauses in place.
  await player.playQueue([item("x"), item("a"), item("y")], 1);
  expect(now()).toBe("a stands at 5");
  await player.playQueue([item("x"), item("a"), item("y")], 1);
  expect(now()).toBe("a plays at 5");
  expect(out().loaded).toHaveLength(1);
  // The new queue was taken over all the same: "y" follows "a" there, where the old one had "b".
  await player.playNext();
  expect(now()).toBe("y plays at 0");
});

// A start at 1 s is ignored too, though the engine's own limit is 0.3 s. With a length of 3, 5 is
// cut to 3 − 0.2 = 2.8; with an unknown length it stays as it is.
it.each([
  [0.2, 100, 0],
  [1, 100, 0],
  [1.5, 100, 1.5],
  [5, 3, 2.8],
  [5, Number.NaN, 5],
])("starts at %s s of %s s: %s", async (at, duration, start) => {
  await player.playQueue(music, 0, { at });
  out().know(duration);
  expect(out().currentTime).toBe(start);
});

describe("while an address is awaited", () => {
  const signed = ["1", "2", "3"].map((id) => item(id, { raw: `s3://${id}` }));

  it("names the new item at once, and plays only the latest", async () => {
    await player.playQueue([item("0"), ...signed], 0);
    void player.playNext();
    void player.playNext();
    void player.playNext();
    // The index is published before the address is asked for, so the name changes without waiting.
    expect(player.currentTrack()?.id).toBe("3");
    await vi.waitFor(() => expect(signatures).toHaveLength(3));
    // The newest is answered first. The two older answers then find that their load was replaced,
    // and don't touch the output.
    for (const answer of signatures.toReversed()) answer(200);
    await vi.waitFor(() => expect(out().loaded).toEqual(["https://host/0", "https://signed/3"]));
    expect(now()).toBe("3 plays at 0");
  });

  it("doesn't take the old item's end for the new one's", async () => {
    await player.playQueue([item("0"), ...signed], 0);
    void player.playNext();
    // The output still holds item "0" here, so its time and its end must be ignored while "1"
    // loads.
    out().runTo(99);
    out().finish();
    expect(player.currentTrack()?.id).toBe("1");
    expect(player.getPlayerState().time).toBe(0);
  });

  it("goes back to the item before at once, however far that had played", async () => {
    await player.playQueue([item("0"), ...signed], 0);
    out().runTo(60);
    void player.playNext();
    await vi.waitFor(() => expect(signatures).toHaveLength(1));
    // While "1" loads its position counts as 0, although the output still stands at 60. Otherwise
    // this would restart the item in place of going back.
    await player.playPrevious();
    signatures[0]!(200);
    await settle();
    expect(now()).toBe("0 plays at 0");
  });

  it("lets the user think better of it", async () => {
    await player.playQueue([item("0"), ...signed], 0);
    void player.playNext();
    // While loading, a tap just changes what happens once the address is there: the item is still
    // loaded, but doesn't start.
    await player.togglePlayback();
    await vi.waitFor(() => expect(signatures).toHaveLength(1));
    signatures[0]!(200);
    await vi.waitFor(() => expect(out().loaded).toHaveLength(2));
    expect(now()).toBe("1 stands at 0");
  });

  it("stands still when there is none, and tries again at the next tap", async () => {
    const asked = player.playQueue(signed, 0);
    await vi.waitFor(() => expect(signatures).toHaveLength(1));
    signatures[0]!(404);
    await asked;
    expect(now()).toBe("1 stands at 0");
    // Nothing is loaded after a refusal, so the tap asks for a new signature where it would
    // otherwise resume.
    void player.togglePlayback();
    await vi.waitFor(() => expect(signatures).toHaveLength(2));
    signatures[1]!(200);
    await vi.waitFor(() => expect(now()).toBe("1 plays at 0"));
  });

  it("keeps the place to begin at through every try that fails", async () => {
    const asked = player.playQueue(signed, 0, { at: 70 });
    await vi.waitFor(() => expect(signatures).toHaveLength(1));
    signatures[0]!(404);
    await asked;
    expect(now()).toBe("1 stands at 70");
    const tryAgain = async () => {
      // The count before the tap is also the place of the new request in the list.
      const tries = signatures.length;
      void player.togglePlayback();
      await vi.waitFor(() => expect(signatures).toHaveLength(tries + 1));
      signatures[tries]!(200);
      // The start is published as 0 and stays so until the length is known, even though 70 is
      // still awaited.
      await vi.waitFor(() => expect(now()).toBe("1 plays at 0"));
    };
    await tryAgain();
    // A time event at 0 doesn't count as having begun, so the error brings 70 back into the state.
    out().tell("timeupdate", "error");
    expect(now()).toBe("1 stands at 70");
    await tryAgain();
    out().know(200);
    expect(out().currentTime).toBe(70);
  });
});

describe("a live station", () => {
  const wave = { stationId: "s", name: "Волна" };

  it("gives way to a playlist that begins with the very track on air, which plays on", async () => {
    const left = vi.fn();
    player.setLiveHandlers({ left });
    await player.playLive(item("a"), () => 30, wave);
    // Asking for the current track would normally pause it. Coming from a station, it takes the
    // output over as it plays, and the station is told it was left.
    await player.playQueue([item("a"), item("b")], 0, { source: { playlistId: "p" } });
    expect([out().paused, player.getPlayerState().playing, player.getPlayerState().live]).toEqual([
      false,
      true,
      null,
    ]);
    expect(left).toHaveBeenCalledOnce();
    // With the station gone, the same request is an ordinary tap and pauses.
    await player.playQueue([item("a"), item("b")], 0);
    expect(player.getPlayerState().playing).toBe(false);
  });

  it("is muted in place of paused, and neither skips nor seeks", async () => {
    const resumed = vi.fn();
    player.setLiveHandlers({ resumed });
    await player.playLive(item("a"), () => 30, wave);
    out().know(100);
    await player.togglePlayback();
    // The output runs on without sound, so the station's place isn't lost, while the state shows
    // it as not playing.
    expect([out().muted, out().paused, player.getPlayerState().playing]).toEqual([true, false, false]);
    // The mute belongs to the station, not to the item: the next one on air starts muted as well.
    await player.playLive(item("b"), () => 0, wave);
    expect([out().muted, player.getPlayerState().playing]).toEqual([true, false]);
    await player.togglePlayback();
    expect([out().muted, player.getPlayerState().playing]).toEqual([false, true]);
    expect(resumed).toHaveBeenCalledOnce();

    out().know(100);
    // None of these three may change what a station plays. Its position is set through `seekLive`,
    // which stops 0.2 s before the end of 100.
    player.seekTo(50);
    player.toggleShuffle();
    await player.playNext();
    expect([out().currentTime, player.getPlayerState().shuffle, now()]).toEqual([0, false, "b plays at 0"]);
    player.seekLive(1000);
    expect(out().currentTime).toBe(99.8);
  });

  it("is loaded anew at a press, and not muted, after its file was lost", async () => {
    await player.playLive(item("a"), () => 30, wave);
    out().tell("error");
    // There is nothing to mute once the file is lost, so the press loads it a second time.
    await player.togglePlayback();
    expect([now(), player.getPlayerState().liveMuted, out().loaded.length]).toEqual([
      "a plays at 0",
      false,
      2,
    ]);
  });

  it("is left when something else plays, and says when its item ends", async () => {
    const told: string[] = [];
    player.setLiveHandlers({ left: () => told.push("left"), ended: () => told.push("ended") });
    await player.playLive(item("a"), () => 0, wave);
    // The end of a station's item is reported, but isn't a departure: "left" follows when the
    // voice message takes over, and its own end adds nothing.
    out().finish();
    await player.togglePlayback();
    await player.playQueue([voice("v")], 0);
    out().finish();
    await settle();
    player.stopPlayer();
    expect(told).toEqual(["ended", "left"]);
    expect(now()).toBe("nothing stands at 0");
  });
});

it("keeps its settings when it stops", async () => {
  player.setOpenChat("c");
  player.setVolume(0.4);
  player.cycleRepeat();
  player.toggleShuffle();
  await player.playQueue(music, 0);
  player.stopPlayer();
  // Stopping empties the queue alone; the volume is also kept in storage for the next start.
  const { queue, openChat, volume, repeat, shuffle } = player.getPlayerState();
  expect([queue, openChat, volume, repeat, shuffle]).toEqual([[], "c", 0.4, "all", true]);
  expect([out().src, stored.get("velk:volume")]).toEqual(["", "0.4"]);
});

// Text that is no number from 0 to 1 gives full volume. A stored "0" is a real choice and must not
// be taken for a missing one.
it.each([
  [undefined, 1],
  ["", 1],
  ["abc", 1],
  ["1.5", 1],
  ["0", 0],
  ["0.25", 0.25],
])("takes %o as a stored volume for %s", async (text, volume) => {
  await load(text);
  expect(player.getPlayerState().volume).toBe(volume);
});

it("goes back to the start of an item first, then to the one before", async () => {
  await player.playQueue(music, 2);
  out().runTo(4);
  await player.playPrevious();
  // At 4 s the item starts over. The output is at 0 already, while the state says 4 until the next
  // time event. At 2 s the step goes to the item before.
  expect([now(), out().currentTime]).toEqual(["c plays at 4", 0]);
  out().runTo(2);
  await player.playPrevious();
  expect(now()).toBe("b plays at 0");
});

it("goes on from the place that one has chosen after its file was lost on the way", async () => {
  await player.playQueue(music, 0);
  out().know(200);
  out().runTo(90);
  out().tell("error");
  // There is no media to move, so the chosen place goes into the state, and the next tap uses it
  // as the start.
  player.seekTo(30);
  expect(now()).toBe("a stands at 30");
  await player.togglePlayback();
  out().know(200);
  expect(out().currentTime).toBe(30);
});

it("writes times as minutes and seconds", () => {
  // Seconds are cut, not rounded, and minutes run on past 59. Negative, missing and invalid values
  // are shown as zero.
  expect([0, 65.9, 3600, -5, undefined, Number.NaN].map((seconds) => player.formatTime(seconds))).toEqual([
    "0:00",
    "1:05",
    "60:00",
    "0:00",
    "0:00",
    "0:00",
  ]);
});

describe("the item after the current one", () => {
  const next = (index: number, repeat: "off" | "all" | "one", queue = music) =>
    nextQueueIndex({ queue, index, repeat, shuffle: false });

  it("is the next in the list, and the first after the last if all repeats", () => {
    // Repeating "one" ends the list here just as "off" does; "all" alone wraps from 2 to 0. An
    // empty queue has no next item even then.
    expect([next(0, "off"), next(2, "off"), next(2, "one"), next(2, "all"), next(0, "all", [])]).toEqual([
      1,
      null,
      null,
      0,
      null,
    ]);
  });

  it("is a new one in every round of a shuffled list", () => {
    // The set is shared by all calls in this module, so what earlier ones left would shorten the
    // first round.
    played.clear();
    const heard = [0];
    for (let count = 0; count < 8; count++) {
      heard.push(nextQueueIndex({ queue: music, index: heard.at(-1)!, repeat: "off", shuffle: true })!);
    }
    expect([...heard.slice(0, 3)].sort()).toEqual([0, 1, 2]);
    // A new round begins with the current item marked as played. After 0, 2, 1 the choice is
    // between 0 and 2, so no item follows itself.
    expect(heard.every((index, at) => index !== heard[at + 1])).toBe(true);
    // A single item leaves no other to choose, so here repeat decides: "off" ends, anything else
    // gives the same index.
    const alone = { queue: music.slice(0, 1), index: 0, shuffle: true };
    expect([
      nextQueueIndex({ ...alone, repeat: "off" }),
      nextQueueIndex({ ...alone, repeat: "all" }),
    ]).toEqual([null, 0]);
  });
});
