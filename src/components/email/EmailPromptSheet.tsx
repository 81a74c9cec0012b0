import { lazy, Suspense, useEffect, useState } from "react";
import { api } from "@/lib/api";
import type { ProfileRecord } from "@/lib/api/records";
import { readCache } from "@/lib/cache";
import { after } from "@/lib/cleanup";
import { isOnboarded, markEmailPromptShown, shouldPromptEmail } from "@/lib/onboarding";

const EmailPrompt = lazy(() => import("./EmailPrompt"));

/** The chat list comes first. */
const DELAY_MS = 2500;

/** Without a cached profile only the device's own flag can speak against the offer. */
const mayBeDue = () => isOnboarded() && shouldPromptEmail(readCache("user") ?? { id: "?" });
/** The terms gate covers everything and asks first. */
const meetsGate = (profile: ProfileRecord) => profile.terms_accepted_at === null;

/** Offers a recovery address some time after the sign-in; the chat page mounts it. */
export function EmailPromptSheet() {
  const [profile, setProfile] = useState<ProfileRecord | null>(null);
  const [isOpen, setOpen] = useState(true);

  useEffect(() => {
    if (!mayBeDue()) return;
    let isWanted = true;
    const offer = async () => {
      const fresh = await api.getProfile().catch(() => null);
      if (!isWanted || !shouldPromptEmail(fresh) || !fresh || meetsGate(fresh)) return;
      markEmailPromptShown();
      setProfile(fresh);
    };
    const stop = after(DELAY_MS, offer);
    return () => {
      isWanted = false;
      stop();
    };
  }, []);

  if (!profile) return null;
  return (
    <Suspense>
      <EmailPrompt open={isOpen} profile={profile} onClose={() => setOpen(false)} />
    </Suspense>
  );
}
