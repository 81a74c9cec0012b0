import type { Language } from "@/platform/i18n";

const ADDRESSES = /https?:\/\/\S+|@\w+/g;
/** Of two that are as frequent the first one counts. */
const SCRIPTS: ReadonlyArray<[Language, RegExp]> = [
  ["ko", /[\uac00-\ud7a3\u1100-\u11ff\u3130-\u318f]/g],
  ["ru", /[\u0400-\u04ff]/g],
  ["en", /[A-Za-z]/g],
];

/** The language that a text's letters speak for; none without letters. */
export function guessScriptLanguage(text: string): Language | "" {
  const words = text.replace(ADDRESSES, " ");
  let guess: Language | "" = "";
  let most = 0;
  for (const [language, letters] of SCRIPTS) {
    const count = words.match(letters)?.length ?? 0;
    if (count <= most) continue;
    guess = language;
    most = count;
  }
  return guess;
}
