import type { ReactNode } from "react";
import { AnimatedEmoji } from "./AnimatedEmoji";
import { emojiAssetCode, emojiRegex, hasEmoji } from "./matching";

/** A text with pictures in place of its emoji; `prefix` keeps the keys of several texts in one row apart. */
export function renderInlineEmoji(text: string, prefix: string): ReactNode {
  if (!hasEmoji(text)) return text;
  const pieces: ReactNode[] = [];
  let end = 0;
  for (const { 0: emoji, index } of text.matchAll(emojiRegex())) {
    if (!emojiAssetCode(emoji)) continue;
    if (index > end) pieces.push(text.slice(end, index));
    pieces.push(<AnimatedEmoji key={`${prefix}e${index}`} emoji={emoji} inline tapToPlay />);
    end = index + emoji.length;
  }
  if (pieces.length === 0) return text;
  if (end < text.length) pieces.push(text.slice(end));
  return pieces;
}
