/** Dates and times in words. Feeds write thousands of them: what was written once is kept. */
export {
  cachedDateFormat,
  dayFirstLocale,
  dayKey,
  formatClockTime,
  formatDateCached,
  formatMoment,
  isSameDay,
  LOCALE_BY_LANGUAGE,
  uiLocaleTag,
} from "./formats";
export { lastSeenText } from "./last-seen";
export { useMinute, useToday } from "./passing";
export { formatSendTime } from "./send-time";
