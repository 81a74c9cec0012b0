/*
 * Checks the pet sounds by rendering them offline and measuring the samples, and the buzzes by
 * recording the patterns handed to `navigator.vibrate`. A stubbed `AudioContext` passes the
 * synths' calls on to `tape`, while a hand-set clock decides which sounds the cooldown drops.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { petBuzz, playPetTapSound } from ".";

const RATE = 44_100;

/** What would be heard is written down instead. */
let tape: OfflineAudioContext;
let now = 0;
let buzzes: number[][];

beforeEach(() => {
  tape = new OfflineAudioContext(1, 2 * RATE, RATE);
  buzzes = [];
  // The time of the last sound outlives a test, so each one starts ten seconds later, beyond the
  // longest cooldown of 1400 ms.
  now += 10_000;
  const context = new Proxy(
    { resume: async () => {}, suspend: async () => {} },
    {
      get: (own: Record<string, unknown>, name: keyof OfflineAudioContext) => {
        const value = own[name] ?? tape[name];
        // Native methods refuse a proxy as `this`, so they are bound to the tape itself.
        return typeof value === "function" ? value.bind(tape) : value;
      },
    },
  );
  vi.stubGlobal(
    "AudioContext",
    vi.fn(function make() {
      return context;
    }),
  );
  vi.spyOn(performance, "now").mockImplementation(() => now);
  vi.spyOn(navigator, "vibrate").mockImplementation((pattern) => {
    buzzes.push(typeof pattern === "number" ? [pattern] : [...pattern]);
    return true;
  });
  vi.spyOn(navigator, "userActivation", "get").mockReturnValue({ hasBeenActive: true, isActive: true });
});
afterEach(() => {
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
});

async function listen() {
  const samples = (await tape.startRendering()).getChannelData(0);
  const loud = samples.map(Math.abs).findLastIndex((level) => level > 0.002);
  return { peak: Math.max(...samples.map(Math.abs)), seconds: loud / RATE };
}

it.each([
  ["synth:chatter", 0.7, 1],
  ["synth:purr", 1.1, 1.6],
  ["synth:croak", 0.35, 0.46],
  ["synth:pant", 1, 1.3],
] as const)("%s is heard, neither faintly nor for ever", async (tap, shortest, longest) => {
  playPetTapSound({ sounds: { tap } });
  const { peak, seconds } = await listen();
  expect(peak).toBeGreaterThan(0.005);
  expect(peak).toBeLessThan(0.4);
  expect(seconds).toBeGreaterThan(shortest);
  expect(seconds).toBeLessThan(longest);
});

it("drops a sound that would lie over the last one, and ticks all the same", async () => {
  playPetTapSound({ sounds: { purr: "synth:purr" } });
  now += 800;
  playPetTapSound({ sounds: { tap: "synth:chatter" } });
  // A tick, then 1300 / 95 rounded to 14 ticks with their pauses, 28 numbers; 800 ms later the
  // chatter, which needs 1100, adds only its tick, while the croak below needs just 700.
  expect(buzzes.map(({ length }) => length)).toEqual([1, 28, 1]);
  playPetTapSound({ sounds: { tap: "synth:croak" } });
  expect(buzzes.map(({ length }) => length)).toEqual([1, 28, 1, 1, 12]);
  playPetTapSound({});
  expect(buzzes.at(-1)).toEqual(Array.from({ length: 5 }, () => [12, 83]).flat());
  petBuzz(700, 70);
  expect(buzzes.at(-1)).toEqual(Array.from({ length: 10 }, () => [12, 58]).flat());
});
