/*
 * Shows a standard emoji as an SVG from the media server, and as plain text if that image fails to
 * load.
 */
import { useState } from "react";
import { classes } from "@/components/kit";
import { mediaUrl } from "@/server/api";

export interface StandardEmojiProps {
  emoji: string;
  size: number;
  /** Each change plays the emoji once. */
  play?: number;
  autoPlay?: boolean;
  delay?: number;
  className?: string;
}

/**
 * Spreading splits by code points, not by UTF-16 halves: 👍 gives "1f44d", and a sequence of
 * several gives its codes joined by underscores.
 */
const codeOf = (emoji: string): string =>
  [...emoji].map((character) => character.codePointAt(0)?.toString(16)).join("_");

/** A standard emoji as the service draws it. */
export function StandardEmoji({ emoji, size, className }: StandardEmojiProps) {
  const [hasFailed, setFailed] = useState(false);
  // Image and text share one box, so a failure doesn't shift the layout. At size 30 the text is
  // 24.6 px.
  const style = { width: size, height: size, fontSize: size * 0.82 };
  if (hasFailed) {
    return (
      <span className={classes("inline-grid place-items-center leading-none", className)} style={style}>
        {emoji}
      </span>
    );
  }
  return (
    <img
      src={mediaUrl(`/media/noto/${codeOf(emoji)}/emoji.svg`)}
      alt={emoji}
      draggable={false}
      onError={() => setFailed(true)}
      className={className}
      style={style}
    />
  );
}
