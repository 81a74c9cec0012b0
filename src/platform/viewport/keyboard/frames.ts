import { appLog } from "@/platform/log";

/** A number from a frame that the app injected; the app may be older or newer than the page. */
export function numberIn(frame: Record<string, unknown>, key: string, fallback = 0): number {
  const value = frame[key];
  return typeof value === "number" && Number.isFinite(value) ? value : fallback;
}

/** Some systems report the whole window when the keyboard is really gone. */
export function keyboardHeightOf(height: number): number {
  if (height < window.innerHeight - 1) return height;
  appLog.warn(`kbsync bogus h=${Math.round(height)} inner=${window.innerHeight}`);
  return 0;
}

const PLAIN_EASE = "cubic-bezier(0.2, 0, 0, 1)";

/** The system's easing curve, sampled by the app, as a timing function. */
export function easeFromSamples(samples: unknown): string {
  if (!Array.isArray(samples) || samples.length < 2 || !samples.every(Number.isFinite)) return PLAIN_EASE;
  if (!CSS.supports("transition-timing-function", "linear(0, 1)")) return PLAIN_EASE;
  return `linear(${samples.map((sample: number) => Math.round(sample * 10_000) / 10_000).join(", ")})`;
}
