/** Letters that nothing joins to a larger sign. */
const SINGLE = /^[\n -\u02ff\u0400-\u0481\u048a-\u052f\u2010-\u2027\uac00-\ud7a3]*$/;

/** Made at its first use: most texts are short or plain enough, and it takes its time and 2 MB. */
let characters: Intl.Segmenter | undefined;

/** As much of a text as fits, in UTF-16 units; what wouldn't fit whole (a flag, a family) stays out. */
export function cutText(text: string, most: number): string {
  if (text.length <= most) return text;
  // one more sign shows whether the last one ends there, and a text may be endless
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
