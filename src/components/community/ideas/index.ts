/** The board where people suggest what to make better. */
import { lazyScreen } from "@/components/kit";

/** /profile/ideas */
export const ProfileIdeas = lazyScreen(() => import("./ProfileIdeas"));
