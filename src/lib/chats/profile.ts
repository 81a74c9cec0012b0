import { api } from "@/lib/api";
import type { ProfileRecord } from "@/lib/api/records";
import { readCache, writeCache } from "@/lib/cache";
import { adoptProfileLanguage } from "@/lib/i18n";
import { adoptProfileSettings, withNewerChanges } from "@/lib/settings";
import { keepIdentity } from "./identity";
import { ownProfile } from "./state";

export const holdProfile = (profile: ProfileRecord): void =>
  ownProfile.set((held) => keepIdentity(held, profile));

/** The own record from the server, for everybody who reads one; null when the reply is none. */
export async function loadOwnProfile(): Promise<ProfileRecord | null> {
  const before = readCache("user");
  const reply = await api.getProfile();
  if (!reply?.id) return null;
  const profile = withNewerChanges(reply, before);
  holdProfile(profile);
  writeCache("user", profile);
  adoptProfileLanguage(profile);
  adoptProfileSettings(profile);
  return profile;
}
