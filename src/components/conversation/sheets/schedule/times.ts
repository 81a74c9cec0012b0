import { formatSendTime } from "@/platform/dates";
import { translate } from "@/platform/i18n";

const MINUTE_MS = 60_000;
const HOUR_MS = 60 * MINUTE_MS;
/** The server takes nothing later. */
const ONE_YEAR_MS = 365 * 24 * HOUR_MS;
/** The time must still lie ahead when the request reaches the server. */
const SHORTEST_NOTICE_MS = 30_000;

const twoDigits = (value: number): string => String(value).padStart(2, "0");

/** What a date field and a time field hold, as the user's day and time. */
export const dateInputValue = (at: Date): string =>
  `${String(at.getFullYear()).padStart(4, "0")}-${twoDigits(at.getMonth() + 1)}-${twoDigits(at.getDate())}`;
export const timeInputValue = (at: Date): string =>
  `${twoDigits(at.getHours())}:${twoDigits(at.getMinutes())}`;

/** The local time that both fields name; null when they don't. */
export function readFields(date: string, time: string): Date | null {
  const at = new Date(`${date}T${time || "00:00"}`);
  return date && !Number.isNaN(at.getTime()) ? at : null;
}

export function canSendAt(at: Date | null, now = Date.now()): boolean {
  const ahead = (at?.getTime() ?? 0) - now;
  return ahead > SHORTEST_NOTICE_MS && ahead < ONE_YEAR_MS;
}

interface Preset {
  label: string;
  at: Date;
}

/** By the calendar, not by hours: when the clocks change a day has another length. */
const dayAt = (now: Date, days: number, hour: number): Date =>
  new Date(now.getFullYear(), now.getMonth(), now.getDate() + days, hour);

export function presetsAt(now: Date): Preset[] {
  const inAnHour = new Date(now.getTime() + HOUR_MS);
  inAnHour.setSeconds(0, 0);
  const evening = dayAt(now, 0, 20);
  const times = [
    ...(evening.getTime() - now.getTime() > 30 * MINUTE_MS ? [evening] : []),
    dayAt(now, 1, 9),
    dayAt(now, 1, 20),
  ];
  return [
    { label: translate("Через час"), at: inAnHour },
    ...times.map((at) => ({ label: formatSendTime(at), at })),
  ];
}

export const inAnHour = (): Date => new Date(Date.now() + HOUR_MS);
