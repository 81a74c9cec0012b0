import type { PreviewEmoji } from "@/server/api/records";
import type { KeptMessage } from "./rooms";

const PREVIEW_LENGTH = 200;

type Formatted = Pick<KeptMessage, "content" | "entities">;

const spoilersOf = ({ entities }: Formatted) => (entities ?? []).filter(({ type }) => type === "spoiler");

/** The text, as long as it was, with a box for each letter that a spoiler hides. */
export function maskSpoilers(message: Formatted): string {
  const spoilers = spoilersOf(message);
  if (spoilers.length === 0) return message.content ?? "";
  const letters = (message.content ?? "").split("");
  for (const { offset, length } of spoilers) {
    for (let at = offset; at < offset + length; at++) letters[at] = letters[at]!.replace(/\S/, "░");
  }
  return letters.join("");
}

/** What of a text fits into one line; empty without one. */
export function lineOf(message: Formatted): string {
  const line = maskSpoilers(message).replace(/\s/g, " ").trim().slice(0, PREVIEW_LENGTH);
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
