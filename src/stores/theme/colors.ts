import type { ThemeColors } from "@/server/api/records";

/** Colour arithmetic on "#RRGGBB". Pure functions, since the theme editor runs them while a picker is dragged. */

export const WHITE = "#FFFFFF";
export const BLACK = "#000000";
export const DARK_TEXT = "#1C1C1C";

type Channels = [red: number, green: number, blue: number];

function channels(color: string): Channels {
  const value = Number.parseInt(color.slice(1), 16);
  return [(value >> 16) & 255, (value >> 8) & 255, value & 255];
}

/** A tenth's precision, halves upwards; one division of whole numbers, so that a half stays one. */
const tenths = (dividend: number, divisor: number) => Math.round((dividend * 10) / divisor) / 10;

/** "H S% L%", the form in which custom properties carry a colour. */
export function hexToHsl(color: string): string {
  const digits = /^#?([0-9a-f]{6})$/i.exec(color.trim())?.[1];
  if (!digits) return "0 0% 50%";
  const [r, g, b] = channels(`#${digits}`);
  const max = Math.max(r, g, b);
  const min = Math.min(r, g, b);
  const spread = max - min;
  const sum = max + min;
  const lightness = tenths(sum * 100, 510);
  if (spread === 0) return `0 0% ${lightness}%`;
  const saturation = tenths(spread * 100, sum > 255 ? 510 - sum : sum);
  const towards = max === r ? g - b : max === g ? b - r : r - g;
  const sixth = max === r ? (g < b ? 6 : 0) : max === g ? 2 : 4;
  return `${tenths(60 * (towards + sixth * spread), spread)} ${saturation}% ${lightness}%`;
}

function luminance(color: string): number {
  const [r, g, b] = channels(color).map((channel) => {
    const share = channel / 255;
    return share <= 0.03928 ? share / 12.92 : ((share + 0.055) / 1.055) ** 2.4;
  }) as Channels;
  return 0.2126 * r + 0.7152 * g + 0.0722 * b;
}

/** From 1 (the same) to 21 (black on white), as WCAG 2 measures it. */
export function contrastRatio(one: string, other: string): number {
  const [darker, lighter] = [luminance(one), luminance(other)].sort((a, b) => a - b) as [number, number];
  return (lighter + 0.05) / (darker + 0.05);
}

/** The colour that lies `share` (0 to 1) of the way from one colour to another. */
export function mixColors(from: string, to: string, share: number): string {
  const end = channels(to);
  const mixed = channels(from).map((channel, index) => {
    const value = Math.round(channel + (end[index]! - channel) * share);
    return Math.min(255, Math.max(0, value)).toString(16).padStart(2, "0");
  });
  return `#${mixed.join("")}`.toUpperCase();
}

/** The light text colour where it reaches the minimum or beats the dark one, else the dark one. */
export function readableOn(background: string, light = WHITE, dark = DARK_TEXT, minimum = 3.5): string {
  const ofLight = contrastRatio(light, background);
  return ofLight >= minimum || ofLight >= contrastRatio(dark, background) ? light : dark;
}

/** Pulls a colour towards another in tenths until it can be told from the background. */
export function ensureContrast(color: string, background: string, pull: string, target: number): string {
  let result = color;
  for (let step = 1; step <= 10 && contrastRatio(result, background) < target; step += 1) {
    result = mixColors(color, pull, step / 10);
  }
  return result;
}

/** The two colours that older themes lack. */
export function deriveThemeExtras(
  colors: Pick<ThemeColors, "accent" | "primary" | "surface1" | "foreground">,
): Pick<ThemeColors, "triRim" | "pet"> {
  return {
    triRim: colors.accent,
    pet: ensureContrast(colors.primary, colors.surface1, colors.foreground, 3),
  };
}
