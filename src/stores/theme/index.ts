import { listen } from "@/platform/cleanup";
import { on } from "@/platform/events";
import { useStore } from "@/platform/store";
import { firstApi as api } from "@/server/api";
import type { Theme } from "@/server/api/records";
import { normalizeTheme } from "./normalize";
import { createThemeStore, shownTheme, type ThemeTryOn } from "./store";

export { applyThemeToDocument, switchThemeAnimated } from "./apply";
export {
  OFFERED_THEMES,
  RETIRED_THEME_IDS,
  resolveOfferedTheme,
  SHAPE_LIMITS,
  THEME_COLOR_KEYS,
} from "./catalog";
export { contrastRatio, ensureContrast, hexToHsl, mixColors, readableOn } from "./colors";
export { deriveThemeColors, type QuickColors, themeContrastWarnings } from "./derive";
export { BUILTIN_THEMES, SHAPE_PRESETS } from "./retired";
export type { ThemeTryOn } from "./store";
export { applyThemeVars, THEME_CSS_VARIABLES, themeCssVariables, themeDataAttributes } from "./variables";

export { normalizeTheme };

const store = createThemeStore({
  setActiveTheme: (id) => api.setActiveTheme(id),
  getTheme: (id) => api.getTheme(id),
});

/** Shows the stored theme; once, before the first render. */
export function initTheme(): void {
  store.init();
  on("velk:socket-open", store.tellAgain);
  on("velk:session-cleared", store.forgetAccount);
  listen(window, "storage", ({ key }: StorageEvent) => store.hearOtherTab(key));
}

/** The theme that the client shows: the tried-on one while a try-on runs. */
export const getActiveTheme = (): Theme => shownTheme(store.state.get());
export const useTheme = (): Theme => useStore(store.state, shownTheme);
/** The theme that the user chose, whatever is being tried on. */
export const getChosenTheme = (): Theme => store.state.get().active;
export const useChosenTheme = (): Theme => useStore(store.state, (state) => state.active);
/** The soft look (mask icons, glass headers, pills) in place of the plain one. */
export const useSoftStyle = (): boolean => useTheme().shape.style === "soft";

/** Makes a theme the user's choice; `push` tells the user's other devices too. */
export const selectTheme: (theme: Theme, push?: boolean) => void = store.select;

/** Sets the own and installed themes. Doesn't normalise them: the caller has to. */
export const setCustomThemes: (themes: readonly Theme[]) => void = store.setCustom;
export const getCustomThemes = (): readonly Theme[] => store.state.get().custom;
export const useCustomThemes = (): readonly Theme[] => useStore(store.state, (state) => state.custom);

/** Puts a theme first among the own and installed ones, in place of an older copy. */
export const keepCustomTheme = (theme: Theme): void =>
  setCustomThemes([theme, ...getCustomThemes().filter(({ id }) => id !== theme.id)]);
export const dropCustomTheme = (id: string): void =>
  setCustomThemes(getCustomThemes().filter((theme) => theme.id !== id));

/** Brings the list up to date; when that can't be, it stays as it is. */
export async function loadCustomThemes(): Promise<void> {
  const before = getCustomThemes();
  const themes = await api.listThemes().catch(() => null);
  // not when a theme was added or removed meanwhile: the reply doesn't know of it
  if (themes && getCustomThemes() === before) setCustomThemes(themes.map((theme) => normalizeTheme(theme)));
}

/** Adds somebody's theme to the user's list and switches to it. */
export async function installTheme(id: string): Promise<Theme> {
  const theme = normalizeTheme(await api.installTheme(id));
  keepCustomTheme(theme);
  selectTheme(theme);
  return theme;
}

/** Shows a theme without choosing it, or ends that with null; `from` is the editor's path to return to. */
export const setThemeTryOn: (theme: Theme | null, from?: string) => void = store.setTryOn;
export const getThemeTryOn = (): ThemeTryOn | null => store.state.get().tryOn;
export const useThemeTryOn = (): ThemeTryOn | null => useStore(store.state, (state) => state.tryOn);

/** Whether this device shares its theme with the user's others. */
export const setThemeSync: (on: boolean) => void = store.setSynced;
export const useThemeSync = (): boolean => useStore(store.state, (state) => state.isSynced);

/**
 * Counts the choices that the user made here. Take it before a profile is asked for and hand it back with the
 * reply's `active_theme`: an older reply must not undo a newer choice.
 */
export const themeChoices: () => number = store.countChoices;

/** Follows the profile's `active_theme`; `askedAt` is what `themeChoices` gave when that profile was asked for. */
export const syncActiveThemeFromServer: (id: string | null | undefined, askedAt?: number) => Promise<void> =
  store.follow;
