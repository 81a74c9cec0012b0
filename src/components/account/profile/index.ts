import { lazy } from "react";
import { lazyScreen } from "@/platform/lazy";

export { useFreshRecord } from "./fresh-record";
export { SettingsFrame } from "./SettingsFrame";
export { useWholePage } from "./whole-page";

/** The page /profile. */
export const Profile = lazyScreen(() => import("./hub/Profile"));
/** /profile/edit */
export const ProfileEdit = lazy(() => import("./edit/ProfileEdit"));
/** /profile/language */
export const ProfileLanguage = lazy(() => import("./language/ProfileLanguage"));
/** /profile/aura */
export const ProfileAura = lazy(() => import("./aura/ProfileAura"));
/** /profile/bugreport */
export const ProfileBugReport = lazy(() => import("./report/ProfileBugReport"));
/** /profile/devices */
export const ProfileDevices = lazy(() => import("./devices/ProfileDevices"));
/** /profile/delete */
export const ProfileDeleteAccount = lazy(() => import("./deletion/ProfileDeleteAccount"));
