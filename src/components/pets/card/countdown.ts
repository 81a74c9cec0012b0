import { translate } from "@/platform/i18n";

const MINUTE_MS = 60_000;
const HOUR_MS = 60 * MINUTE_MS;

/** In how long one may care again; empty when that time has come or isn't known. */
export function formatNextCare(nextCareAt: string | null | undefined, now = Date.now()): string {
  const left = nextCareAt ? Date.parse(nextCareAt) - now : 0;
  if (!(left > 0)) return "";
  if (left >= HOUR_MS) return translate("через {n} ч", { n: Math.floor(left / HOUR_MS) });
  return translate("через {n} мин", { n: Math.max(1, Math.round(left / MINUTE_MS)) });
}
