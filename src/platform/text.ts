/** Made at its first use: most texts are short enough, and it takes its time. */
let characters: Intl.Segmenter | undefined;

/** As much of a text as fits, in UTF-16 units; what wouldn't fit whole (a flag, a family) stays out. */
export function cutText(text: string, most: number): string {
  if (text.length <= most) return text;
  characters ??= new Intl.Segmenter(undefined, { granularity: "grapheme" });
  let end = 0;
  // one more sign shows whether the last one ends there, and a text may be endless
  for (const { index, segment } of characters.segment(text.slice(0, most + 2))) {
    if (index + segment.length > most) break;
    end = index + segment.length;
  }
  return text.slice(0, end);
}
