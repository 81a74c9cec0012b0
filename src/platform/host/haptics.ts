import { phonePlugin } from "./phone";

export type HapticStyle = "light" | "medium" | "heavy";

/** A tap of the phone's motor; elsewhere the vibration, where one is named. Refusals don't matter. */
export function haptic(style: HapticStyle, elsewhere?: number | number[]): void {
  const plugin = phonePlugin("Haptics");
  if (!plugin) {
    if (elsewhere !== undefined) vibrate(elsewhere);
    return;
  }
  // the plugin's own constants are these words in capitals
  void Promise.resolve(plugin.impact({ style: style.toUpperCase() as never })).catch(() => {});
}

export function vibrate(pattern: number | number[]): void {
  // browsers refuse it before the first tap, and call asking an error
  if (navigator.userActivation?.hasBeenActive === false) return;
  try {
    navigator.vibrate?.(pattern);
  } catch {
    // some browsers have it switched off
  }
}
