import { EMOJI_CODES } from "./data/codes";

/** The emoji that the service has pictures of: their code points in hexadecimal, joined by "_". */
export const NOTO_EMOJI_CODES: ReadonlySet<string> = new Set(
  EMOJI_CODES.flatMap(([, codes]) => codes.split(" ")),
);

const SELECTOR = "fe0f";

/** The code under which the emoji's files lie, or null; typed texts have the selector U+FE0F, or not, as it comes. */
export function emojiAssetCode(emoji: string): string | null {
  const points = Array.from(emoji, (character) => character.codePointAt(0)!.toString(16));
  const bare = points.filter((point) => point !== SELECTOR);
  const forms = [points, bare, bare.toSpliced(1, 0, SELECTOR)].map((form) => form.join("_"));
  return forms.find((code) => NOTO_EMOJI_CODES.has(code)) ?? null;
}

const ANY = /\p{Extended_Pictographic}|\p{Regional_Indicator}/u;
const PICTURE = "\\p{Extended_Pictographic}(?:\\uFE0F|\\p{Emoji_Modifier})?";

/** A flag, or pictures joined into one. A new object for each use: a global expression remembers where it stopped. */
export const emojiRegex = (): RegExp =>
  new RegExp(`\\p{Regional_Indicator}{2}|${PICTURE}(?:\\u200D${PICTURE})*`, "gu");

export const hasEmoji = (text: string): boolean => ANY.test(text);

const LONGEST = 80;

/** The emoji of a message that consists of a few of them and nothing else: such a message is drawn large. */
export function detectBigEmoji(text: string, most = 3): string[] | null {
  const trimmed = text.trim();
  if (trimmed.length > LONGEST || !hasEmoji(trimmed)) return null;
  const found = trimmed.match(emojiRegex()) ?? [];
  if (found.length === 0 || found.length > most) return null;
  // signs such as "®" are letters to most people
  if (found.some((emoji) => emoji.length === 1 && !emojiAssetCode(emoji))) return null;
  const rest = trimmed.replace(emojiRegex(), "").replaceAll("\uFE0F", "");
  return rest.trim() === "" ? found : null;
}
