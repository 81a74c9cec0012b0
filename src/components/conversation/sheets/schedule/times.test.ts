/*
 * Checks the times offered for scheduling, the limits on how far ahead a message may go, and the
 * conversion between dates and input fields. The clock is frozen before each test, so distances
 * from now are exact.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { canSendAt, dateInputValue, presetsAt, readFields, timeInputValue } from "./times";

/**
 * Local time, with months counted from 0: 20 January, 19:20:33.
 */
const NOW = new Date(2027, 0, 20, 19, 20, 33);
beforeEach(() => vi.useFakeTimers({ now: NOW }));
afterEach(() => vi.useRealTimers());

// At 19:20 the evening preset is 40 minutes away and is offered; at 19:40 only 20 minutes are left
// and it is dropped. Tomorrow's presets stay in both cases.
it("offers this evening while it is far enough", () => {
  const offered = (now: Date) => {
    vi.setSystemTime(now);
    return presetsAt(now).map(({ label, at }) => `${label}: ${timeInputValue(at)}`);
  };
  const tomorrow = ["завтра в 09:00: 09:00", "завтра в 20:00: 20:00"];
  expect(offered(NOW)).toEqual(["Через час: 20:20", "сегодня в 20:00: 20:00", ...tomorrow]);
  expect(offered(new Date(2027, 0, 20, 19, 40))).toEqual(["Через час: 20:40", ...tomorrow]);
});

// The middle column is the distance from NOW in milliseconds. Exactly one minute ahead is still
// accepted.
it.each([
  ["soon", 20_000, false],
  ["in a minute", 60_000, true],
  ["in 364 days", 364 * 24 * 3_600_000, true],
  ["in 366 days", 366 * 24 * 3_600_000, false],
])("a text can go out %s: %s", (_, ahead, can) =>
  expect(canSendAt(new Date(NOW.getTime() + ahead))).toBe(can),
);

// Month 2 is March, and single digits are padded as the inputs require. A missing time reads as
// midnight, a missing date as null.
it("reads the fields as the user's own time", () => {
  const at = new Date(2027, 2, 4, 5, 6);
  expect([dateInputValue(at), timeInputValue(at)]).toEqual(["2027-03-04", "05:06"]);
  expect(readFields("2027-03-04", "05:06")).toEqual(at);
  expect(readFields("2027-03-04", "")).toEqual(new Date(2027, 2, 4));
  expect([readFields("", "05:06"), canSendAt(null)]).toEqual([null, false]);
});
