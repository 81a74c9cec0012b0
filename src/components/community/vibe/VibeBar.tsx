import "./vibe.css";
import type { CSSProperties } from "react";
import { classes } from "@/components/kit";
import { auraColor } from "@/stores/profile";
import { useVibeLevels, type VibeLevelInfo, vibeLevelFor } from "@/stores/vibe";

/** A level's colour for a style; undefined leaves the look as it is. */
export const colorOf = ({ level }: Pick<VibeLevelInfo, "level">): string | undefined =>
  level ? auraColor(level.color) : undefined;

/** Even the smallest score shows that something is there. */
const LEAST_PERCENT = 4;

/** How far a score has come on its level; `info` is null while the score isn't known. */
export function LevelBar({ info }: { info: VibeLevelInfo | null }) {
  const color = info ? colorOf(info) : undefined;
  const width = info ? `${Math.max(LEAST_PERCENT, info.fill * 100)}%` : 0;
  return (
    // no "overflow-hidden": it would cut off the glow
    <div aria-hidden className="h-2 rounded-pill bg-ink/10">
      <div
        className={classes(
          "h-full rounded-pill bg-primary transition-[width] duration-normal",
          info?.glow && "vibe-glow-bar",
        )}
        style={{ width, background: color, "--vibe-c": color } as CSSProperties}
      />
    </div>
  );
}

export function VibeBar({ vibe }: { vibe: number | null }) {
  const info = vibeLevelFor(vibe ?? 0, useVibeLevels());
  return <LevelBar info={vibe === null ? null : info} />;
}
