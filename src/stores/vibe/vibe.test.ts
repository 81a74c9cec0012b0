/*
 * Checks which levels `vibeLevelFor` finds around a score and how full the bar is, also with no
 * levels or no settings.
 */
import { expect, it } from "vitest";
import type { VibeLevelSettings } from "@/server/api/records";
import { vibeLevelFor } from ".";

const level = (min_vibe: number, glow = false) => ({
  min_vibe,
  name: `from ${min_vibe}`,
  color: "#123456",
  glow,
});
/**
 * Listed highest first, so the rows hold only if the levels get sorted.
 */
const settings: VibeLevelSettings = { bar_length: 50, levels: [level(30, true), level(10)] };

// Worked fills: 15 lies 5 of 20 past 10, so 0.25; 55 lies 25 of 50 past 30, so 0.5; a `bar_length`
// of 0 counts as 10, so 5 gives 0.5.
it.each<[string, number, VibeLevelSettings | undefined, number | null, number | null, number, boolean]>([
  ["before the first level", 5, settings, null, 10, 0.1, false],
  ["far below", -99_999, settings, null, 10, 0, false],
  ["at a threshold", 10, settings, 10, 30, 0, false],
  ["between two levels", 15, settings, 10, 30, 0.25, false],
  ["on the last level", 55, settings, 30, null, 0.5, true],
  ["beyond the bar", 500, settings, 30, null, 1, true],
  ["without levels", 5, { bar_length: 0, levels: [] }, null, null, 0.5, false],
  ["before they have come", 4, undefined, null, null, 0.4, false],
])("places a score %s", (_, vibe, given, min, next, fill, glow) => {
  const info = vibeLevelFor(vibe, given);
  expect([info.level?.min_vibe ?? null, info.next?.min_vibe ?? null, info.glow]).toEqual([min, next, glow]);
  expect(info.fill).toBeCloseTo(fill);
});
