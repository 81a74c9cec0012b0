import { lazy } from "react";
import { lazyScreen } from "@/platform/lazy";

export { SettingsFrame } from "./SettingsFrame";

/** The page /profile. */
export const Profile = lazyScreen(() => import("./hub/Profile"));
/** /profile/edit */
export const ProfileEdit = lazy(() => import("./edit/ProfileEdit"));
/** /profile/language */
export const ProfileLanguage = lazy(() => import("./language/ProfileLanguage"));
