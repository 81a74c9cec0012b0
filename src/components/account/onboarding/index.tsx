import { MissingPart } from "@/components/kit";
import { lazyPart } from "@/platform/lazy";

/** The page /onboarding. The page before it fetches its code; React's `lazy` would show an empty page all the same. */
export const Onboarding = lazyPart(
  () => import("./Onboarding"),
  ({ hasFailed }) => hasFailed && <MissingPart />,
);
