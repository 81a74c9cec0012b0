/*
 * Checks when `setKeepAwake` asks for a screen lock and when it gives it back. The fake `request`
 * leaves every promise open in `requests` until `grant` answers the oldest, so a test decides how
 * late a lock arrives. The module is imported anew for each test, because it remembers reasons
 * between calls.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";

class Lock extends EventTarget {
  released = false;
  /**
   * Fires the event as a browser does, whether the client or the browser itself ends the lock.
   */
  async release() {
    this.released = true;
    this.dispatchEvent(new Event("release"));
  }
}

/**
 * Shared by all tests of the file, so a listener left on it outlives its test.
 */
const page = Object.assign(new EventTarget(), {
  visibilityState: "visible",
  getElementById: () => null,
});
let requests: Array<(lock: Lock) => void>;
let setKeepAwake: typeof import("./keepAwake").setKeepAwake;

/** Answers the oldest open request for a screen lock. */
async function grant(): Promise<Lock> {
  const lock = new Lock();
  requests.shift()?.(lock);
  // Lets the code that awaits the lock run on before the caller looks at the result.
  await new Promise(setImmediate);
  return lock;
}

beforeEach(async () => {
  requests = [];
  const request = () => new Promise<Lock>((resolve) => requests.push(resolve));
  vi.stubGlobal("document", page);
  vi.stubGlobal("navigator", { userAgent: "", wakeLock: { request } });
  vi.resetModules();
  ({ setKeepAwake } = await import("./keepAwake"));
});

afterEach(() => {
  setKeepAwake("record", false);
  setKeepAwake("upload:1", false);
  vi.unstubAllGlobals();
});

test("holds one lock until the last reason is gone", async () => {
  setKeepAwake("record", true);
  setKeepAwake("upload:1", true);
  const lock = await grant();
  // `grant` took the only request out, so the second reason made none of its own.
  expect(requests).toHaveLength(0);
  setKeepAwake("record", false);
  expect(lock.released).toBe(false);
  setKeepAwake("upload:1", false);
  expect(lock.released).toBe(true);
});

test("gives a lock back that arrives too late, and asks only once for quick changes", async () => {
  setKeepAwake("record", true);
  setKeepAwake("record", false);
  setKeepAwake("record", true);
  expect(requests).toHaveLength(1);
  setKeepAwake("record", false);
  // An open request can't be taken back, so a lock that arrives after the last reason has gone is
  // released at once.
  expect((await grant()).released).toBe(true);
});

test("asks again when the page is back in sight", async () => {
  setKeepAwake("record", true);
  // Released from outside while "record" still stands, which is why the page's return asks again.
  await (await grant()).release();
  page.dispatchEvent(new Event("visibilitychange"));
  expect(requests).toHaveLength(1);
  const lock = await grant();
  setKeepAwake("record", false);
  expect(lock.released).toBe(true);
  page.dispatchEvent(new Event("visibilitychange"));
  expect(requests).toHaveLength(0);
});

test("leaves it to the phone's plugin where there is one", async () => {
  const keep = vi.fn(async () => {});
  vi.stubGlobal("CapacitorCustomPlatform", { name: "android", plugins: { ScreenAwake: { keep } } });
  // `beforeEach` loaded its copy before the phone's platform was stubbed, so this test imports
  // another.
  vi.resetModules();
  const phone = await import("./keepAwake");
  phone.setKeepAwake("record", true);
  phone.setKeepAwake("upload:1", true);
  phone.setKeepAwake("record", false);
  phone.setKeepAwake("upload:1", false);
  // Four calls reach the plugin as two: the first reason turns it on, the last one to go turns it
  // off.
  expect(keep.mock.calls).toEqual([[{ on: true }], [{ on: false }]]);
  expect(requests).toHaveLength(0);
});
