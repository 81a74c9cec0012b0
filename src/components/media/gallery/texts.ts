/*
 * Builds the texts for rows of chat media: names, sizes, durations, detail lines and month
 * headings. Dates follow the interface's locale, fixed words go through translate, and missing
 * values become empty strings, which detailsOf leaves out together with their separator.
 */
import { formatDateCached, uiLocaleTag } from "@/platform/dates";
import { readableFileName } from "@/platform/files";
import { translate } from "@/platform/i18n";
import type { Message } from "@/server/api/records";
import { formatTime } from "@/stores/player";
import type { ChatMediaTab } from "./tabs";

const MEGABYTE = 1024 ** 2;
const MONTH = { month: "long", year: "numeric" } as const;
const MOMENT = { day: "numeric", month: "short", hour: "2-digit", minute: "2-digit" } as const;

/**
 * Zero seconds is still formatted; only null and undefined give nothing.
 */
export const formatMediaDuration = (seconds: number | null | undefined): string =>
  seconds == null ? "" : formatTime(seconds);

export function formatFileSize(bytes: number | null | undefined): string {
  // Zero counts as unknown here, unlike in a duration.
  if (!bytes) return "";
  // 300 bytes would round to 0 and is shown as 1; 1572864 bytes give 1.5 in the larger unit.
  return bytes < MEGABYTE
    ? translate("{n} КБ", { n: Math.max(1, Math.round(bytes / 1024)) })
    : translate("{n} МБ", { n: (bytes / MEGABYTE).toFixed(1) });
}

interface MonthGroup<Row> {
  key: string;
  title: string;
  items: Row[];
}

/** The rows under the months in which they were sent, as the reader's clock has it. */
export function groupByMonth<Row extends Pick<Message, "created_at">>(
  rows: readonly Row[],
): MonthGroup<Row>[] {
  const groups: MonthGroup<Row>[] = [];
  for (const row of rows) {
    const at = new Date(row.created_at);
    const key = `${at.getFullYear()}-${at.getMonth() + 1}`;
    // Only the latest group is compared, so rows must come sorted by date: a month that returns
    // later would get a second group with the same key.
    const last = groups.at(-1);
    if (last?.key === key) last.items.push(row);
    else groups.push({ key, title: titleOf(row.created_at), items: [row] });
  }
  return groups;
}

/**
 * Drops the Russian year mark and raises the first letter: "март 2024 г." becomes "Март 2024".
 */
const titleOf = (createdAt: string): string =>
  formatDateCached(createdAt, uiLocaleTag(), MONTH)
    .replace(/\s*г\.$/, "")
    .replace(/^./u, (letter) => letter.toUpperCase());

export function nameOf({ file_name }: Message, tab: ChatMediaTab): string {
  if (tab === "voice") return translate("Голосовое");
  return readableFileName(file_name || "") || (tab === "music" ? translate("Аудио") : translate("Файл"));
}

/** Who sent it, when, and how long or large it is. */
export function detailsOf(row: Message, tab: ChatMediaTab): string {
  const at = formatDateCached(row.created_at, uiLocaleTag(), MOMENT);
  const extent = tab === "voice" ? formatMediaDuration(row.voice_duration) : formatFileSize(row.file_size);
  return [row.sender?.username, at, extent].filter(Boolean).join(" · ");
}
