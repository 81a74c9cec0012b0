import "./mirror.css";
import { type ReactNode, type RefObject, useLayoutEffect, useRef } from "react";
import { CustomEmoji } from "@/components/stickers/animated";
import { listen } from "@/platform/cleanup";
import type { CustomEmojiRange } from "@/platform/markup";

/** All that decides where a letter stands in the field. */
const COPIED = [
  ...[
    "font-family",
    "font-size",
    "font-weight",
    "font-style",
    "line-height",
    "letter-spacing",
    "word-spacing",
  ],
  ...["text-indent", "text-transform", "tab-size", "box-sizing"],
  ...["padding-top", "padding-right", "padding-bottom", "padding-left"],
  ...["border-top-width", "border-right-width", "border-bottom-width", "border-left-width"],
];
/** Gives a line break at the end its line, as fields do. */
const LAST_LINE = "\u200B";

interface ComposeMirrorProps {
  text: string;
  ranges: readonly CustomEmojiRange[];
  field: RefObject<HTMLTextAreaElement | null>;
}

/**
 * Draws the text of the field again, with pictures over the characters that stand for custom emoji. It lies exactly on
 * the field, whose own letters are hidden then; caret and selection stay the field's.
 */
export function ComposeMirror({ text, ranges, field }: ComposeMirrorProps) {
  const box = useRef<HTMLDivElement>(null);

  // after every drawing: the field may have grown with its text
  useLayoutEffect(() => layOver(field.current!, box.current!));
  useLayoutEffect(() => {
    const [mirror, target] = [box.current!, field.current!];
    const observer = new ResizeObserver(() => layOver(target, mirror));
    observer.observe(target);
    const stopListening = listen(
      target,
      "scroll",
      () => {
        mirror.scrollTop = target.scrollTop;
      },
      { passive: true },
    );
    return () => {
      observer.disconnect();
      stopListening();
    };
  }, [field]);

  return (
    <div ref={box} aria-hidden className="compose-mirror">
      {drawPieces(text, ranges)}
      {LAST_LINE}
    </div>
  );
}

/** First everything is read, then everything written. */
function layOver(field: HTMLTextAreaElement, mirror: HTMLElement): void {
  const styles = getComputedStyle(field);
  const copied = COPIED.map((name) => [name, styles.getPropertyValue(name)] as const);
  // without the field's scrollbar, which takes room from its text
  const { clientWidth: width, offsetHeight: height, offsetLeft: left, offsetTop: top, scrollTop } = field;
  const caret = getComputedStyle(mirror).color;
  for (const [name, value] of copied) mirror.style.setProperty(name, value);
  for (const [side, px] of Object.entries({ width, height, left, top }))
    mirror.style.setProperty(side, `${px}px`);
  field.style.setProperty("--compose-caret", caret);
  mirror.scrollTop = scrollTop;
}

function drawPieces(text: string, ranges: readonly CustomEmojiRange[]): ReactNode[] {
  const pieces: ReactNode[] = [];
  let at = 0;
  for (const { offset, length, url, repaint } of [...ranges].sort((a, b) => a.offset - b.offset)) {
    if (!url || offset < at || offset + length > text.length) continue;
    const letters = text.slice(offset, offset + length);
    pieces.push(
      text.slice(at, offset),
      <span key={offset}>
        {letters}
        <CustomEmoji url={url} alt={letters} repaint={repaint} loop={false} />
      </span>,
    );
    at = offset + length;
  }
  return [...pieces, text.slice(at)];
}
