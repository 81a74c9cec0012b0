/** What a text can be translated from and into, each language by its own name. */
// not translated: the names
export const TRANSLATE_LANGUAGES = [
  { code: "ru", name: "Русский" },
  { code: "en", name: "English" },
  { code: "ko", name: "한국어" },
  { code: "uk", name: "Українська" },
  { code: "be", name: "Беларуская" },
  { code: "kk", name: "Қазақша" },
  { code: "uz", name: "Oʻzbekcha" },
  { code: "az", name: "Azərbaycanca" },
  { code: "hy", name: "Հայերեն" },
  { code: "ka", name: "ქართული" },
  { code: "de", name: "Deutsch" },
  { code: "fr", name: "Français" },
  { code: "es", name: "Español" },
  { code: "it", name: "Italiano" },
  { code: "pt", name: "Português" },
  { code: "pl", name: "Polski" },
  { code: "cs", name: "Čeština" },
  { code: "nl", name: "Nederlands" },
  { code: "sv", name: "Svenska" },
  { code: "fi", name: "Suomi" },
  { code: "ro", name: "Română" },
  { code: "hu", name: "Magyar" },
  { code: "el", name: "Ελληνικά" },
  { code: "bg", name: "Български" },
  { code: "sr", name: "Српски" },
  { code: "tr", name: "Türkçe" },
  { code: "ar", name: "العربية" },
  { code: "he", name: "עברית" },
  { code: "fa", name: "فارسی" },
  { code: "hi", name: "हिन्दी" },
  { code: "zh", name: "中文" },
  { code: "ja", name: "日本語" },
  { code: "th", name: "ไทย" },
  { code: "vi", name: "Tiếng Việt" },
  { code: "id", name: "Bahasa Indonesia" },
] as const;

export const isOffered = (code: string | null): code is string =>
  TRANSLATE_LANGUAGES.some((language) => language.code === code);

/** The server may recognise more languages than are offered: those go by the browser's name, or by their code. */
export function languageName(code: string): string {
  const offered = TRANSLATE_LANGUAGES.find((language) => language.code === code);
  if (offered) return offered.name;
  try {
    return new Intl.DisplayNames([code], { type: "language" }).of(code) ?? code;
  } catch {
    return code;
  }
}
