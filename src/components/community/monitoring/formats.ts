/*
 * Turns raw figures of the monitoring screens into text in the reader's language: counts, sizes,
 * durations, times and days. Missing counts, sizes and uptimes become a dash, so callers can pass
 * optional fields straight in. The language and locale are looked up at each call, so a text made
 * earlier does not follow a later change of language. The module also holds the list of periods,
 * from which the MetricPeriod type is derived.
 */
import { cachedDateFormat, uiLocaleTag } from "@/platform/dates";
import { currentLanguage, translate } from "@/platform/i18n";

export const metricPeriods = [
  ["24h", "24 часа"],
  ["7d", "7 дней"],
  ["30d", "30 дней"],
] as const;

/**
 * Taken from the first item of each pair, so a period added to the list widens the type by itself.
 */
export type MetricPeriod = (typeof metricPeriods)[number][0];

type Missing = null | undefined;

/** Making a format takes longer than using it. */
const numbers = new Map<string, Intl.NumberFormat>();

export function formatCount(n: number | Missing): string {
  // NaN: a sum of which a part was missing
  if (n === null || n === undefined || Number.isNaN(n)) return "—";
  // The locale is the key of the map, so a change of language gets a format of its own and the
  // earlier one stays ready.
  const locale = uiLocaleTag();
  const format = numbers.get(locale) ?? new Intl.NumberFormat(locale);
  numbers.set(locale, format);
  return format.format(n);
}

const RUSSIAN_UNITS = ["Б", "КБ", "МБ", "ГБ", "ТБ"]; // not translated
const UNITS = ["B", "KB", "MB", "GB", "TB"];

export function formatBytes(n: number | Missing): string {
  if (n === null || n === undefined) return "—";
  let value = n;
  let step = 0;
  // Stops at the last unit: anything beyond it stays in TB with a larger number.
  while (value >= 1024 && step < UNITS.length - 1) {
    value /= 1024;
    step += 1;
  }
  const unit = (currentLanguage() === "ru" ? RUSSIAN_UNITS : UNITS)[step];
  // One decimal below 100, none from 100 on or for plain bytes. 1536 is divided once to 1.5 and
  // reads "1.5 KB"; 123,400,000 is divided twice to about 117.7 and reads "118 MB".
  return `${value.toFixed(value >= 100 || step === 0 ? 0 : 1)} ${unit}`;
}

export function formatUptime(seconds: number | Missing): string {
  if (seconds === null || seconds === undefined) return "—";
  const d = Math.floor(seconds / 86_400);
  const h = Math.floor((seconds % 86_400) / 3600);
  const m = Math.floor((seconds % 3600) / 60);
  // Two units at most: 90,061 seconds are 1 day, 1 hour and 1 minute, and the minute is dropped.
  if (d > 0) return translate("{d} д {h} ч", { d, h });
  return h > 0 ? translate("{h} ч {m} мин", { h, m }) : translate("{m} мин", { m });
}

/** From one point of a curve to the next. */
export const formatStep = (seconds: number): string =>
  seconds >= 3600 ? translate("{h} ч", { h: seconds / 3600 }) : translate("{m} мин", { m: seconds / 60 });

/**
 * With "h23" midnight is written 00:00, not 24:00.
 */
const TIME = { hour: "2-digit", minute: "2-digit", hourCycle: "h23" } as const;
const DAY = { day: "2-digit", month: "2-digit" } as const;

export const formatTimeOfDay = (t: number): string =>
  cachedDateFormat(uiLocaleTag(), TIME, "metrics-time", t);
export const formatDay = (t: number | string): string =>
  cachedDateFormat(uiLocaleTag(), DAY, "metrics-day", t);
export const formatDateTime = (value: string | Missing): string =>
  value ? cachedDateFormat(uiLocaleTag(), { ...DAY, ...TIME }, "metrics-both", value) : "";
export const formatLongDay = (t: number): string =>
  cachedDateFormat(
    uiLocaleTag(),
    { weekday: "long", day: "numeric", month: "long", year: "numeric" },
    "metrics-long",
    t,
  );

/**
 * The day is added for the longer periods, where the same time of day comes back on several dates.
 */
export const tickFormat =
  (period: MetricPeriod) =>
  (t: number): string =>
    period === "24h" ? formatTimeOfDay(t) : `${formatDay(t)} ${formatTimeOfDay(t)}`;

const two = (n: number): string => String(n).padStart(2, "0");

/** The span that an hour of the day covers. */
export const formatHourSpan = (hour: number): string => `${two(hour)}:00–${two((hour + 1) % 24)}:00`;

/** By the calendar: a day has 23 or 25 hours now and then. */
export function daysAgo(n: number): string {
  const day = new Date();
  // setDate accepts 0 and negative days and steps back into the month before: 3 days before 2
  // March is setDate(-1), which is 27 February in a common year.
  day.setDate(day.getDate() - n);
  // Built from the local parts, since toISOString would give the date in UTC, which can be a day
  // off.
  return `${day.getFullYear()}-${two(day.getMonth() + 1)}-${two(day.getDate())}`;
}

/** Minutes east of UTC, as the server wants them. */
export const timeZone = (): number => -new Date().getTimezoneOffset();
