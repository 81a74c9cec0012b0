import { translate } from "@/platform/i18n";
import { type DateValue, formatClockTime, formatDateCached, isSameDay, uiLocaleTag } from "./formats";

/** When something will go out, in words. */
export function formatSendTime(value: DateValue | Date): string {
  const at = new Date(value);
  const time = formatClockTime(at.getTime());
  const today = new Date();
  // not "24 hours later": days on which the clocks change are shorter or longer
  const tomorrow = new Date(today.getFullYear(), today.getMonth(), today.getDate() + 1);
  if (isSameDay(at.getTime(), today.getTime())) return translate("сегодня в {time}", { time });
  if (isSameDay(at.getTime(), tomorrow.getTime())) return translate("завтра в {time}", { time });
  const isThisYear = at.getFullYear() === today.getFullYear();
  const date = formatDateCached(at.getTime(), uiLocaleTag(), {
    day: "numeric",
    month: "short",
    ...(!isThisYear && { year: "numeric" }),
  });
  return translate("{date} в {time}", { date, time });
}
