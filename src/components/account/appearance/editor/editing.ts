import { cutText } from "@/platform/text";
import type { Theme, ThemeColors, ThemeShape, ThemeStyle } from "@/server/api/records";
import { deriveThemeColors, type QuickColors, SHAPE_PRESETS } from "@/stores/theme";

/** The three colours from which all others can follow. */
type QuickChoice = Omit<QuickColors, "base">;

/** A theme that is being made, and the quick colours beside it: those of the theme may have been set one by one. */
export interface Draft {
  theme: Theme;
  quick: QuickChoice;
}

const LONGEST_NAME = 40;

const quickOf = ({ background, accent, bubbleOwn }: ThemeColors): QuickChoice => ({
  background,
  accent,
  bubbleOwn,
});

export const draftOf = (theme: Theme): Draft => ({ theme, quick: quickOf(theme.colors) });

/** What a new theme begins with. */
export const newTheme = (like: Theme): Theme => ({
  ...like,
  id: "new",
  name: "",
  builtin: false,
  mine: true,
  installed: false,
  author: null,
});

const change = (draft: Draft, changes: Partial<Theme>): Draft => ({
  ...draft,
  theme: { ...draft.theme, ...changes },
});

export const rename = (draft: Draft, name: string): Draft =>
  change(draft, { name: cutText(name, LONGEST_NAME) });

export const setColor = (draft: Draft, key: keyof ThemeColors, color: string): Draft =>
  change(draft, { colors: { ...draft.theme.colors, [key]: color } });

export const setBase = (draft: Draft, base: Theme["base"]): Draft => change(draft, { base });

export const setShape = (draft: Draft, shape: Partial<ThemeShape>): Draft =>
  change(draft, { shape: { ...draft.theme.shape, ...shape } });

/** Derives every colour anew, also those that were set one by one. */
export function setQuick(draft: Draft, changes: Partial<QuickChoice> & { base?: Theme["base"] }): Draft {
  const { base = draft.theme.base, ...colors } = changes;
  const quick = { ...draft.quick, ...colors };
  return { quick, theme: { ...draft.theme, base, colors: deriveThemeColors({ base, ...quick }) } };
}

/** Goes on from a built-in theme; the name stays. */
export function startFrom(draft: Draft, { base, colors, shape }: Theme): Draft {
  const theme = { ...draft.theme, base, colors: { ...colors }, shape: { ...shape } };
  return { theme, quick: quickOf(colors) };
}

export const setStyle = (draft: Draft, style: ThemeStyle): Draft =>
  change(draft, { shape: { ...SHAPE_PRESETS[style] } });
