import { lazy } from "react";

export { CodeInput, isWholeCode } from "./CodeInput";
export { EmailBindForm, type EmailBindFormProps } from "./EmailBindForm";
export { EmailPromptSheet } from "./EmailPromptSheet";

/** The page /profile/email. */
export const ProfileEmail = lazy(() => import("./ProfileEmail"));
