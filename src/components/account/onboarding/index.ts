import { lazyPart } from "@/platform/lazy";

/** The page /onboarding. The page before it fetches its code, and it must then stand at once. */
export const Onboarding = lazyPart(() => import("./Onboarding"));
