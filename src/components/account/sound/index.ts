import { lazyScreen } from "@/components/kit";

/** The page /profile/notifications. */
export const ProfileNotifications = lazyScreen(() => import("./ProfileNotifications"));
/** The page /profile/microphone. */
export const ProfileMicrophone = lazyScreen(() => import("./ProfileMicrophone"));
