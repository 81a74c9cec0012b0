import { lazy } from "react";
import { lazyScreen } from "@/platform/lazy";

/** The page /profile/notifications. */
export const ProfileNotifications = lazyScreen(() => import("./ProfileNotifications"));
/** The page /profile/microphone. */
export const ProfileMicrophone = lazy(() => import("./ProfileMicrophone"));
