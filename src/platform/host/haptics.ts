import { phonePlugin } from "./phone";

/** A tap of the phone's motor, else a short vibration where the platform has one. Refusals don't matter. */
export function haptic(style: "light" | "medium" | "heavy"): void {
  const plugin = phonePlugin("Haptics");
  if (!plugin) return;
  // the plugin's own constants are these words in capitals
  void Promise.resolve(plugin.impact({ style: style.toUpperCase() as never })).catch(() => {});
}

export function vibrate(pattern: number | number[]): void {
  try {
    navigator.vibrate?.(pattern);
  } catch {
    // not allowed before the first tap
  }
}
