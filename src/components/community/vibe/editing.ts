import type { VibeLevel, VibeLevelSettings } from "@/server/api/records";

/** A level while it is edited; the key stays here. */
export interface LevelRow extends VibeLevel {
  key: string;
}

const USUAL_LENGTH = 10;

export const withKeys = (levels: readonly VibeLevel[]): LevelRow[] =>
  levels.map((level) => ({ ...level, key: newKey() }));

const newKey = (): string => Math.random().toString(36).slice(2);

/** A typed number; 0 for what is none. */
export const wholeIn = (typed: string): number => Number.parseInt(typed, 10) || 0;

export const barLengthIn = (typed: string): number => Math.max(1, wholeIn(typed) || USUAL_LENGTH);

export const newLevel = (rows: readonly LevelRow[]): LevelRow => ({
  key: newKey(),
  min_vibe: Math.max(0, ...rows.map(({ min_vibe }) => min_vibe)) + 10,
  name: "",
  color: "#8b5cf6",
  glow: true,
});

/** What is sent: every row, as it is, in the order they were made. */
export const settingsOf = (length: string, rows: readonly LevelRow[]): VibeLevelSettings => ({
  bar_length: barLengthIn(length),
  levels: rows.map(({ key: _, ...level }) => level),
});

/** What the preview shows: half-written rows would be levels without a name. */
export function previewOf(length: string, rows: readonly LevelRow[]): VibeLevelSettings {
  const whole = rows.filter(({ name, min_vibe }) => name !== "" && min_vibe > 0);
  return settingsOf(length, whole);
}
