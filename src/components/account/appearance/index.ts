import { lazy } from "react";

/** The page /profile/appearance. */
export const ProfileAppearance = lazy(() => import("./ProfileAppearance"));
/** The page /profile/themes/<id>, "new" for a theme to be made. */
export const ThemeEditor = lazy(() => import("./editor/ThemeEditor"));
/** The page /t/<id>, which share links open. */
export const ThemePage = lazy(() => import("./ThemePage"));
