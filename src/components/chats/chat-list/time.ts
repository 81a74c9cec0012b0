import { currentLanguage, type Language, translate } from "@/platform/i18n";
import type { Chat } from "@/server/api/records";

const LOCALES: Record<Language, string> = { ru: "ru-RU", en: "en-US", ko: "ko-KR" };

const formats = new Map<string, Intl.DateTimeFormat>();

/** Making a format takes longer than drawing a row. */
function format(at: Date, kind: "time" | "date"): string {
  const locale = LOCALES[currentLanguage()];
  const key = `${locale} ${kind}`;
  let made = formats.get(key);
  if (!made) {
    const fields: Intl.DateTimeFormatOptions =
      kind === "time" ? { hour: "2-digit", minute: "2-digit" } : { day: "2-digit", month: "2-digit" };
    made = new Intl.DateTimeFormat(locale, fields);
    formats.set(key, made);
  }
  return made.format(at);
}

/** When something last happened in the chat: today the time, then "yesterday", then the date. */
export function activityTime(chat: Chat, now = new Date()): string {
  const at = new Date(chat.last_message_at || chat.last_message?.created_at || chat.updated_at || "");
  if (Number.isNaN(at.getTime())) return "";
  const midnight = new Date(now.getFullYear(), now.getMonth(), now.getDate());
  if (at >= midnight) return format(at, "time");
  // the day before may be an hour shorter or longer
  const yesterday = new Date(now.getFullYear(), now.getMonth(), now.getDate() - 1);
  return at >= yesterday ? translate("вчера") : format(at, "date");
}

export function msUntilMidnight(now = new Date()): number {
  return new Date(now.getFullYear(), now.getMonth(), now.getDate() + 1).getTime() - now.getTime();
}
