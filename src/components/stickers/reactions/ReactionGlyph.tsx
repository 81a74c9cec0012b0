import { CustomEmoji } from "@/components/stickers/animated";
import type { ReactionPick } from "@/server/api/records";
import { StandardEmoji } from "./StandardEmoji";

export interface ReactionGlyphProps {
  pick: Partial<ReactionPick>;
  size?: number;
  /** Each change plays a standard emoji once. */
  play?: number;
  className?: string;
}

/** What a reaction looks like. */
export function ReactionGlyph({ pick, size = 22, play, className }: ReactionGlyphProps) {
  const { key = "", emoji, custom } = pick;
  if (!custom) return <StandardEmoji emoji={emoji || key} size={size} play={play} className={className} />;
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
