import type { Theme, ThemeColors, ThemeShape } from "@/server/api/records";
import { mint } from "../../../themes/builtin/mint";
import { mintDark } from "../../../themes/builtin/mint-dark";

/** Shown before anything is chosen, and where a damaged theme has gaps. */
export const DEFAULT_THEME: Theme = mint;

/** The built-in themes that a user can choose. */
export const OFFERED_THEMES: readonly Theme[] = [mint, mintDark];

/** Built-in themes of earlier versions, and what their users get now. */
export const RETIRED_THEME_IDS: Readonly<Record<string, string>> = {
  light: "mint",
  neo: "mint",
  "glass-light": "mint",
  dark: "mint-dark",
  "glass-dark": "mint-dark",
};

/** The offered theme with that id, or the successor of a retired one. */
export function resolveOfferedTheme(id: string | null | undefined): Theme | undefined {
  if (!id) return undefined;
  const current = Object.hasOwn(RETIRED_THEME_IDS, id) ? RETIRED_THEME_IDS[id] : id;
  return OFFERED_THEMES.find((theme) => theme.id === current);
}

/** Inclusive ranges, for the editor's sliders and for whatever comes from outside. */
export const SHAPE_LIMITS = {
  radius: [0, 24],
  radiusField: [0, 20],
  borderWidth: [1, 4],
  shadowOffset: [0, 8],
  iconStroke: [1, 2.5],
} as const satisfies Partial<Record<keyof ThemeShape, readonly [number, number]>>;

export const THEME_COLOR_KEYS = Object.keys(mint.colors) as ReadonlyArray<keyof ThemeColors>;
