import { formatClockTime, formatDateCached, uiLocaleTag } from "@/platform/dates";
import { translate } from "@/platform/i18n";
import type { DeviceSession } from "@/server/api/records";

const PARTS = " · ";

/** Each part of a device's name is a text of its own: "Windows · приложение". */
export const deviceLabel = ({ name, platform }: Pick<DeviceSession, "name" | "platform">): string =>
  (name || platform)
    .split(PARTS)
    .map((part) => translate(part))
    .join(PARTS);

const MINUTE_MS = 60_000;
const HOUR = 60;
const DAY = 24 * HOUR;

/** The unit is chosen before the number is rounded: "60 мин назад" comes before "1 ч назад". */
export function formatLastSeen(lastSeen: string, now = Date.now()): string {
  const minutes = (now - new Date(lastSeen).getTime()) / MINUTE_MS;
  if (minutes < 2) return translate("только что");
  if (minutes < HOUR) return translate("{n} мин назад", { n: Math.round(minutes) });
  if (minutes < DAY) return translate("{n} ч назад", { n: Math.round(minutes / HOUR) });
  const day = formatDateCached(lastSeen, uiLocaleTag(), { day: "numeric", month: "short" });
  return `${day} ${formatClockTime(lastSeen)}`;
}
