import { MissingPart } from "@/components/kit";
import { lazyPart } from "@/platform/lazy";

/** The page /onboarding. Not React's `lazy`: that shows an empty page first, even when the code is there already. */
export const Onboarding = lazyPart(
  () => import("./Onboarding"),
  ({ hasFailed }) => hasFailed && <MissingPart />,
);
