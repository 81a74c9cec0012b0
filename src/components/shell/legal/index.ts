/** The terms of use and the privacy policy: their texts load with the first screen that shows them. */
import { lazyScreen } from "@/components/kit";
import { lazySheet } from "@/platform/lazy";

export { APP_NAME } from "./constants";
export { TermsGate } from "./gate";

/** A document over the whole screen, for layers above other screens. */
export const LegalView = lazySheet(async () => ({ default: (await import("./LegalView")).LegalView }));
/** The page of /terms and /privacy. */
export const LegalRoutePage = lazyScreen(() => import("./LegalView"));
