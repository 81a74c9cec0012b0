import type { PreviewEmoji } from "@/server/api/records";
import type { KeptMessage } from "./rooms";
import { scramble } from "./scramble";

const PREVIEW_LENGTH = 200;

type Formatted = Pick<KeptMessage, "content" | "entities">;

const spoilersOf = ({ entities }: Formatted) => (entities ?? []).filter(({ type }) => type === "spoiler");

/**
 * The text, as long as it was, without what its formatting hides: shuffled words, and a box for each letter under a
 * spoiler. Spoilers come last, since shuffled letters under one would still give the word away.
 */
export function maskHidden(message: Formatted): string {
  const content = message.content ?? "";
  let masked = content;
  const rewrite = (offset: number, length: number, piece: string) => {
    masked = masked.slice(0, offset) + piece + masked.slice(offset + length);
  };
  for (const { type, offset, length } of message.entities ?? []) {
    if (type === "scramble")
      rewrite(offset, length, scramble(content.slice(offset, offset + length), content));
  }
  for (const { offset, length } of spoilersOf(message)) {
    rewrite(offset, length, masked.slice(offset, offset + length).replace(/\S/g, "░"));
  }
  return masked;
}

/** What of a text fits into one line; empty without one. */
export function lineOf(message: Formatted): string {
  const line = maskHidden(message).replace(/\s/g, " ").trim().slice(0, PREVIEW_LENGTH);
  return line.replace(/[\uD800-\uDBFF]$/, ""); // half an emoji
}

/** Where custom emoji stand in that line, which begins at the first letter and ends early. */
export function emojiInLine(message: Formatted, line: string): PreviewEmoji[] {
  const content = message.content ?? "";
  const start = content.length - content.trimStart().length;
  const isHidden = (at: number) =>
    spoilersOf(message).some(({ offset, length }) => at >= offset && at < offset + length);
  return (message.entities ?? []).flatMap(({ type, offset, length, url, repaint }) =>
    type === "custom_emoji" && offset >= start && offset - start + length <= line.length && !isHidden(offset)
      ? [{ offset: offset - start, length, url: String(url), ...(repaint === true && { repaint }) }]
      : [],
  );
}
