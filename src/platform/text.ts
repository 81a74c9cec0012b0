/** Letters that never join with their neighbours into one character, as the parts of an emoji do. */
const SINGLE = /^[\n -\u02ff\u0400-\u0481\u048a-\u052f\u2010-\u2027\uac00-\ud7a3]*$/;

/** Made at its first use, which takes time and 2 MB: most texts are short or plain and don't need it. */
let characters: Intl.Segmenter | undefined;

/**
 * The beginning of a text, at most `most` UTF-16 units long. Never cuts through a character of several units, such as a
 * flag.
 */
export function cutText(text: string, most: number): string {
  if (text.length <= most) return text;
  // two more units show whether the last character ends there; the rest isn't looked at, since it may be very long
  const start = text.slice(0, most + 2);
  if (SINGLE.test(start)) return text.slice(0, most);
  characters ??= new Intl.Segmenter(undefined, { granularity: "grapheme" });
  let end = 0;
  for (const { index, segment } of characters.segment(start)) {
    if (index + segment.length > most) break;
    end = index + segment.length;
  }
  return text.slice(0, end);
}
