import { cachedDateFormat, formatClockTime, uiLocaleTag } from "@/platform/dates";
import { translate } from "@/platform/i18n";
import type { Chat } from "@/server/api/records";

/** When something last happened in the chat: today the time, then "yesterday", then the date. */
export function activityTime(chat: Chat, now = new Date()): string {
  const at = new Date(chat.last_message_at || chat.last_message?.created_at || chat.updated_at || "");
  if (Number.isNaN(at.getTime())) return "";
  const midnight = new Date(now.getFullYear(), now.getMonth(), now.getDate());
  if (at >= midnight) return formatClockTime(at.getTime());
  // the day before may be an hour shorter or longer
  const yesterday = new Date(now.getFullYear(), now.getMonth(), now.getDate() - 1);
  if (at >= yesterday) return translate("вчера");
  return cachedDateFormat(uiLocaleTag(), { day: "2-digit", month: "2-digit" }, "dm", at.getTime());
}
