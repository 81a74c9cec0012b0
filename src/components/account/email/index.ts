import { lazyScreen } from "@/components/kit";

export { CodeInput, isWholeCode } from "./CodeInput";
export { EmailBindForm } from "./EmailBindForm";
export { EmailPromptSheet } from "./EmailPromptSheet";

/** The page /profile/email. */
export const ProfileEmail = lazyScreen(() => import("./ProfileEmail"));
