/*
 * Formats clock times and day names in the interface's language, keeping one formatter for each
 * language and kind.
 */
import { currentLanguage } from "@/platform/i18n";

/** Making a formatter costs more than drawing the row that needs it. */
const formats = new Map<string, Intl.DateTimeFormat>();

/**
 * Options aren't part of the key, so a `name` must always come with the same ones.
 */
function format(at: Date, name: string, options: Intl.DateTimeFormatOptions): string {
  const key = `${currentLanguage()} ${name}`;
  const known = formats.get(key) ?? new Intl.DateTimeFormat(currentLanguage(), options);
  formats.set(key, known);
  return known.format(at);
}

export const clockTime = (iso: string): string =>
  format(new Date(iso), "time", { hour: "2-digit", minute: "2-digit" });

const DAY_MS = 86_400_000;

export function dayLabel(iso: string): string {
  const date = new Date(iso);
  const today = new Date();
  // Midnights can be 23 or 25 hours apart when the clocks change; 23 / 24 rounds to 1.
  const days = Math.round(
    (new Date(date).setHours(0, 0, 0, 0) - new Date(today).setHours(0, 0, 0, 0)) / DAY_MS,
  );
  if (days < -1) {
    const isThisYear = date.getFullYear() === today.getFullYear();
    return isThisYear
      ? format(date, "day", { day: "numeric", month: "long" })
      : format(date, "year", { day: "numeric", month: "long", year: "numeric" });
  }
  // "auto" gives words for near days: -1 is "yesterday" in English, 0 "today".
  const word = new Intl.RelativeTimeFormat(currentLanguage(), { numeric: "auto" }).format(days, "day");
  return word.charAt(0).toUpperCase() + word.slice(1);
}
