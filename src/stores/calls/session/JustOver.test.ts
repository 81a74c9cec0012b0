/*
 * Checks on a faked clock, which also drives Date.now, how long an ended call is remembered.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { JustOver } from "./JustOver";

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

it("knows a declined call while its ring may still be on the way, also over a break of the line", () => {
  const calls = new JustOver();
  calls.add("declined");
  expect([calls.has("declined"), calls.has("another")]).toEqual([true, false]);
  vi.advanceTimersByTime(10_000);
  expect(calls.has("declined")).toBe(false); // somebody calls them in once more
  // 10 s after the end is within the 20 s limit, so the 3 s start anew.
  calls.socketOpened();
  expect(calls.has("declined")).toBe(true);
  vi.advanceTimersByTime(60_000);
  // At 70 s nothing is renewed.
  calls.socketOpened();
  expect(calls.has("declined")).toBe(false);
});
