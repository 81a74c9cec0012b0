import { useEffect, useState } from "react";
import { after } from "@/platform/cleanup";
import { lazySheet } from "@/platform/lazy";
import { isTextFocused } from "@/platform/viewport";
import type { ProfileRecord } from "@/server/api/records";
import { isOnboarded, markEmailPromptShown, shouldPromptEmail } from "@/stores/onboarding";
import { loadOwnProfile, ownProfile } from "@/stores/profile";

const EmailPrompt = lazySheet(() => import("./EmailPrompt"));

/** The chat list comes first. */
const DELAY_MS = 2500;

/** Without a cached profile only the device's own flag can speak against the offer. */
const mayBeDue = () => isOnboarded() && shouldPromptEmail(ownProfile.get() ?? { id: "?" });
/** The terms gate covers everything and asks first. */
const meetsGate = (profile: ProfileRecord) => profile.terms_accepted_at === null;

/** The offer takes the focus: in the middle of a message the next words would be lost. */
function isWriting(): boolean {
  if (!isTextFocused()) return false;
  const { value, textContent } = document.activeElement as HTMLInputElement;
  return Boolean(value || textContent);
}

/** Offers a recovery address some time after the sign-in; the chat page mounts it. */
export function EmailPromptSheet() {
  const [profile, setProfile] = useState<ProfileRecord | null>(null);
  const [isOpen, setOpen] = useState(true);

  useEffect(() => {
    if (!mayBeDue()) return;
    let isWanted = true;
    const offer = async () => {
      const fresh = await loadOwnProfile(() => isWanted).catch(() => null);
      if (!shouldPromptEmail(fresh) || !fresh || meetsGate(fresh)) return;
      // not marked as shown when its code can't be loaded: it comes another day
      if (!(await EmailPrompt.prefetch()) || !isWanted) return;
      const show = () => {
        if (isWriting()) {
          stop = after(DELAY_MS, show);
          return;
        }
        markEmailPromptShown();
        setProfile(fresh);
      };
      show();
    };
    let stop = after(DELAY_MS, offer);
    return () => {
      isWanted = false;
      stop();
    };
  }, []);

  return profile && <EmailPrompt open={isOpen} profile={profile} onClose={() => setOpen(false)} />;
}
