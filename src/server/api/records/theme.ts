/** Every value is "#" and six upper-case hexadecimal digits. */
export interface ThemeColors {
  background: string;
  foreground: string;
  surface1: string;
  surface2: string;
  surface3: string;
  surface4: string;
  mutedForeground: string;
  subtleForeground: string;
  primary: string;
  primaryForeground: string;
  primaryDeep: string;
  accent: string;
  accentForeground: string;
  destructive: string;
  destructiveForeground: string;
  success: string;
  successForeground: string;
  online: string;
  amber: string;
  border: string;
  divider: string;
  ring: string;
  ink: string;
  accentSoft: string;
  bubbleOwn: string;
  bubbleOwnFg: string;
  bubbleIn: string;
  bubbleInFg: string;
  chatCanvas: string;
  triRim: string;
  pet: string;
}

export type ThemeStyle = "soft" | "flat" | "outlined" | "glass";

/**
 * The style name and these measures are separate required fields: the type lets any style go with
 * any radius, border width or shadow offset, so neither can be derived from the other.
 */
export interface ThemeShape {
  style: ThemeStyle;
  radius: number;
  radiusField: number;
  borderWidth: number;
  shadowOffset: number;
  iconStroke: number;
  rowCards: boolean;
  floatingNav: boolean;
}

export interface Theme {
  id: string;
  name: string;
  base: "light" | "dark";
  colors: ThemeColors;
  shape: ThemeShape;
  /**
   * The type ties none of these three flags to another, so test the one you mean: `builtin`
   * doesn't imply `installed`, nor does `mine`.
   */
  builtin: boolean;
  mine: boolean;
  installed: boolean;
  author: string | null;
  /**
   * May be missing, unlike `author`, which is there but can be null; a missing count isn't the
   * same as 0.
   */
  installs?: number;
}

/** A theme as its own address gives it. */
export interface SharedTheme extends Theme {
  /** Whether others may open it by its link. */
  is_public?: boolean;
}
