import { lazyScreen } from "@/components/kit";

/** The page /onboarding. */
export const Onboarding = lazyScreen(() => import("./Onboarding"));
