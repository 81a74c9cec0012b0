// Placeholder until the theme engine is built: the door's names and types stand.
import type { Theme } from "@/lib/api/records";

export const BUILTIN_THEMES: readonly Theme[] = [];
export const OFFERED_THEMES: readonly Theme[] = [];
const NO_THEME = {
  id: "mint",
  base: "light",
  colors: {},
  shape: { style: "soft", rowCards: false, floatingNav: true },
} as unknown as Theme;
export const initTheme = (): void => {};
export const getActiveTheme = (): Theme => NO_THEME;
/** The theme that the client shows: the tried-on one while a try-on runs. */
export const useTheme = (): Theme => NO_THEME;
/** The soft look (mask icons, glass headers, pills) in place of the plain one. */
export const useSoftStyle = (): boolean => useTheme().shape.style === "soft";
export const selectTheme = (_theme: Theme, _push = true): void => {};
export interface ThemeTryOn {
  theme: Theme;
  from: string;
}
export const useThemeTryOn = (): ThemeTryOn | null => null;
export const setThemeTryOn = (_theme: Theme | null, _from = ""): void => {};
export const syncActiveThemeFromServer = async (_id: string | null | undefined): Promise<void> => {};
/**
 * Counts the choices that the user made here. Take it before a profile is asked for and hand it back with the
 * reply's `active_theme`: an older reply must not undo a newer choice.
 */
export const themeChoices = (): number => 0;
export const applyThemeVars = (_element: HTMLElement, _theme: Theme): void => {};
