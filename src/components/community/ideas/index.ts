/** The board where people suggest what to make better. */
import { lazy } from "react";

/** /profile/ideas */
export const ProfileIdeas = lazy(() => import("./ProfileIdeas"));
