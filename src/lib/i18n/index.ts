// Placeholder until the runtime is built: the door's names and types stand.
import type { ProfileRecord } from "@/lib/api/records";
import type { Language } from "./languages";

export { isLanguage, LANGUAGE_NAMES, type Language, SUPPORTED_LANGUAGES } from "./languages";
/**
 * Keys are slot names without the braces; numbers are written by `String`, without digit grouping.
 */
export type TextValues = Record<string, string | number>;

export const currentLanguage = (): Language => "ru";
/**
 * A slot that `values` doesn't fill stays as written: with { n: 3 }, "{n} of {m}" gives "3 of
 * {m}". `hasOwn` keeps a slot such as {toString} from picking up an inherited member, and the
 * replacer function inserts a value with "$&" in it literally.
 */
export const translate = (text: string, values?: TextValues): string =>
  text.replace(/\{(\w+)\}/g, (slot, name) =>
    values && Object.hasOwn(values, name) ? String(values[name]) : slot,
  );
export const translateInContext = (_context: string, text: string, values?: TextValues): string =>
  translate(text, values);
export const plural = (n: number, _one: string, _few: string, many: string): string =>
  many.replaceAll("{n}", String(n));
/** Re-renders its screen when the language changes, and gives `translate`. */
export const useT = (): typeof translate => translate;
export const loadDictionary = async (_language: Language): Promise<void> => {};
export const setLanguage = (_language: Language): void => {};
export const adoptProfileLanguage = (
  _profile: Pick<ProfileRecord, "language"> | null | undefined,
): void => {};
