/*
 * Runs the roar against a fake clock and checks what the phone would feel and when. Each test
 * loads its own copy of the module, sends frames through `hold`, then compares `felt`, the effects
 * with their times since the test began, and `heard`, the calls the listener got. A browser is
 * played by `navigator.vibrate`, a phone by the plugins handed to `loadRoar`.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
// prepared before the first test: each loads its own copy, and its time is short
import "./roar";

let felt: Array<[at: number, what: string]>;
let begin: number;

const feel = (what: string) => void felt.push([Date.now() - begin, what]);
const taps = () => felt.map(([, what]) => what);

async function loadRoar(phone?: object) {
  // The roar keeps its timers and flags in module variables, so a copy shared between tests would
  // carry one test's roar into the next.
  vi.resetModules();
  vi.stubGlobal("CapacitorCustomPlatform", phone);
  const roar = await import("./roar");
  const heard: unknown[] = [];
  roar.onRovChange((on, from) => heard.push([on, from]));
  /** The other side holds the button: its frame comes every 400 ms. */
  const hold = (ms: number) => {
    // The clock ends 400 ms after the last frame: `hold(4000)` sends ten, the last at 3600 ms.
    for (let passed = 0; passed < ms; passed += 400) {
      roar.startRov("boris");
      vi.advanceTimersByTime(400);
    }
  };
  return { ...roar, heard, hold };
}

beforeEach(() => {
  vi.useFakeTimers();
  felt = [];
  begin = Date.now();
  vi.stubGlobal("navigator", { userAgent: "", vibrate: (pattern: number) => feel(String(pattern)) });
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

it("taps faster and faster until the taps run together, and ends with the frames", async () => {
  const { hold, heard } = await loadRoar();
  hold(4000);
  expect(taps().slice(0, 2)).toEqual(["35", "45"]);
  const beats = felt.filter(([, what]) => what === "45").map(([at]) => at);
  const gaps = beats.slice(1).map((at, index) => at - beats[index]!);
  expect(gaps[0]).toBe(420);
  expect(gaps).toEqual([...gaps].sort((a, b) => b - a));
  // The ramp begins at 450 ms and lasts at most 1800 ms, which makes 2250; rounding reaches the
  // shortest interval a little sooner, at 2202 ms.
  const [buzzAt] = felt.find(([, what]) => what === "1500")!;
  expect(buzzAt).toBeGreaterThan(2100);
  expect(buzzAt).toBeLessThan(2350);
  expect(heard).toEqual([[true, "boris"]]);
  // The last frame came at 3600 ms, so the automatic stop is due at 4800.
  vi.advanceTimersByTime(800);
  expect(heard).toEqual([
    [true, "boris"],
    [false, undefined],
  ]);
  expect([taps().at(-1), vi.getTimerCount()]).toEqual(["0", 0]);
});

it("never lasts longer than five minutes at a stretch", async () => {
  const { hold, heard } = await loadRoar();
  hold(299_600);
  expect(heard).toHaveLength(1);
  hold(400);
  expect(heard).toHaveLength(2);
});

it("leaves the long shake to a phone that can do it, and buzzes on one that can't", async () => {
  const plugins = (value: boolean) => ({
    RovHaptics: {
      tap: async ({ heavy }: { heavy: boolean }) => feel(heavy ? "heavy" : "light"),
      start: async () => ({ value }),
      stop: async () => feel("stop"),
    },
    Haptics: { vibrate: async () => feel("buzz"), impact: async () => {} },
  });
  const able = await loadRoar({ name: "ios", plugins: plugins(true) });
  able.hold(4000);
  // The plugin answers with a promise, which the synchronous clock in `hold` leaves waiting.
  await vi.advanceTimersByTimeAsync(1);
  able.stopRov();
  expect(taps()).toContain("heavy");
  expect(taps()).not.toContain("buzz");
  expect(taps()).toContain("stop");

  felt = [];
  const older = await loadRoar({ name: "ios", plugins: plugins(false) });
  older.hold(2400);
  // Ends at 3190 ms, just before the automatic stop: the last frame came at 2000 and holds for
  // 1200.
  await vi.advanceTimersByTimeAsync(790);
  expect(taps().filter((what) => what === "buzz").length).toBeGreaterThanOrEqual(2);
  older.stopRov();
  felt = [];
  vi.advanceTimersByTime(5000);
  expect(felt).toEqual([]);
});
