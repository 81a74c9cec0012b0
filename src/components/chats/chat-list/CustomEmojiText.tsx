import type { ReactNode } from "react";
import { CustomEmoji } from "@/components/stickers/animated";
import type { PreviewEmoji } from "@/server/api/records";

/** The pieces of a text in order; ranges that overlap another or leave the text stay text. */
export function splitEmoji(text: string, emoji: readonly PreviewEmoji[]): Array<string | PreviewEmoji> {
  const pieces: Array<string | PreviewEmoji> = [];
  let end = 0;
  for (const range of [...emoji].sort((a, b) => a.offset - b.offset)) {
    if (range.offset < end || range.length <= 0 || range.offset + range.length > text.length) continue;
    if (range.offset > end) pieces.push(text.slice(end, range.offset));
    pieces.push(range);
    end = range.offset + range.length;
  }
  if (end < text.length) pieces.push(text.slice(end));
  return pieces;
}

/** A line of text with the custom emoji that stand in it. */
export function CustomEmojiText({
  text = "",
  emoji,
}: {
  text?: string;
  emoji?: readonly PreviewEmoji[];
}): ReactNode {
  if (!emoji?.length) return text;
  return splitEmoji(text, emoji).map((piece, at) =>
    typeof piece === "string" ? (
      piece
    ) : (
      <CustomEmoji
        key={at}
        url={piece.url}
        alt={text.slice(piece.offset, piece.offset + piece.length)}
        repaint={piece.repaint}
        loop={false}
        className="inline-block size-[1.25em] align-[-0.25em]"
      />
    ),
  );
}
