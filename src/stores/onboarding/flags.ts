import { writeStored } from "@/platform/storage";
import type { ProfileRecord } from "@/server/api/records";
import { changeProfile, ownProfile } from "@/stores/profile";

const ONBOARDED_KEY = "velk:onboarded";
const PROMPT_SHOWN_KEY = "velk:email-prompt-shown";

/** A device that can't remember counts as marked: else the same questions came at every start. */
function isMarked(key: string): boolean {
  try {
    return localStorage.getItem(key) === "1";
  } catch {
    return true;
  }
}

/** The first-run wizard has been finished on this device. */
export const isOnboarded = (): boolean => isMarked(ONBOARDED_KEY);
export const markOnboarded = (): void => writeStored(ONBOARDED_KEY, "1", "device");

type PromptFields = Pick<ProfileRecord, "id" | "email_verified" | "email_prompt_off">;

/** Whether to offer this person a recovery address now: at most once between two sign-ins. */
export function shouldPromptEmail(profile: PromptFields | null | undefined): boolean {
  if (!profile?.id || profile.email_verified || profile.email_prompt_off) return false;
  return !isMarked(PROMPT_SHOWN_KEY);
}
export const markEmailPromptShown = (): void => writeStored(PROMPT_SHOWN_KEY, "1", "device");
/** After a sign-in the offer may come again. */
export const resetEmailPrompt = (): void => writeStored(PROMPT_SHOWN_KEY, null);

/** "Don't show again": on this device at once, on the others when the server hears of it. */
export function disableEmailPrompt(profile: ProfileRecord | null | undefined): void {
  markEmailPromptShown();
  if (!profile?.id) return;
  if (ownProfile.get()?.id !== profile.id) ownProfile.set(profile);
  void changeProfile("email_prompt_off", true);
}
