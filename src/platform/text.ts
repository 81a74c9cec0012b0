const characters = new Intl.Segmenter(undefined, { granularity: "grapheme" });

/** As much of a text as fits, in UTF-16 units; what wouldn't fit whole (a flag, a family) stays out. */
export function cutText(text: string, most: number): string {
  if (text.length <= most) return text;
  let end = 0;
  for (const { index, segment } of characters.segment(text)) {
    if (index + segment.length > most) break;
    end = index + segment.length;
  }
  return text.slice(0, end);
}
