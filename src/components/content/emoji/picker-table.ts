import { EMOJI_CODES } from "./data/codes";
import { EMOJI_WORDS } from "./data/words";
import type { NotoPickerGroup, NotoPickerRow } from "./picker";

const TONE = /_1f3f([b-f])/g;
/** Light to dark in Russian, English and Korean, as Unicode names them. */
// not shown: search words
const TONE_NAMES: Record<string, readonly [string, string, string]> = {
  b: ["очень светлый тон кожи", "light skin tone", "하얀 피부"],
  c: ["светлый тон кожи", "medium-light skin tone", "연한 갈색 피부"],
  d: ["средний тон кожи", "medium skin tone", "갈색 피부"],
  e: ["темный тон кожи", "medium-dark skin tone", "진한 갈색 피부"],
  f: ["очень темный тон кожи", "dark skin tone", "검은색 피부"],
};

/** The words of an emoji in another skin tone name the tone after the name. */
function rowOf(code: string, line: string): NotoPickerRow {
  const tones = [...code.matchAll(TONE)].map(([, tone]) => TONE_NAMES[tone!]!);
  const languages = line.split("|");
  const wordsIn = (language: 0 | 1 | 2) => {
    const [name, keywords] = languages[language]!.split(";");
    const tone = tones.map((names) => names[language]).join(", ");
    return `${name}${tone && `: ${tone}`} ${keywords}`.trim();
  };
  return [code, wordsIn(0), wordsIn(1), wordsIn(2)];
}

const lines = EMOJI_WORDS.trim().split("\n");
let at = -1;

/** Every emoji that has pictures, with its words. */
export const NOTO_PICKER: readonly NotoPickerGroup[] = EMOJI_CODES.map(([group, codes]) => ({
  group,
  items: codes.split(" ").map((code) => {
    // variants follow the emoji that they vary
    if (code.search(TONE) < 0) at++;
    return rowOf(code, lines[at]!);
  }),
}));
