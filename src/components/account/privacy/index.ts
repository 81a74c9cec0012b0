import { lazyScreen } from "@/components/kit";

/** The page /profile/privacy. */
export const ProfilePrivacy = lazyScreen(() => import("./ProfilePrivacy"));
/** The page /profile/saved-access. */
export const ProfileSavedAccess = lazyScreen(() => import("./ProfileSavedAccess"));
