/*
 * Loads the user's own record and passes it on to the store, the cache, the language and the
 * settings.
 */
import { adoptProfileLanguage } from "@/platform/i18n";
import { api } from "@/server/api";
import type { ProfileRecord } from "@/server/api/records";
import { readCache, writeCache } from "@/server/cache";
import { adoptProfileSettings, withNewerChanges } from "@/stores/settings";
import { keepIdentity } from "./identity";
import { ownProfile } from "./state";

export const holdProfile = (profile: ProfileRecord): void =>
  ownProfile.set((held) => keepIdentity(held, profile));

/** The own record from the server, for everybody who reads one; null when the reply is none. */
export async function loadOwnProfile(): Promise<ProfileRecord | null> {
  // Has to be read before the request: during the wait the cached record may change.
  const before = readCache("user");
  const reply = await api.getProfile();
  if (!reply?.id) return null;
  // From here on the merged record is used, not the bare reply, so that all who take it agree.
  const profile = withNewerChanges(reply, before);
  holdProfile(profile);
  writeCache("user", profile);
  adoptProfileLanguage(profile);
  adoptProfileSettings(profile);
  return profile;
}
