import { lazy } from "react";

/** The page /onboarding. */
export const Onboarding = lazy(() => import("./Onboarding"));
