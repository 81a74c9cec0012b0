/*
 * Plays the vibrations of an effect: a light knock for each tap of the plan, then a stronger
 * pattern for scream and rage. With the Haptics plugin that pattern is a row of timed impacts plus
 * one long buzz; without it, one vibration pattern is handed over at once. The timers belong to
 * the caller's Cleanup, so running it drops the knocks still to come.
 */
import type { Cleanup } from "@/platform/cleanup";
import { after } from "@/platform/cleanup";
import { type HapticStyle, haptic, phonePlugin, vibrate } from "@/platform/host";
import type { EffectKind } from "@/server/api/records";
import type { EffectPlan } from "./plans";

const TAP_MS = 12;
/** One light knock: a copy has come. */
const hapticTap = (): void => haptic("light", TAP_MS);

const SCREAM_PATTERN = [90, 40, 90, 40, 90, 40, 220];
const SCREAM_BUZZ_MS = 500;
const SCREAM_IMPACTS_MS = Array.from({ length: 9 }, (_, at) => 60 + 115 * at);

const RAGE_PATTERN = [30, 160, 40, 120, 50, 90, 60, 70, 80, 50, 100, 40, 350];
const RAGE_BUZZ_MS = 350;
const RAGE_ENDS_MS = 1950;

/** The knocks come faster and faster, and harder. */
function rageImpacts(): Array<[atMs: number, style: HapticStyle]> {
  const times: number[] = [];
  // The gap shrinks by 18% a step but not below 70 ms: 150, 410, 623, 798 and so on. That makes 18
  // knocks, the last near 1934 ms, just before the closing buzz.
  for (let at = 150, gap = 260; at < RAGE_ENDS_MS; at += gap, gap = Math.max(70, gap * 0.82)) times.push(at);
  return times.map((at, i) => {
    // Of the 18 knocks the first 7 are light, the next 6 medium and the last 5 heavy.
    const share = i / times.length;
    return [at, share < 0.35 ? "light" : share < 0.7 ? "medium" : "heavy"];
  });
}

const buzz = (duration: number): void =>
  void Promise.resolve(phonePlugin("Haptics")?.vibrate({ duration })).catch(() => {});

/** What the hand feels of an effect that begins now; it stops with `run`. */
export function feelEffect(kind: EffectKind, { taps }: EffectPlan, run: Cleanup): void {
  const at = (ms: number, act: () => void) => run.add(after(ms, act));
  for (const tap of taps) at(tap, hapticTap);
  if (kind !== "scream" && kind !== "rage") return;
  if (!phonePlugin("Haptics")) {
    vibrate(kind === "scream" ? SCREAM_PATTERN : RAGE_PATTERN);
    // The pattern was handed over whole, so no timer is left whose removal would end it.
    run.add(() => vibrate(0));
    return;
  }
  if (kind === "scream") {
    buzz(SCREAM_BUZZ_MS);
    for (const ms of SCREAM_IMPACTS_MS) at(ms, () => haptic("heavy"));
    return;
  }
  for (const [ms, style] of rageImpacts()) at(ms, () => haptic(style));
  at(RAGE_ENDS_MS, () => buzz(RAGE_BUZZ_MS));
}
