/*
 * Builds a complete theme out of any value, field by field, and puts the fallback's value wherever
 * one is missing or malformed. Nothing is rejected as a whole, so one bad colour costs only that
 * colour. The input isn't changed, and fields not named here are dropped.
 */
import type { Theme, ThemeColors, ThemeShape } from "@/server/api/records";
import { DEFAULT_THEME, SHAPE_LIMITS, THEME_COLOR_KEYS } from "./catalog";
import { deriveThemeExtras } from "./colors";

/**
 * Counted in UTF-16 units, of which many emoji take two.
 */
const NAME_LENGTH = 40;

type Fields = Record<string, unknown>;

/**
 * Null, text and numbers become an empty record, so the readers below find every field undefined
 * instead of failing.
 */
const fieldsOf = (value: unknown): Fields =>
  typeof value === "object" && value !== null ? (value as Fields) : {};

function readColors(incoming: Fields, fallback: ThemeColors): ThemeColors {
  const colors = {} as ThemeColors;
  // The order matters: the extras are derived from `colors` while it is being filled, so accent,
  // primary, surface1 and foreground must come before triRim and pet.
  for (const key of THEME_COLOR_KEYS) {
    const value = incoming[key];
    const isColor = typeof value === "string" && /^#[0-9a-f]{6}$/i.test(value);
    colors[key] = isColor ? value.toUpperCase() : fallback[key];
    // older themes lack the last two: they follow the theme's own colours, not the fallback's
    if (!isColor && (key === "triRim" || key === "pet")) colors[key] = deriveThemeExtras(colors)[key];
  }
  return colors;
}

function readShape(incoming: Fields, fallback: ThemeShape): ThemeShape {
  const limited = (key: keyof typeof SHAPE_LIMITS) => {
    // Accepts real numbers only: the text "12" gives the fallback's value. The limits apply to
    // either, so a radius of 30 becomes 24.
    const value = Number.isFinite(incoming[key]) ? (incoming[key] as number) : fallback[key];
    const [least, most] = SHAPE_LIMITS[key];
    return Math.min(most, Math.max(least, value));
  };
  const chosen = (key: "rowCards" | "floatingNav") =>
    typeof incoming[key] === "boolean" ? incoming[key] : fallback[key];
  // The style is fixed, whatever the input or the fallback says.
  return {
    style: "soft",
    radius: limited("radius"),
    radiusField: limited("radiusField"),
    borderWidth: limited("borderWidth"),
    shadowOffset: limited("shadowOffset"),
    iconStroke: limited("iconStroke"),
    rowCards: chosen("rowCards"),
    floatingNav: chosen("floatingNav"),
  };
}

/**
 * Trims before cutting, so leading spaces don't use up the length and a name of spaces alone
 * counts as missing.
 */
function readName(incoming: unknown, fallback: string): string {
  const name = typeof incoming === "string" ? incoming.trim() : "";
  // the cut may fall inside an emoji: the lone half goes too
  return name ? name.slice(0, NAME_LENGTH).replace(/[\uD800-\uDBFF]$/, "") : fallback;
}

/** A complete theme from whatever the server, the storage or the editor holds. */
export function normalizeTheme(input: unknown, fallback: Theme = DEFAULT_THEME): Theme {
  // In a `map` this function needs a wrapper, or the index would arrive as the fallback. The flags
  // and the author never come from the fallback: when missing they are false and null, and
  // `installs` is left out entirely unless it is a number.
  const incoming = fieldsOf(input);
  return {
    id: typeof incoming.id === "string" && incoming.id ? incoming.id : fallback.id,
    name: readName(incoming.name, fallback.name),
    base: incoming.base === "light" || incoming.base === "dark" ? incoming.base : fallback.base,
    colors: readColors(fieldsOf(incoming.colors), fallback.colors),
    shape: readShape(fieldsOf(incoming.shape), fallback.shape),
    builtin: Boolean(incoming.builtin),
    mine: Boolean(incoming.mine),
    installed: Boolean(incoming.installed),
    author: typeof incoming.author === "string" ? incoming.author : null,
    ...(typeof incoming.installs === "number" && { installs: incoming.installs }),
  };
}
