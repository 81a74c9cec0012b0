/*
 * Checks playing, caching and releasing of sounds against a fake audio engine and a fake clock.
 * The stubs for context, source and gain write into `engine`, while `fetched` and `session` show
 * what was loaded and how the phone's audio session is set. Sounds don't end by themselves: a test
 * ends them through `engine.playing`, which makes the player give back what that sound had taken.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
// prepared before the first test: each loads its own copy, and its time is short
import "./sounds";

/** Plays the platform's audio engine: sounds last until the test ends them. */
let engine: {
  made: number;
  state: string;
  mayStart: Promise<void>;
  playing: Array<{ gain: number; loop: boolean; end: () => void }>;
};
let fetched: string[];
let storage: Map<string, string>;
let session: { type: string };

class FakeContext {
  destination = {};
  constructor() {
    engine.made += 1;
    // once somebody has pressed something it begins by itself
    if (navigator.userActivation?.hasBeenActive) engine.state = "running";
  }
  get state() {
    // Read from `engine` each time, so that a test sees the same state as the code it runs.
    return engine.state;
  }
  async resume() {
    // A test that replaces `mayStart` with an open promise plays a browser still waiting for its
    // first click.
    await engine.mayStart;
    engine.state = "running";
  }
  async suspend() {
    engine.state = "suspended";
  }
  async decodeAudioData(bytes: ArrayBuffer) {
    // The body served for `/broken` is empty, so that file loads but can't be decoded.
    if (bytes.byteLength === 0) throw new Error("not a sound");
    return {};
  }
}

class FakeSource {
  onended = () => {};
  #target?: { gain: number };
  constructor(
    _context: unknown,
    readonly options: { loop: boolean },
  ) {}
  connect(target: { gain: number }) {
    this.#target = target;
    // The player chains a second `connect`, from the gain to the destination, so the first must
    // return something that has one.
    return { connect() {} };
  }
  start() {
    const sound = { gain: this.#target!.gain, loop: this.options.loop, end: () => this.stop() };
    engine.playing.push(sound);
  }
  stop() {
    engine.playing.shift();
    // Runs within `stop` itself, so a test can look at the consequences on its next line.
    this.onended();
  }
}

async function loadSounds() {
  // Decoded sounds are cached in the module: a shared copy would hide fetches from the next test.
  vi.resetModules();
  return (await import("./sounds")).playSound;
}

beforeEach(() => {
  vi.useFakeTimers();
  engine = { made: 0, state: "suspended", mayStart: Promise.resolve(), playing: [] };
  fetched = [];
  storage = new Map();
  session = { type: "auto" };
  vi.stubGlobal("AudioContext", FakeContext);
  vi.stubGlobal("AudioBufferSourceNode", FakeSource);
  vi.stubGlobal(
    "GainNode",
    class {
      gain: number;
      constructor(_context: unknown, options: { gain: number }) {
        this.gain = options.gain;
      }
    },
  );
  vi.stubGlobal("localStorage", { getItem: (key: string) => storage.get(key) ?? null });
  vi.stubGlobal("navigator", { userAgent: "", audioSession: session });
  vi.stubGlobal("fetch", async (url: string) => {
    fetched.push(url);
    if (url === "/missing") return new Response(null, { status: 404 });
    return new Response(url === "/broken" ? "" : "sound");
  });
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

/**
 * Also lets promises settle between timers, which the loading and waking of a sound need.
 */
const settle = (ms = 0) => vi.advanceTimersByTimeAsync(ms);

it("plays a file as often as asked and fetches it once", async () => {
  const playSound = await loadSounds();
  await playSound("/a", { volume: 0.6 });
  const stop = await playSound("/a", { loop: true });
  expect(engine.playing).toMatchObject([
    { gain: 0.6, loop: false },
    { gain: 1, loop: true },
  ]);
  expect(fetched).toEqual(["/a"]);
  stop();
  expect(engine.playing).toHaveLength(1);
});

it("keeps the last 20 sounds and no whole catalogue", async () => {
  const playSound = await loadSounds();
  // Plays 21 addresses, one more than are kept, so `/0` is dropped while `/1` is still there.
  for (let at = 0; at <= 20; at++) await playSound(`/${at}`);
  await playSound("/1");
  await playSound("/0");
  expect(fetched.slice(21)).toEqual(["/0"]);
});

it("lets the engine rest 800 ms after the last sound", async () => {
  const playSound = await loadSounds();
  const onEnded = vi.fn();
  await playSound("/a", { onEnded });
  await playSound("/b");
  engine.playing[0]?.end();
  expect(onEnded).toHaveBeenCalledOnce();
  // `/b` is still playing, so the end of `/a` alone must not start the rest, however long the test
  // waits.
  await settle(5000);
  expect(engine.state).toBe("running");
  engine.playing[0]?.end();
  await settle(700);
  // Comes 700 ms after the last sound, inside the 800, and must call off the pending suspension.
  await playSound("/b");
  await settle(5000);
  expect(engine.state).toBe("running");
  engine.playing[0]?.end();
  await settle(800);
  expect(engine.state).toBe("suspended");
});

it.each(["/missing", "/broken"])("doesn't cut a running sound when %s can't be played", async (url) => {
  const playSound = await loadSounds();
  const onEnded = vi.fn();
  await playSound("/a", { tap: true });
  await playSound(url, { tap: true, onEnded });
  // A failed file leaves the cache, so this second play fetches it again: hence two fetches below.
  await playSound(url);
  expect(onEnded).toHaveBeenCalledOnce();
  await settle(5000);
  // The failed tap had asked for the audio session as well; giving back its share must leave that
  // of `/a` in force.
  expect([engine.state, engine.playing.length, session.type]).toEqual(["running", 1, "playback"]);
  expect(fetched.filter((address) => address === url)).toHaveLength(2);
  engine.playing[0]?.end();
  expect(session.type).toBe("auto");
});

it("drops a sound that would wait too long for the first click", async () => {
  let click = () => {};
  engine.mayStart = new Promise((resolve) => {
    click = resolve;
  });
  const playSound = await loadSounds();
  const first = playSound("/a");
  // Exactly the time a sound may wait: the first gives up here, while the second has waited only
  // 500 ms when the click comes.
  await settle(1000);
  const second = playSound("/a");
  await settle(500);
  click();
  await Promise.all([first, second]);
  expect(engine.playing).toHaveLength(1);
});

it("says nothing of sent messages when the user wants that", async () => {
  storage.set("velk:setting:sfx_send", "0");
  const playSound = await loadSounds();
  await playSound("/sounds/send.mp3");
  expect(fetched).toEqual([]);
});

it("makes the engine ready after the first press, and lets it sleep until the first sound", async () => {
  const page = new EventTarget();
  const userActivation = { hasBeenActive: false };
  const enumerateDevices = vi.fn(async () => []);
  vi.stubGlobal("window", page);
  vi.stubGlobal("navigator", { userAgent: "", userActivation, mediaDevices: { enumerateDevices } });
  const playSound = await loadSounds();
  // Imported without another reset, so that it shares one audio module, and so one context, with
  // `playSound`.
  const { prepareSounds } = await import("./preparing");
  const stop = prepareSounds();
  await settle(60_000);
  expect([enumerateDevices.mock.calls.length, engine.made]).toEqual([0, 0]);

  userActivation.hasBeenActive = true;
  page.dispatchEvent(new Event("pointerup"));
  // The press only starts a delay of 1000 ms, followed by waits for an idle page.
  expect(engine.made).toBe(0);
  await settle(60_000);
  // The fake context starts out running after a press, so "suspended" shows that it was put to
  // sleep.
  expect(engine).toMatchObject({ made: 1, state: "suspended" });
  stop();
  // Does nothing, as the engine has been prepared: the counts below stay at one.
  prepareSounds();
  await playSound("/a");
  await settle(60_000);
  expect([enumerateDevices.mock.calls.length, engine.made, engine.playing.length]).toEqual([1, 1, 1]);
  expect(engine.state).toBe("running");
});
