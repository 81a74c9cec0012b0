import { adoptProfileLanguage } from "@/platform/i18n";
import { isTextFocused } from "@/platform/viewport";
import { firstApi as api } from "@/server/api";
import type { ProfileRecord } from "@/server/api/records";
import { countChanges, hasChangedSince, ownProfile } from "./record";
import { allWaiting, type Field, setWaiting, type WaitingChange } from "./waiting";

/** For this long after it was loaded the own record isn't asked for again. */
const FRESH_MS = 20_000;

let last = { id: "", loadedAt: 0 };

/** Whether this user's record has just come from the server. */
export const isProfileFresh = (userId: string): boolean =>
  last.id === userId && Date.now() - last.loadedAt < FRESH_MS;

type Listener = (profile: ProfileRecord) => void;
const listeners = new Set<Listener>();

/** For settings of this device that follow the account: hears of every freshly loaded own record. */
export function onProfileLoaded(listener: Listener): () => void {
  listeners.add(listener);
  return () => {
    listeners.delete(listener);
  };
}

/** The reply with newer values laid over it: those changed since the request, and those still waiting to be sent. */
function withNewerChanges(reply: ProfileRecord, askedAt: number): ProfileRecord {
  const held = ownProfile.get();
  if (held?.id !== reply.id) return reply;
  const newer = Object.entries(held).filter(([field]) => hasChangedSince(field, askedAt));
  const profile = { ...reply, ...Object.fromEntries(newer) };
  for (const [field, change] of Object.entries(allWaiting()) as Array<[Field, WaitingChange]>) {
    if (change.userId !== reply.id) continue;
    if (!hasChangedSince(field, askedAt)) setWaiting(field, { ...change, agreed: reply[field] });
    Object.assign(profile, { [field]: change.value });
  }
  return profile;
}

/**
 * Loads and keeps the own record; null when the reply has none. Takes over the account's language only while `isShown`
 * and nobody is typing; else the next load does.
 */
export async function loadOwnProfile(isShown: () => boolean = () => true): Promise<ProfileRecord | null> {
  const askedAt = countChanges();
  const reply = await api.getProfile();
  if (!reply?.id) return null;
  const profile = withNewerChanges(reply, askedAt);
  last = { id: profile.id, loadedAt: Date.now() };
  ownProfile.set(profile);
  if (isShown() && !isTextFocused()) adoptProfileLanguage(profile);
  for (const listener of listeners) listener(profile);
  return profile;
}
