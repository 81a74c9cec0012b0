import { dayFirstLocale } from "@/platform/dates";

/** When a hit was written: today the time, else the day, with the year when it is another one. */
export function searchDateLabel(iso: string): string {
  const at = new Date(iso);
  if (Number.isNaN(at.getTime())) return "";
  const now = new Date();
  const locale = dayFirstLocale();
  if (at.toDateString() === now.toDateString()) {
    return at.toLocaleTimeString(locale, { hour: "2-digit", minute: "2-digit" });
  }
  const year = at.getFullYear() === now.getFullYear() ? undefined : "numeric";
  return at.toLocaleDateString(locale, { day: "numeric", month: "short", year });
}
