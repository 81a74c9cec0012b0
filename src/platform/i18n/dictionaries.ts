import type { Language } from "@/platform/languages";

/** From the Russian source text to its translation. A map, since a nickname may read "constructor". */
type Dictionary = ReadonlyMap<string, string>;

const tables = new Map<Language, Dictionary>([["ru", new Map()]]);
const loads = new Map<Language, Promise<void>>();

export const isLoaded = (language: Language): boolean => tables.has(language);

export const lookUp = (language: Language, key: string): string | undefined => tables.get(language)?.get(key);

/**
 * Makes the language's texts available; resolves when that has ended, well or not. Until then, and after a
 * failure, the source texts show; the next call tries again.
 */
export function loadDictionary(language: Language): Promise<void> {
  if (isLoaded(language)) return Promise.resolve();
  let load = loads.get(language);
  if (!load) {
    const table = language === "en" ? import("./en/index") : import("./ko/index");
    load = table.then(
      (module) => void tables.set(language, module.default),
      () => void loads.delete(language),
    );
    loads.set(language, load);
  }
  return load;
}
