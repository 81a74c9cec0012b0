import { currentLanguage, type Language } from "@/platform/i18n";
import { russianFormat } from "./russian";

/** A time as the server writes it, or milliseconds since the epoch. */
export type DateValue = string | number;

export const LOCALE_BY_LANGUAGE: Record<Language, string> = { ru: "ru-RU", en: "en-US", ko: "ko-KR" };

/** How dates and numbers are written in the interface's language. */
export const uiLocaleTag = (): string => LOCALE_BY_LANGUAGE[currentLanguage()] ?? LOCALE_BY_LANGUAGE.ru;

/** For dates that begin with the day in every language: in English, they are British. */
export const dayFirstLocale = (): string => (currentLanguage() === "en" ? "en-GB" : uiLocaleTag());

/** Making a format takes longer than drawing a message. */
const formats = new Map<string, Pick<Intl.DateTimeFormat, "format">>();
const texts = new Map<string, string>();
const MOST_TEXTS = 5000;

function formatOf(locale: string, options: Intl.DateTimeFormatOptions, kind: string) {
  const key = `${kind}|${locale}`;
  let format = formats.get(key) ?? (locale === LOCALE_BY_LANGUAGE.ru ? russianFormat(options) : undefined);
  if (!format) {
    try {
      format = new Intl.DateTimeFormat(locale, options);
    } catch {
      format = new Intl.DateTimeFormat(undefined, options);
    }
    formats.set(key, format);
  }
  return format;
}

/** `kind` names the options: one set of them, one kind. An invalid date gives an empty text. */
export function cachedDateFormat(
  locale: string,
  options: Intl.DateTimeFormatOptions,
  kind: string,
  value: DateValue,
): string {
  const key = `${kind}|${locale}|${value}`;
  let text = texts.get(key);
  if (text === undefined) {
    const date = new Date(value);
    text = Number.isNaN(date.getTime()) ? "" : formatOf(locale, options, kind).format(date);
    if (texts.size > MOST_TEXTS) texts.clear();
    texts.set(key, text);
  }
  return text;
}

/** "08:00" where a day has 24 hours, "8:00 PM" where it has twice twelve. */
export const formatClockTime = (value: DateValue, locale = uiLocaleTag()): string =>
  cachedDateFormat(
    locale,
    { hour: locale === LOCALE_BY_LANGUAGE.ru ? "2-digit" : "numeric", minute: "2-digit" },
    "t",
    value,
  );

export const formatDateCached = (
  value: DateValue,
  locale: string,
  options: Intl.DateTimeFormatOptions,
): string => cachedDateFormat(locale, options, `d${JSON.stringify(options)}`, value);

/** The whole moment, for where only hours and minutes stand. */
export const formatMoment = (value: DateValue): string =>
  formatDateCached(value, uiLocaleTag(), { dateStyle: "long", timeStyle: "short" });

/** Equal for times of one local day, higher for later days. Never shown. */
export function dayKey(value: DateValue): number {
  const date = new Date(value);
  return date.getFullYear() * 10_000 + date.getMonth() * 100 + date.getDate();
}

export const isSameDay = (a: DateValue, b: DateValue): boolean => dayKey(a) === dayKey(b);
