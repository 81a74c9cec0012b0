/*
 * Checks the offset that a reply gives the clock, at the rounding edge where it could run ahead.
 */
import { afterEach, expect, it, vi } from "vitest";
import { noteServerTime, serverTime } from "./clock";

afterEach(() => void vi.useRealTimers());

it("gives no time after the server's, though both clocks leave out parts of a millisecond", () => {
  vi.useFakeTimers({ toFake: ["Date"], now: 1000 });
  // 1000.9 ms here, 1001.0 ms there
  noteServerTime(new Date(1001).toISOString(), 1000);
  vi.setSystemTime(1001);
  // 1001 - 1000 - 1 = 0 ahead.
  expect(Date.parse(serverTime())).toBeLessThanOrEqual(1001);
});
