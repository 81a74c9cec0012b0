/**
 * One list yields both the type and the runtime check, so a language added here reaches both.
 */
export const SUPPORTED_LANGUAGES = ["ru", "en", "ko"] as const;
export type Language = (typeof SUPPORTED_LANGUAGES)[number];

export function isLanguage(value: unknown): value is Language {
  return SUPPORTED_LANGUAGES.includes(value as Language);
}
