import { api } from "@/lib/api";
import type { ProfileRecord } from "@/lib/api/records";
import { readCache, writeCache } from "@/lib/cache";
import { adoptProfileLanguage } from "@/lib/i18n";
import { adoptProfileSettings } from "@/lib/settings";
import { isSameRecord, keepIdentity } from "./identity";
import { ownProfile } from "./state";

export const holdProfile = (profile: ProfileRecord): void =>
  ownProfile.set((held) => keepIdentity(held, profile));

/** Settings change the cached record; where the storage is closed only the held one is there. */
const latestProfile = (): ProfileRecord | null => readCache("user") ?? ownProfile.get();

/** What the user changed since: a reply that began before must not undo it. */
function changesSince(before: ProfileRecord | null): Partial<ProfileRecord> {
  const now = latestProfile();
  if (!before || before.id !== now?.id) return {};
  const changed = Object.entries(now).filter(
    ([key, value]) => !isSameRecord(before[key as keyof ProfileRecord], value),
  );
  return Object.fromEntries(changed);
}

/** The own record from the server, for everybody who reads one; null when the reply is none. */
export async function loadOwnProfile(): Promise<ProfileRecord | null> {
  const before = latestProfile();
  const reply = await api.getProfile();
  if (!reply?.id) return null;
  const profile = { ...reply, ...changesSince(before) };
  holdProfile(profile);
  writeCache("user", profile);
  adoptProfileLanguage(profile);
  adoptProfileSettings(profile);
  return profile;
}
