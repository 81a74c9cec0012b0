import { lazyScreen } from "@/components/kit";

/** The page /profile/appearance. */
export const ProfileAppearance = lazyScreen(() => import("./ProfileAppearance"));
/** The page /profile/themes/<id>, "new" for a theme to be made. */
export const ThemeEditor = lazyScreen(() => import("./editor/ThemeEditor"));
/** The page /t/<id>, which share links open. */
export const ThemePage = lazyScreen(() => import("./ThemePage"));
