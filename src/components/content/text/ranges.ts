import { isCustomEmojiUrl, isMarkType, type MarkType } from "@/platform/markup";
import type { MentionSpan, TextEntity } from "@/server/api/records";

/** One formatted stretch of a text; `end` is the first unit after it. */
interface DisplayRange extends Pick<TextEntity, "url" | "pack" | "repaint"> {
  type: MarkType | "custom_emoji" | "mention";
  start: number;
  end: number;
  /** The mentioned person's. */
  id?: string;
}

/** A range with what it holds, or plain text. */
export type TextNode = { start: number; end: number; range?: DisplayRange; children: TextNode[] };

/** Deeper marks are not drawn: there are fewer kinds, but a forged message could nest thousands. */
const DEEPEST = 16;

const isDrawn = ({ type, url }: TextEntity): boolean =>
  isMarkType(type) || (type === "custom_emoji" && isCustomEmojiUrl(url));

export function rangesOf(
  text: string,
  entities: readonly TextEntity[] | null | undefined,
  mentions: readonly MentionSpan[] | null | undefined,
): DisplayRange[] {
  const marks = (entities ?? []).filter(isDrawn).map(({ type, offset, length, url, pack, repaint }) => ({
    type: type as DisplayRange["type"],
    start: offset,
    end: offset + length,
    url,
    pack,
    repaint,
  }));
  const people = (mentions ?? [])
    .filter(({ id }) => id)
    .map(({ offset, length, id }) => ({
      type: "mention" as const,
      start: offset,
      end: offset + length,
      id,
    }));
  return [...marks, ...people].filter(({ start, end }) => start >= 0 && start < text.length && end > start);
}

/**
 * Nests the ranges of a stretch, the longer around the shorter. One that reaches past the end of an earlier one is cut
 * there; the rest of it isn't drawn.
 */
export function nestRanges(
  start: number,
  end: number,
  ranges: readonly DisplayRange[],
  depth = 0,
): TextNode[] {
  const nodes: TextNode[] = [];
  const inside = ranges
    .map((range) => ({ ...range, start: Math.max(range.start, start), end: Math.min(range.end, end) }))
    .filter((range) => range.end > range.start)
    .sort((a, b) => a.start - b.start || b.end - a.end);
  let cursor = start;
  for (let at = 0; at < inside.length && depth < DEEPEST; ) {
    const range = inside[at]!;
    if (range.start > cursor) nodes.push({ start: cursor, end: range.start, children: [] });
    const first = ++at;
    while (inside[at] && inside[at]!.start < range.end) at++;
    const children = nestRanges(range.start, range.end, inside.slice(first, at), depth + 1);
    nodes.push({ start: range.start, end: range.end, range, children });
    cursor = range.end;
  }
  if (end > cursor) nodes.push({ start: cursor, end, children: [] });
  return nodes;
}
