/*
 * Draws a message of up to three emoji in large type, side by side in one row that is announced to
 * screen readers as a single image.
 */
import { AnimatedEmoji } from "@/components/content/emoji";
import { CustomEmoji } from "@/components/stickers/animated";
import { customEmojiAtParts } from "@/platform/markup";
import type { Row } from "@/stores/conversation";

/** One, two or three. */
const BIG_EMOJI_SIZES = [96, 72, 60];
/**
 * Multiplied by the position below: the first emoji starts at 0 ms, the second at 150, the third
 * at 300.
 */
const NEXT_PLAYS_AFTER_MS = 150;

/** A message that is nothing but a few emoji. */
export function BigEmoji({ message, emoji }: { message: Row; emoji: readonly string[] }) {
  // Two emoji read index 1, so 72 px each. The list must hold one to three entries: for a fourth
  // the size would be undefined.
  const size = BIG_EMOJI_SIZES[emoji.length - 1];
  const custom = customEmojiAtParts(message.content ?? "", emoji, message.entities);
  return (
    <div role="img" aria-label={message.content ?? ""} className="flex gap-1 py-1">
      {emoji.map((each, at) => {
        const entity = custom[at];
        return entity?.url ? (
          <CustomEmoji
            key={at}
            url={entity.url}
            alt={each}
            pack={entity.pack}
            repaint={entity.repaint}
            style={{ display: "block", width: size, height: size, objectFit: "contain" }}
          />
        ) : (
          <AnimatedEmoji
            key={at}
            emoji={each}
            size={size}
            autoPlay
            delay={at * NEXT_PLAYS_AFTER_MS}
            tapToPlay
          />
        );
      })}
    </div>
  );
}
