/*
 * Checks the Russian and English wording of times, and the grouping by day, against a clock that
 * fake timers hold at one moment. Inputs are built from local date parts or as distances from that
 * moment, then mostly passed as ISO text, the way a server's times arrive. The expected days and
 * hours are therefore local ones too.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { cachedDateFormat, dayKey, formatClockTime, formatDateCached, formatSendTime, lastSeenText } from ".";

const NOW = new Date(2027, 0, 20, 12).getTime();
beforeEach(() => vi.useFakeTimers({ now: NOW }));
afterEach(() => vi.useRealTimers());

const MINUTE = 60_000;
const HOUR = 60 * MINUTE;

// The rows stand on both sides of the limits, because each unit is rounded down: 59,999 ms are 0
// minutes, and 47 hours are 1 day while 48 are 2. A time five minutes ahead of the clock gives -5
// minutes, which also counts as just now.
it.each([
  [-5 * MINUTE, "в сети только что"],
  [59_999, "в сети только что"],
  [MINUTE, "в сети 1 минуту назад"],
  [59 * MINUTE, "в сети 59 минут назад"],
  [60 * MINUTE, "в сети 1 час назад"],
  [25 * HOUR, "в сети вчера"],
  [47 * HOUR, "в сети вчера"],
  [48 * HOUR, "в сети 2 дня назад"],
  [7 * 24 * HOUR, "в сети 13 января"],
])("after %i ms away says %j", (ms, text) =>
  expect(lastSeenText(new Date(NOW - ms).toISOString())).toBe(text),
);

it("has a word for people of whom nothing is known", () => {
  for (const time of ["", null, "soon"]) expect(lastSeenText(time)).toBe("не в сети");
});

it("writes times and dates, and nothing for what is none", () => {
  const time = new Date(2027, 0, 3, 7, 5).toISOString();
  expect(formatClockTime(time, "ru-RU")).toBe("07:05");
  expect(formatDateCached(time, "en-US", { month: "short" })).toBe("Jan");
  expect(formatDateCached(time, "en-US", { month: "long" })).toBe("January");
  expect(formatClockTime("x")).toBe("");
  // An invalid locale tag makes `Intl.DateTimeFormat` throw, and the format falls back to the
  // runtime's own locale. That one varies between machines, so the test looks for nothing but the
  // year.
  expect(cachedDateFormat("no such locale", { year: "numeric" }, "y", time)).toContain("2027");
});

it("writes Russian dates as the browser does", () => {
  // Keys and their order must match the table in `russian.ts`, which compares options as JSON.
  // With another order the formatter would fall back to `Intl`, and the test would compare `Intl`
  // with itself.
  const ways: Intl.DateTimeFormatOptions[] = [
    { hour: "2-digit", minute: "2-digit" },
    { day: "2-digit", month: "2-digit" },
    { day: "numeric", month: "long" },
    { day: "numeric", month: "long", year: "numeric" },
  ];
  for (let month = 0; month < 12; month++) {
    const date = new Date(2027, month, 3 + month * 2, month * 2, month * 5);
    for (const options of ways) {
      const { format } = new Intl.DateTimeFormat("ru-RU", options);
      expect(formatDateCached(date.getTime(), "ru-RU", options)).toBe(format(date));
    }
  }
});

it("groups by the local day", () => {
  const key = (...date: [number, number, number, number]) => dayKey(new Date(...date).toISOString());
  expect(key(2026, 11, 24, 0)).toBe(key(2026, 11, 24, 23));
  // The keys here are 20261131 and 20270001: months count from 0, and the year weighs more than
  // month and day together.
  expect(key(2026, 11, 31, 23)).toBeLessThan(key(2027, 0, 1, 0));
});

it.each([
  [new Date(2027, 0, 20, 23, 59), "сегодня в 23:59"],
  [new Date(2027, 0, 21, 0, 5), "завтра в 00:05"],
  [new Date(2027, 0, 22, 9), "22 янв. в 09:00"],
  [new Date(2028, 0, 20, 9), "20 янв. 2028 г. в 09:00"],
])("will be sent %s: %s", (at, text) => expect(formatSendTime(at)).toBe(text));
