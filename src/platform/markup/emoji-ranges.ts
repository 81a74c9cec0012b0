import type { MarkedSelection } from "./editing";
import type { CustomEmojiRange } from "./parsing";

interface Piece {
  offset: number;
  length: number;
}

const touches = (range: Piece, { offset, length }: Piece): boolean =>
  range.offset < offset + length && range.offset + range.length > offset;

/** Which piece of the old text an edit has replaced. The caret stands behind the inserted text. */
function findEdit(before: string, after: string, caret?: number): Piece {
  const tail = after.slice(caret);
  const isAtCaret = caret !== undefined && before.endsWith(tail);
  const growth = after.length - before.length;
  let end = isAtCaret ? before.length - tail.length : before.length;
  // in a row of equal letters, "aa" to "aaa", only the caret tells which one is new
  const most = Math.min(end, isAtCaret ? caret : after.length);
  let from = 0;
  while (from < most && before[from] === after[from]) from += 1;
  while (!isAtCaret && Math.min(end, end + growth) > from && before[end - 1] === after[end + growth - 1]) {
    end -= 1;
  }
  return { offset: from, length: end - from };
}

/** Keeps custom emoji on their characters while the text around them changes; an edited one becomes plain. */
export function moveRanges(
  ranges: readonly CustomEmojiRange[],
  before: string,
  after: string,
  caret?: number,
): readonly CustomEmojiRange[] {
  if (ranges.length === 0 || before === after) return ranges;
  return replaceInRanges(ranges, findEdit(before, after, caret), after.length - before.length);
}

/** The same for a known edit, after which the text is longer by `growth`. */
function replaceInRanges(
  ranges: readonly CustomEmojiRange[],
  edit: Piece,
  growth: number,
): readonly CustomEmojiRange[] {
  return ranges
    .filter((range) => !touches(range, edit))
    .map((range) =>
      range.offset >= edit.offset + edit.length ? { ...range, offset: range.offset + growth } : range,
    );
}

export interface InsertedEmoji {
  id: string;
  url: string;
  /** Takes the colour of the text. */
  repaint?: boolean;
}

/** The ranges after `text` has taken the place of a selection. */
export function insertIntoRanges(
  ranges: readonly CustomEmojiRange[],
  selection: { start: number; end: number },
  text: string,
  custom?: InsertedEmoji,
): readonly CustomEmojiRange[] {
  const { start, end } = selection;
  const moved = replaceInRanges(ranges, { offset: start, length: end - start }, text.length - (end - start));
  return custom ? [...moved, toRange(start, text.length, custom)] : moved;
}

/** The ranges after a mark came to both sides of the selected words, or went from them. */
export function moveRangesWithMark(
  ranges: readonly CustomEmojiRange[],
  before: string,
  marked: MarkedSelection,
): readonly CustomEmojiRange[] {
  const growth = (marked.value.length - before.length) / 2;
  const start = marked.start - growth;
  const end = marked.end - growth;
  return ranges.map((range) => {
    const sides = range.offset >= end ? 2 : range.offset >= start ? 1 : 0;
    return { ...range, offset: range.offset + sides * growth };
  });
}

/** Marks characters that stand in the text as a custom emoji. */
export const coverRange = (
  ranges: readonly CustomEmojiRange[],
  place: Piece,
  custom: InsertedEmoji,
): readonly CustomEmojiRange[] => [
  ...ranges.filter((range) => !touches(range, place)),
  toRange(place.offset, place.length, custom),
];

const toRange = (offset: number, length: number, { id, url, repaint }: InsertedEmoji): CustomEmojiRange => ({
  offset,
  length,
  emoji_id: id,
  url,
  ...(repaint && { repaint }),
});

/** The ranges of a text without the blanks around it. */
export function trimmedEmojiRanges(text: string, ranges: readonly CustomEmojiRange[]): CustomEmojiRange[] {
  const blanks = text.length - text.trimStart().length;
  const { length } = text.trim();
  return ranges
    .map((range) => ({ ...range, offset: range.offset - blanks }))
    .filter((range) => range.offset >= 0 && range.offset + range.length <= length);
}
