import { lazyScreen } from "@/components/kit";

export { useFreshRecord } from "./fresh-record";
export { SettingsFrame } from "./SettingsFrame";
export { useWholePage } from "./whole-page";

/** The page /profile. */
export const Profile = lazyScreen(() => import("./hub/Profile"));
/** /profile/edit */
export const ProfileEdit = lazyScreen(() => import("./edit/ProfileEdit"));
/** /profile/language */
export const ProfileLanguage = lazyScreen(() => import("./language/ProfileLanguage"));
/** /profile/aura */
export const ProfileAura = lazyScreen(() => import("./aura/ProfileAura"));
/** /profile/bugreport */
export const ProfileBugReport = lazyScreen(() => import("./report/ProfileBugReport"));
/** /profile/devices */
export const ProfileDevices = lazyScreen(() => import("./devices/ProfileDevices"));
/** /profile/delete */
export const ProfileDeleteAccount = lazyScreen(() => import("./deletion/ProfileDeleteAccount"));
