import type { VibeLevel, VibeLevelSettings } from "@/server/api/records";

export interface VibeLevelInfo {
  /** Null below the first one, and where there are none. */
  level: VibeLevel | null;
  /** Null on the last one. */
  next: VibeLevel | null;
  /** How much of the bar is full, 0 to 1. */
  fill: number;
  glow: boolean;
}

const USUAL_LENGTH = 10;

/** Where a score stands. Between two levels `fill` is the share of the way, elsewhere that of `bar_length`. */
export function vibeLevelFor(vibe: number, settings: VibeLevelSettings | undefined): VibeLevelInfo {
  const levels = [...(settings?.levels ?? [])].sort((a, b) => a.min_vibe - b.min_vibe);
  const level = levels.findLast(({ min_vibe }) => min_vibe <= vibe) ?? null;
  const next = levels.find(({ min_vibe }) => min_vibe > vibe) ?? null;
  const start = level?.min_vibe ?? 0;
  const length = level && next ? next.min_vibe - start : settings?.bar_length || USUAL_LENGTH;
  const fill = Math.min(1, Math.max(0, (vibe - start) / length));
  return { level, next, fill, glow: level?.glow === true };
}
