import { lazy } from "react";

/** The page /profile/privacy. */
export const ProfilePrivacy = lazy(() => import("./ProfilePrivacy"));
/** The page /profile/saved-access. */
export const ProfileSavedAccess = lazy(() => import("./ProfileSavedAccess"));
