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

/** The three kinds that bots' pages know; unknown styles feel like an ordinary one of their kind. */
export function hapticFeedback(type: string, style: string): void {
  const plugin = phonePlugin("Haptics");
  if (!plugin) {
    vibrate(type === "selection" ? 5 : 12);
    return;
  }
  const feel = async () => {
    if (type === "notification") {
      const kind = style === "error" || style === "warning" ? style : "success";
      return plugin.notification({ type: kind.toUpperCase() as never });
    }
    if (type === "selection") {
      // Android gives the tick only between start and end
      await plugin.selectionStart();
      await plugin.selectionChanged();
      return plugin.selectionEnd();
    }
    const strength = { heavy: "heavy", rigid: "heavy", light: "light", soft: "light" }[style] ?? "medium";
    return plugin.impact({ style: strength.toUpperCase() as never });
  };
  void feel().catch(() => {});
}

export function vibrate(pattern: number | number[]): void {
  // before the first tap browsers refuse to vibrate and log an error
  if (navigator.userActivation?.hasBeenActive === false) return;
  try {
    navigator.vibrate?.(pattern);
  } catch {
    // some browsers have vibration switched off
  }
}
