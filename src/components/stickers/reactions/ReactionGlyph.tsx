/*
 * Draws one reaction at a given size, either as a standard emoji or as the picture of a custom
 * one. The presence of `custom` decides between the two.
 */
import { AnimatedEmoji } from "@/components/content/emoji";
import { CustomEmoji } from "@/components/stickers/animated";
import type { ReactionPick } from "@/server/api/records";

interface ReactionGlyphProps {
  /**
   * Partial, so a caller may have only a key or only an emoji.
   */
  pick: Partial<ReactionPick>;
  size?: number;
  /** Each change plays a standard emoji once. */
  play?: number;
  className?: string;
}

/** What a reaction looks like. */
export function ReactionGlyph({ pick, size = 22, play, className }: ReactionGlyphProps) {
  const { key = "", emoji, custom } = pick;
  if (!custom) {
    // For a standard reaction the key is the emoji itself, so it can stand in for a missing one.
    // The span exists only to carry the class.
    const glyph = <AnimatedEmoji emoji={emoji || key} size={size} play={play} />;
    return className ? <span className={className}>{glyph}</span> : glyph;
  }
  return (
    <CustomEmoji
      url={custom.url}
      repaint={custom.repaint}
      alt={emoji}
      className={className}
      style={{ display: "inline-block", width: size, height: size, objectFit: "contain" }}
    />
  );
}
