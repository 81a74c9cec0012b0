import type { CustomEmojiEntry, StickerIndexEntry } from "./indexes";
import { readStickerUses } from "./usage";

const MOST_HITS = 24;

/** One form for stored keywords and typed words: case, "ё", spaces and signs don't matter. */
export const normalizeKeyword = (text: string): string =>
  text
    .toLowerCase()
    .replaceAll("ё", "е") // not shown
    .replace(/[^\p{L}\p{N}\p{Extended_Pictographic}]/gu, "");

/** At most one character too many, missing or different. */
function isOneEditApart(one: string, other: string): boolean {
  const [short, long] = one.length <= other.length ? [one, other] : [other, one];
  if (long.length - short.length > 1) return false;
  let same = 0;
  while (same < short.length && short[same] === long[same]) same++;
  const rest = long.slice(same + 1);
  return rest === short.slice(long.length === short.length ? same + 1 : same);
}

const hasPictograph = (text: string): boolean => /\p{Extended_Pictographic}/u.test(text);

/** Whether a typed word means this keyword; both normalised. */
function keywordMatches(keyword: string, query: string): boolean {
  if (!keyword || !query) return false;
  if (keyword === query) return true;
  const shorter = Math.min(keyword.length, query.length);
  const isNear =
    (shorter >= 3 && (keyword.startsWith(query) || query.startsWith(keyword))) ||
    (shorter >= 4 &&
      (isOneEditApart(keyword, query) ||
        isOneEditApart(keyword.slice(0, query.length), query) ||
        isOneEditApart(keyword, query.slice(0, keyword.length))));
  // last, since it costs more than the comparisons before
  return isNear && !hasPictograph(keyword) && !hasPictograph(query);
}

const normalizedEmoji = new Map<string, string>();

/** Remembered: there are few different emoji, and every typed letter compares with all. */
function normalizeEmoji(emoji: string): string {
  let known = normalizedEmoji.get(emoji);
  if (known === undefined) {
    known = normalizeKeyword(emoji);
    normalizedEmoji.set(emoji, known);
  }
  return known;
}

/** The stickers that a typed word or emoji asks for: those that the user sends most come first. */
export function searchStickers(
  index: readonly StickerIndexEntry[],
  text: string,
  limit = MOST_HITS,
): StickerIndexEntry[] {
  const query = normalizeKeyword(text);
  if (!query) return [];
  const uses = readStickerUses();
  const hits = [];
  for (const entry of index) {
    const isMeant = entry.emoji !== undefined && normalizeEmoji(entry.emoji) === query;
    if (!isMeant && !keywordMatches(entry.keyword, query)) continue;
    const isExact = isMeant || entry.keyword === query;
    const isBeginning = entry.keyword.startsWith(query) || (entry.keyword && query.startsWith(entry.keyword));
    hits.push({ entry, uses: uses[entry.id] ?? 0, closeness: isExact ? 3 : isBeginning ? 2 : 1 });
  }
  return hits
    .sort((a, b) => b.uses - a.uses || b.closeness - a.closeness)
    .slice(0, limit)
    .map(({ entry }) => entry);
}

const stripVariationSelectors = (emoji: string): string => emoji.replace(/[\uFE0E\uFE0F]/g, "");

/** The custom emoji that stand for a standard one. */
export function customEmojiFor(
  index: readonly CustomEmojiEntry[],
  emoji: string,
  limit = MOST_HITS,
): CustomEmojiEntry[] {
  const wanted = stripVariationSelectors(emoji);
  return index.filter((entry) => stripVariationSelectors(entry.emoji) === wanted).slice(0, limit);
}

const PICTOGRAPH = "\\p{Extended_Pictographic}[\\uFE0E\\uFE0F]?\\p{Emoji_Modifier}?";
const TRAILING_EMOJI = new RegExp(
  `(?:\\p{RI}{2}|[#*0-9]\\uFE0F?\\u20E3|${PICTOGRAPH}(?:\\u200D${PICTOGRAPH})*)$`,
  "u",
);

/** The emoji at the very end of a text, if it ends in one. */
export const trailingEmoji = (text: string): string | undefined => TRAILING_EMOJI.exec(text)?.[0];

/** The word at the very end of a text; empty behind a space. */
export const lastWord = (text: string): string => text.split(/\s/).at(-1) ?? "";
