import type { TextEntity } from "@/server/api/records";
import { ADDRESS } from "./addresses";
import { MARKS } from "./marks";

export interface MarkupResult {
  text: string;
  entities: TextEntity[];
}

/** A custom emoji in a text that is being written. */
export interface CustomEmojiRange {
  offset: number;
  length: number;
  emoji_id: string;
  url: string;
  /** Takes the colour of the text. */
  repaint?: boolean;
}

/** Underscores and the like belong to an address: nothing in it is a mark. */
const ADDRESS_HERE = new RegExp(ADDRESS, "iy");
const WHITE_SPACE = /\s/;

const addressAt = (text: string, at: number): string => {
  if (at > 0 && !WHITE_SPACE.test(text[at - 1]!)) return "";
  ADDRESS_HERE.lastIndex = at;
  return ADDRESS_HERE.exec(text)?.[0] ?? "";
};

const withoutOuterLines = (text: string): string => text.replace(/^\n/, "").replace(/\n$/, "");

const isSign = (character: string | undefined): boolean =>
  character !== undefined && !WHITE_SPACE.test(character);

/**
 * Where the mark that begins before `start` ends; -1 if it is no mark. It must touch the words on both sides: "2 ** 3
 * ** 2" and "a || b" stay as they are.
 */
function endOfMark(source: string, mark: string, start: number, isCode: boolean): number {
  if (isCode) return source.indexOf(mark, start);
  if (!isSign(source[start])) return -1;
  let end = source.indexOf(mark, start);
  while (end > start && !isSign(source[end - 1])) end = source.indexOf(mark, end + 1);
  return end;
}

/** Reads the marks of a text. A mark ends at its next occurrence: none lies inside itself, none is escaped. */
export function parseMarkup(source: string): MarkupResult {
  const entities: TextEntity[] = [];
  /** Marks for which the rest of the text holds no end: they aren't searched for again. */
  const endless = new Set<string>();
  let text = "";
  let at = 0;
  while (at < source.length) {
    const address = addressAt(source, at);
    if (address) {
      text += address;
      at += address.length;
      continue;
    }
    const row = MARKS.find(([mark]) => source.startsWith(mark, at));
    const start = at + (row?.[0].length ?? 0);
    const isCode = row?.[1] === "code" || row?.[1] === "pre";
    const end = row && !endless.has(row[0]) ? endOfMark(source, row[0], start, isCode) : -1;
    if (row && end < 0 && isSign(source[start])) endless.add(row[0]);
    const content = end > start ? source.slice(start, end) : "";
    if (!row || content.trim() === "") {
      text += source[at];
      at++;
      continue;
    }
    const [mark, type] = row;
    const inner = isCode ? { text: withoutOuterLines(content), entities: [] } : parseMarkup(content);
    const offset = text.length;
    if (inner.text) entities.push({ type, offset, length: inner.text.length });
    for (const entity of inner.entities) entities.push({ ...entity, offset: entity.offset + offset });
    text += inner.text;
    at = end + mark.length;
  }
  return { text, entities };
}

const MAX_CUSTOM_EMOJI = 4096;

/** The ranges that lie in the text and don't touch an earlier one, in text order. */
function keptRanges(text: string, ranges: readonly CustomEmojiRange[]): CustomEmojiRange[] {
  let end = 0;
  return [...ranges]
    .sort((a, b) => a.offset - b.offset)
    .filter(({ offset, length }) => {
      const isKept = length > 0 && offset >= end && offset + length <= text.length;
      if (isKept) end = offset + length;
      return isKept;
    })
    .slice(0, MAX_CUSTOM_EMOJI);
}

/** A character for private use that the text doesn't contain: pasted logos and icon fonts contain some. */
function freeCharacter(text: string): string {
  let code = 0xe000;
  while (text.includes(String.fromCharCode(code))) code++;
  return String.fromCharCode(code);
}

/** Reads the marks of a text with custom emoji. Characters of an emoji are never taken for a mark. */
export function parseMarkupKeepingEntities(
  source: string,
  ranges: readonly CustomEmojiRange[],
): MarkupResult {
  const emoji = keptRanges(source, ranges);
  if (emoji.length === 0) return parseMarkup(source);

  // one placeholder character stands for each emoji while the marks are read; their order tells them apart
  const stand = freeCharacter(source);
  let work = "";
  let end = 0;
  for (const { offset, length } of emoji) {
    work += source.slice(end, offset) + stand;
    end = offset + length;
  }
  const parsed = parseMarkup(work + source.slice(end));

  const customEmoji: TextEntity[] = [];
  const positions: number[] = [];
  let text = "";
  for (const character of parsed.text.split("")) {
    positions.push(text.length);
    const range = character === stand ? emoji[customEmoji.length] : undefined;
    if (range) {
      const { length, emoji_id, url, repaint } = range;
      customEmoji.push({
        type: "custom_emoji",
        offset: text.length,
        length,
        emoji_id,
        url,
        ...(repaint && { repaint }),
      });
    }
    text += range ? source.slice(range.offset, range.offset + range.length) : character;
  }
  positions.push(text.length);

  const marks = parsed.entities.map((entity) => {
    const offset = positions[entity.offset]!;
    return { ...entity, offset, length: positions[entity.offset + entity.length]! - offset };
  });
  return { text, entities: [...marks, ...customEmoji] };
}
