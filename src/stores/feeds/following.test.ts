/*
 * Checks with fake timers and stubbed browser globals that following a feed prepares audio only
 * after some time, and not if it is left before.
 */
import "fake-indexeddb/auto";
import { afterEach, expect, it, vi } from "vitest";
import { followFeed } from ".";

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

it("has the first sound made ready while one reads a feed, but not for whoever only passes through", async () => {
  vi.useFakeTimers();
  const enumerateDevices = vi.fn(async () => []);
  const suspend = vi.fn(async () => {});
  const userActivation = { hasBeenActive: true };
  vi.stubGlobal("window", new EventTarget());
  vi.stubGlobal("document", new EventTarget());
  vi.stubGlobal("navigator", {
    userAgent: "",
    onLine: false,
    userActivation,
    mediaDevices: { enumerateDevices },
  });
  vi.stubGlobal("fetch", () => Promise.reject(new TypeError("offline")));
  vi.stubGlobal(
    "AudioContext",
    class {
      suspend = suspend;
    },
  );
  // The second pair of parentheses leaves the feed at once. The minute after it would show a timer
  // that leaving has failed to cancel.
  followFeed("first", false)();
  await vi.advanceTimersByTimeAsync(60_000);
  expect(enumerateDevices).not.toHaveBeenCalled();
  const leave = followFeed("second", false);
  expect(enumerateDevices).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(60_000);
  // One call means that one stubbed AudioContext was made and suspended.
  expect(suspend).toHaveBeenCalledOnce();
  leave();
});
