/*
 * Turns the end of a ban into day, month and time in the interface's language; without an end, or
 * with an empty one, it gives a translated word instead.
 */
import { cachedDateFormat, uiLocaleTag } from "@/platform/dates";
import { translate } from "@/platform/i18n";

const FORMAT: Intl.DateTimeFormatOptions = {
  day: "numeric",
  month: "long",
  hour: "2-digit",
  minute: "2-digit",
};

/** When a ban from the Wall ends. */
export const formatBanDate = (until: string | null | undefined): string =>
  until ? cachedDateFormat(uiLocaleTag(), FORMAT, "ban", until) : translate("навсегда");
