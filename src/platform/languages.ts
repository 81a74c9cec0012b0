export const SUPPORTED_LANGUAGES = ["ru", "en", "ko"] as const;
export type Language = (typeof SUPPORTED_LANGUAGES)[number];
export const LANGUAGE_NAMES: Record<Language, string> = { ru: "Русский", en: "English", ko: "한국어" };

export function isLanguage(value: unknown): value is Language {
  return SUPPORTED_LANGUAGES.includes(value as Language);
}
