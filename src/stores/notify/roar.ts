/*
 * Turns repeated frames into a shake that starts with single taps, quickens and becomes
 * continuous. The first frame starts the ramp; later ones only put off the automatic stop. The
 * state belongs to the module, so there is one roar at a time, and its timers are filed by step,
 * so that setting a step replaces its earlier timer. On a phone the plugin is asked for the long
 * shake, and repeated buzzes take over where it doesn't confirm one.
 */
import { after, every } from "@/platform/cleanup";
import { haptic, isIos, isPhoneApp, phonePlugin, vibrate } from "@/platform/host";

const FIRST_STEP_MS = 450;
const RAMP_MS = 1800;
const START_INTERVAL_MS = 420;
const END_INTERVAL_MS = 90;
/** The other side repeats its frame every 400 ms: without one the roar is over. */
const AUTO_STOP_MS = 1200;
const HARD_STOP_MS = 5 * 60_000;
const BUZZ_MS = 1500;
/**
 * Both periods are shorter than one buzz, so the next begins before the last has run out.
 */
const BUZZ_PERIOD_MS = { ios: 380, other: 1400 };

type RovListener = (on: boolean, fromUsername?: string) => void;
type Step = "first" | "beat" | "autoStop" | "hardStop";

let isActive = false;
let isContinuous = false;
let startedAt = 0;
let listener: RovListener | null = null;
/**
 * An entry stays after its timer has fired, until the step is set again or stopped.
 */
const timers = new Map<Step, () => void>();

function stopTimer(step: Step): void {
  timers.get(step)?.();
  timers.delete(step);
}

function setTimer(step: Step, ms: number, act: () => void, start = after): void {
  stopTimer(step);
  timers.set(step, start(ms, act));
}

async function tap(heavy: boolean): Promise<void> {
  if (!isPhoneApp()) {
    vibrate(heavy ? 45 : 35);
    return;
  }
  try {
    const plugin = phonePlugin("RovHaptics");
    if (!plugin) throw new Error("an older app");
    await plugin.tap({ heavy });
  } catch {
    haptic(heavy ? "heavy" : "medium");
  }
}

function buzz(): void {
  const plugin = phonePlugin("Haptics");
  if (plugin) void Promise.resolve(plugin.vibrate({ duration: BUZZ_MS })).catch(() => {});
  else vibrate(BUZZ_MS);
}

function buzzOn(): void {
  buzz();
  // Shares its step with the ramp's taps, so the two can't run side by side.
  setTimer("beat", isIos() ? BUZZ_PERIOD_MS.ios : BUZZ_PERIOD_MS.other, buzz, every);
}

async function roarOn(): Promise<void> {
  isContinuous = true;
  const started = isPhoneApp()
    ? await phonePlugin("RovHaptics")
        ?.start({ intensity: 1, sharpness: 0.5 })
        .catch(() => undefined)
    : undefined;
  // `stopRov` may have run while the plugin was answering; a late answer must not start buzzing
  // then.
  if (isContinuous && started?.value !== true) buzzOn();
}

/** The taps follow one another faster and faster until they run together. */
function rampInterval(elapsedMs: number): number {
  const t = Math.min(1, Math.max(0, elapsedMs / RAMP_MS));
  // Quick at first, then levelling off: halfway, at 900 ms, `eased` is 0.75 and the interval 173
  // ms.
  const eased = 1 - (1 - t) ** 2;
  return Math.round(START_INTERVAL_MS - (START_INTERVAL_MS - END_INTERVAL_MS) * eased);
}

function rampStep(): void {
  const interval = rampInterval(Date.now() - startedAt - FIRST_STEP_MS);
  // Rounding gives 90 from about 1730 ms on, so the ramp ends slightly before its full time.
  if (interval <= END_INTERVAL_MS) {
    void roarOn();
    return;
  }
  void tap(true);
  setTimer("beat", interval, rampStep);
}

/** Shakes the phone while somebody roars at the user: each repeated frame prolongs it. */
export function startRov(fromUsername: string | undefined): void {
  if (!isActive) {
    isActive = true;
    startedAt = Date.now();
    void tap(false);
    setTimer("first", FIRST_STEP_MS, rampStep);
    // Set by the first frame alone: later frames don't prolong this limit.
    setTimer("hardStop", HARD_STOP_MS, stopRov);
    listener?.(true, fromUsername);
  }
  setTimer("autoStop", AUTO_STOP_MS, stopRov);
}

export function stopRov(): void {
  // Without a roar there is nothing to end, and the listener hears nothing.
  if (!isActive && timers.size === 0) return;
  isActive = false;
  for (const step of [...timers.keys()]) stopTimer(step);
  if (isContinuous && isPhoneApp())
    void phonePlugin("RovHaptics")
      ?.stop()
      .catch(() => {});
  isContinuous = false;
  vibrate(0);
  listener?.(false);
}

/** One listener at a time; null removes it. */
export function onRovChange(next: RovListener | null): void {
  listener = next;
}
