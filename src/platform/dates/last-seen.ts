/*
 * Picks a phrase that grows coarser with age, from minutes through hours and days to a calendar
 * date. Each unit is rounded down from the one before, so the checks must run from the finest to
 * the coarsest.
 */
import { plural, translate } from "@/platform/i18n";
import { formatDateCached, uiLocaleTag } from "./formats";

const MINUTE_MS = 60_000;

/** When somebody who isn't online was last there, in words. */
export function lastSeenText(time: string | null | undefined): string {
  const at = Date.parse(time ?? "");
  if (Number.isNaN(at)) return translate("не в сети");
  const minutes = Math.floor((Date.now() - at) / MINUTE_MS);
  if (minutes < 1) return translate("в сети только что");
  if (minutes < 60) {
    return plural(minutes, "в сети {n} минуту назад", "в сети {n} минуты назад", "в сети {n} минут назад");
  }
  const hours = Math.floor(minutes / 60);
  if (hours < 24) {
    return plural(hours, "в сети {n} час назад", "в сети {n} часа назад", "в сети {n} часов назад");
  }
  const days = Math.floor(hours / 24);
  // Counts full spans of 24 hours, not calendar days: seen on Monday at 23:00 and read on
  // Wednesday at 22:00 makes 47 hours, still "yesterday".
  if (days === 1) return translate("в сети вчера");
  if (days < 7) {
    return plural(days, "в сети {n} день назад", "в сети {n} дня назад", "в сети {n} дней назад");
  }
  const date = formatDateCached(at, uiLocaleTag(), { day: "numeric", month: "long" });
  return translate("в сети {date}", { date });
}
