/*
 * Turns a theme into what style sheets can read: custom properties for its colours and shape, and
 * data attributes for its kind. The table spreads each colour over its properties; others are
 * computed, where a colour must stand out from its ground or the shape decides. Computing is kept
 * apart from writing to an element, so the values can be checked without a page.
 */
import type { Theme, ThemeColors } from "@/server/api/records";
import { BLACK, contrastRatio, ensureContrast, hexToHsl, mixColors, WHITE } from "./colors";

/** The custom properties that carry each colour. */
export const THEME_CSS_VARIABLES: Readonly<Record<keyof ThemeColors, readonly string[]>> = {
  background: ["--background"],
  foreground: ["--foreground", "--card-foreground", "--popover-foreground", "--secondary-foreground"],
  surface1: ["--surface-1"],
  surface2: ["--surface-2"],
  surface3: ["--surface-3"],
  surface4: ["--surface-4"],
  mutedForeground: ["--muted-foreground"],
  subtleForeground: ["--subtle-foreground"],
  primary: ["--primary"],
  primaryForeground: ["--primary-foreground"],
  primaryDeep: ["--primary-deep"],
  accent: ["--accent"],
  accentForeground: ["--accent-foreground"],
  destructive: ["--destructive"],
  destructiveForeground: ["--destructive-foreground"],
  success: ["--success"],
  successForeground: ["--success-foreground"],
  online: ["--online"],
  amber: ["--amber"],
  border: ["--border", "--input"],
  divider: ["--ui-divider"],
  ring: ["--ring"],
  ink: ["--ink"],
  accentSoft: ["--accent-soft"],
  bubbleOwn: ["--bubble-own"],
  bubbleOwnFg: ["--bubble-own-fg"],
  bubbleIn: ["--bubble-in"],
  bubbleInFg: ["--bubble-in-fg"],
  chatCanvas: ["--chat-canvas"],
  triRim: ["--tri-rim"],
  pet: ["--pet"],
};

/** The contrast that small text needs, and the one that a line needs. */
const LEGIBLE = 4.5;
const VISIBLE = 3;

/** A theme's colour for buttons may be too bright for words and lines: pulls it towards the text's. */
function colorOn(
  grounds: ReadonlyArray<keyof ThemeColors>,
  colors: ThemeColors,
  key: keyof ThemeColors,
  target: number,
): string {
  // The grounds are taken in order, each starting from the colour that the one before it gave: for
  // `PAGE` first the background, then surface1.
  const color = grounds.reduce(
    (found, ground) => ensureContrast(found, colors[ground], colors.foreground, target),
    colors[key],
  );
  return hexToHsl(color);
}

/**
 * Without `as const` these would be arrays of any string, which `colorOn` doesn't accept as colour
 * keys.
 */
const PAGE = ["background", "surface1"] as const;
const PAGE_AND_CHAT = [...PAGE, "chatCanvas"] as const;

/** The tint behind quotes and buttons in a bubble: the text's colour, unless that makes the text unreadable. */
function bubbleVeil(text: string, bubble: string): string {
  // Measured against the tint as it comes out over the bubble, not against the bare bubble, since
  // that is what the text stands on.
  if (contrastRatio(text, mixColors(bubble, text, 0.15)) >= LEGIBLE) return text;
  // Takes the one further from the text: white text differs more from black, so its veil is black.
  return contrastRatio(text, BLACK) > contrastRatio(text, WHITE) ? BLACK : WHITE;
}

/** Every custom property of a theme with its value; colours as the "H S% L%" that hsl() takes. */
export function themeCssVariables({ colors, shape }: Theme): Record<string, string> {
  const variables: Record<string, string> = {};
  for (const [key, names] of Object.entries(THEME_CSS_VARIABLES)) {
    // The cast is needed because `Object.entries` gives keys as plain strings.
    const value = hexToHsl(colors[key as keyof ThemeColors]);
    for (const name of names) variables[name] = value;
  }
  const isOutlined = shape.style === "outlined";
  // Zero turns off the hard shadows and the press below, also for an outlined theme whose own
  // offset is 0.
  const offset = isOutlined ? shape.shadowOffset : 0;
  // An offset of 4 gives 3, but 1 stays 1, so that the small shadow doesn't vanish while the
  // others show.
  const smallOffset = Math.max(1, offset - 1);
  // Asks the theme's offset rather than `by`, which is at least 1 for the small and the card
  // shadow even when shadows are off.
  const hardShadow = (by: number, color: keyof ThemeColors) =>
    offset > 0 ? `${by}px ${by}px 0 0 hsl(${hexToHsl(colors[color])})` : "none";
  // Runs from a colour to itself, which makes a flat colour usable where CSS wants an image.
  const plainGradient = (color: keyof ThemeColors) => {
    const value = `hsl(${hexToHsl(colors[color])})`;
    return `linear-gradient(0deg, ${value}, ${value})`;
  };
  return {
    ...variables,
    "--primary-text": colorOn(PAGE_AND_CHAT, colors, "primary", LEGIBLE),
    "--destructive-text": colorOn(PAGE, colors, "destructive", LEGIBLE),
    "--success-text": colorOn(PAGE, colors, "success", LEGIBLE),
    "--ring-line": colorOn(PAGE_AND_CHAT, colors, "ring", VISIBLE),
    "--bubble-own-veil": hexToHsl(bubbleVeil(colors.bubbleOwnFg, colors.bubbleOwn)),
    "--bubble-in-veil": hexToHsl(bubbleVeil(colors.bubbleInFg, colors.bubbleIn)),
    "--tri-rim-mid": hexToHsl(mixColors(colors.triRim, BLACK, 0.22)),
    "--tri-rim-deep": hexToHsl(mixColors(colors.triRim, BLACK, 0.62)),
    "--gradient-primary": plainGradient("primary"),
    "--gradient-card": plainGradient("surface1"),
    "--radius": `${shape.radius}px`,
    "--radius-field": `${shape.radiusField}px`,
    "--ui-icon-stroke": `${shape.iconStroke}`,
    "--ui-bw": isOutlined ? `${shape.borderWidth}px` : "1px",
    "--ui-line": hexToHsl(isOutlined ? colors.ink : colors.border),
    "--ui-shadow": hardShadow(offset, "ink"),
    "--ui-shadow-sm": hardShadow(smallOffset, "ink"),
    "--ui-shadow-focus": hardShadow(offset, "primary"),
    "--ui-press": offset > 0 ? `${smallOffset}px` : "0px",
    "--shadow-card": hardShadow(offset + 1, "ink"),
  };
}

/**
 * Only built-in themes appear under their id. Any other becomes "custom", so a style rule can't
 * address it by id.
 */
export function themeDataAttributes(theme: Theme): Record<string, string> {
  return {
    "data-theme": theme.builtin ? theme.id : "custom",
    "data-base": theme.base,
    "data-shape": theme.shape.style,
    "data-rows": theme.shape.rowCards ? "cards" : "list",
    "data-nav": theme.shape.floatingNav ? "floating" : "bar",
  };
}

/**
 * The attribute names are the same for every theme, so setting them all leaves nothing of the
 * theme before.
 */
export function setThemeAttributes(element: HTMLElement, theme: Theme): void {
  for (const [name, value] of Object.entries(themeDataAttributes(theme))) element.setAttribute(name, value);
}

/** Sets a theme's colours on one element, whatever theme the client shows. */
export function applyThemeVars(element: HTMLElement, theme: Theme): void {
  // Set inline, the values hold for this element and what is inside it, in place of those
  // inherited from the root.
  for (const [name, value] of Object.entries(themeCssVariables(theme)))
    element.style.setProperty(name, value);
  setThemeAttributes(element, theme);
}
