/*
 * Translates between sent entities and typed marks on the editing side. entitiesToMarkup drops
 * ranges that do not fit, shrinks the others to their words, files them by start and end, and
 * walks the text once, writing marks and noting where each character lands; custom emoji get their
 * new offsets from those notes. toggleMarkInSelection needs no entities: it takes a string with a
 * selection and returns both changed.
 */
import type { TextEntity } from "@/server/api/records";
import { isMarkType, type MarkType, markOf } from "./marks";
import type { CustomEmojiRange } from "./parsing";

export interface EditableMarkup {
  markup: string;
  /** Where the custom emoji stand in `markup`. */
  custom: CustomEmojiRange[];
}

const fits = (text: string, { offset, length }: TextEntity): boolean =>
  offset >= 0 && length > 0 && offset + length <= text.length;

/** Shrinks a range to its words: "** word **" would be read as plain text. */
function withoutOuterBlanks(text: string, entity: TextEntity): TextEntity {
  // Code may begin and end with blanks: "` e `" is read back with both of them.
  if (entity.type === "code" || entity.type === "pre") return entity;
  const words = text.slice(entity.offset, entity.offset + entity.length);
  // For " 3 " at offset 1 this gives offset 2 and length 1. A range of blanks alone ends up with
  // length 0.
  const offset = entity.offset + words.length - words.trimStart().length;
  return { ...entity, offset, length: words.trim().length };
}

/** Writes the marks back, so that a sent text can be edited. */
export function entitiesToMarkup(
  text: string,
  entities: readonly TextEntity[] | null | undefined,
): EditableMarkup {
  const inside = (entities ?? []).filter((entity) => fits(text, entity));
  const opening = new Map<number, TextEntity[]>();
  const closing = new Map<number, TextEntity[]>();
  const note = (places: Map<number, TextEntity[]>, at: number, entity: TextEntity) => {
    const there = places.get(at);
    if (there) there.push(entity);
    else places.set(at, [entity]);
  };
  // The length is checked after the shrinking, as only then do ranges of mere blanks become empty.
  const marked = inside
    .filter(({ type }) => isMarkType(type))
    .map((entity) => withoutOuterBlanks(text, entity))
    .filter(({ length }) => length > 0);
  for (const entity of marked) {
    note(opening, entity.offset, entity);
    note(closing, entity.offset + entity.length, entity);
  }
  // The cast holds because only ranges that passed isMarkType get here.
  const write = (ranges: TextEntity[]) => ranges.map(({ type }) => markOf(type as MarkType)).join("");

  // the inner mark closes first and opens last; sorting keeps equal ones in their order
  const positions: number[] = [];
  let markup = "";
  // Runs one step past the last character, so that marks reaching the end of the text are closed
  // too.
  for (let at = 0; at <= text.length; at++) {
    // Closing comes before opening, so neighbours do not interlock: two bold letters give
    // "**a****b**". The reversal makes equal ranges close in the opposite order of their opening.
    markup += write((closing.get(at) ?? []).reverse().sort((a, b) => a.length - b.length));
    markup += write((opening.get(at) ?? []).sort((a, b) => b.length - a.length));
    // Noted after the marks and before the character, so an emoji's offset points at the emoji and
    // not at a mark before it.
    positions.push(markup.length);
    markup += text[at] ?? "";
  }
  const custom = inside.flatMap(({ type, offset, length, emoji_id, url, repaint }) =>
    type === "custom_emoji" && emoji_id
      ? [{ offset: positions[offset]!, length, emoji_id, url: url ?? "", ...(repaint && { repaint }) }]
      : [],
  );
  return { markup, custom };
}

/**
 * moveRangesWithMark takes half the growth of `value` as the length of one mark, so both sides
 * must change by the same amount.
 */
export interface MarkedSelection {
  value: string;
  start: number;
  end: number;
}

/** Puts a mark around the selected words, or takes it away when it is there. */
export function toggleMarkInSelection(
  value: string,
  selectionStart: number,
  selectionEnd: number,
  type: MarkType,
): MarkedSelection {
  const selected = value.slice(selectionStart, selectionEnd);
  if (selected.trim() === "") return { value, start: selectionStart, end: selectionEnd };
  const start = selectionStart + selected.length - selected.trimStart().length;
  const end = selectionEnd - (selected.length - selected.trimEnd().length);
  const words = value.slice(start, end);
  const mark = markOf(type);
  const n = mark.length;
  const replace = (from: number, to: number, text: string) => value.slice(0, from) + text + value.slice(to);

  // Without Math.max a negative start would make slice count from the end of the text.
  if (value.slice(Math.max(0, start - n), start) === mark && value.startsWith(mark, end)) {
    return { value: replace(start - n, end + n, words), start: start - n, end: end - n };
  }
  // Something must remain between the marks; a lone "**" both starts and ends with the mark.
  if (words.length > 2 * n && words.startsWith(mark) && words.endsWith(mark)) {
    return { value: replace(start, end, words.slice(n, -n)), start, end: end - 2 * n };
  }
  // The selection stays on the bare words, so the same call again meets the first case and takes
  // the marks away.
  return { value: replace(start, end, mark + words + mark), start: start + n, end: end + n };
}
