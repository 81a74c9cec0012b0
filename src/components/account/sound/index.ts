import { lazy } from "react";

/** The page /profile/notifications. */
export const ProfileNotifications = lazy(() => import("./ProfileNotifications"));
/** The page /profile/microphone. */
export const ProfileMicrophone = lazy(() => import("./ProfileMicrophone"));
