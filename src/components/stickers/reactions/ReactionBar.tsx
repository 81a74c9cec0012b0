import { type SyntheticEvent, useEffect, useRef, useState } from "react";
import { classes } from "@/components/kit";
import { isMotionReduced } from "@/platform/motion";
import type { ReactionEntry } from "@/server/api/records";
import { reactionKey } from "@/stores/settings";
import { ReactionGlyph } from "./ReactionGlyph";

interface ReactionBarProps {
  reactions?: readonly ReactionEntry[];
  onToggle: (key: string) => void;
  size?: "s" | "m" | "l";
  className?: string;
}

/** Pixels. */
const SIZES = {
  s: { height: 28, text: 13, glyph: 20 },
  m: { height: 32, text: 15, glyph: 22 },
  l: { height: 40, text: 17, glyph: 24 },
};

/** Keeps presses on a chip from the message around it, which would react to them as well. */
const keep = (event: SyntheticEvent) => event.stopPropagation();
const OWN_PRESSES = {
  onClick: keep,
  onDoubleClick: keep,
  onPointerDown: keep,
  onPointerUp: keep,
  onTouchStart: keep,
  onTouchEnd: keep,
};

/** How often each reaction's count has risen, which is when it plays. The first list plays nothing. */
function useGrowth(reactions: readonly ReactionEntry[]): Record<string, number> {
  const [growth, setGrowth] = useState<Record<string, number>>({});
  const before = useRef<Map<string, number> | null>(null);
  useEffect(() => {
    const known = before.current;
    before.current = new Map(reactions.map((entry) => [reactionKey(entry), entry.count]));
    const grown = [...before.current].filter(([key, count]) => known && count > (known.get(key) ?? 0));
    if (grown.length === 0) return;
    // in the effect: a new chip must be drawn once before its number rises, or it wouldn't play
    setGrowth((counts) => ({
      ...counts,
      ...Object.fromEntries(grown.map(([key]) => [key, (counts[key] ?? 0) + 1])),
    }));
  }, [reactions]);
  return growth;
}

const NONE: readonly ReactionEntry[] = [];

/**
 * The reactions under a message or post. Mount it without any as well: only then it knows that the first one is new,
 * and plays it.
 */
export function ReactionBar({ reactions = NONE, onToggle, size = "m", className }: ReactionBarProps) {
  const growth = useGrowth(reactions);
  if (reactions.length === 0) return null;
  return (
    <div {...OWN_PRESSES} className={classes("flex flex-wrap gap-1", className)}>
      {reactions.map((entry) => {
        const key = reactionKey(entry);
        return (
          <ReactionChip
            key={key}
            entry={entry}
            size={size}
            play={growth[key] ?? 0}
            onPress={() => onToggle(key)}
          />
        );
      })}
    </div>
  );
}

interface ReactionChipProps {
  entry: ReactionEntry;
  size: keyof typeof SIZES;
  play: number;
  onPress: () => void;
}

/** Solid, since the chips lie on bubbles of every colour as well as on the page. */
const OWN = "border-primary bg-[color-mix(in_oklab,hsl(var(--primary))_24%,hsl(var(--card)))]";
const POP = [{ scale: 1 }, { scale: 1.16, offset: 0.35 }, { scale: 1 }];

function ReactionChip({ entry, size, play, onPress }: ReactionChipProps) {
  const { height, text, glyph } = SIZES[size];
  const { emoji, count, mine = false } = entry;
  return (
    <button
      type="button"
      aria-pressed={mine}
      aria-label={emoji}
      onClick={({ currentTarget }) => {
        if (!mine && !isMotionReduced()) {
          currentTarget.animate(POP, { duration: 420, easing: "cubic-bezier(0.3, 1.4, 0.5, 1)" });
        }
        onPress();
      }}
      className={classes(
        "figures inline-flex items-center justify-center gap-1 rounded-pill border px-2 font-semibold text-card-foreground transition-colors",
        mine ? OWN : "border-ink/8 bg-card hover:border-ink/20",
        // not for small chips: a larger tap area would cover the last line of the bubble above
        size !== "s" && "touch-area",
      )}
      style={{ height, fontSize: text, lineHeight: 1 }}
    >
      <ReactionGlyph pick={entry} size={glyph} play={play} />
      {count > 1 && <span>{count}</span>}
    </button>
  );
}
