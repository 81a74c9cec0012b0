import { useEffect, useState } from "react";
import { listen } from "@/platform/cleanup";
import { currentLanguage, translate } from "@/platform/i18n";
import { appLog, describeLogValue } from "@/platform/log";
import { toast } from "@/platform/toast";
import { api, mediaUrl } from "@/server/api";
import type { ProfileRecord } from "@/server/api/records";
import { prefetchImage, readCache } from "@/server/cache";
import { loadOwnProfile } from "@/stores/chats";
import { useOwnProfile } from "@/stores/settings";

/** A page that comes back into view sooner than this still has a fresh profile. */
const FRESH_MS = 20_000;

async function loadProfile(): Promise<ProfileRecord | null> {
  const profile = await loadOwnProfile();
  if (!profile) {
    appLog.warn("No valid user profile found");
    return null;
  }
  if (!profile.language) api.updateProfile(profile.id, { language: currentLanguage() }).catch(() => {});
  for (const url of [profile.avatar_url, profile.cover_url]) if (url) prefetchImage(mediaUrl(url));
  return profile;
}

/** The own profile: the cached one first, then the server's, again when the page comes back into view. */
export function useFreshProfile(userId: string): ProfileRecord | null {
  const cached = useOwnProfile();
  // where the storage is closed, the cache stays empty
  const [loaded, setLoaded] = useState<ProfileRecord | null>(null);

  // biome-ignore lint/correctness/useExhaustiveDependencies: another user has another profile
  useEffect(() => {
    let isWanted = true;
    let loadedAt = Date.now();
    const load = async () => {
      try {
        const profile = await loadProfile();
        if (isWanted && profile) setLoaded(profile);
      } catch (error) {
        appLog.warn(`own profile: ${describeLogValue(error)}`);
        if (isWanted && !readCache("user")) toast.error(translate("Не удалось загрузить профиль"));
      }
    };
    void load();
    const undo = listen(document, "visibilitychange", () => {
      if (document.visibilityState !== "visible" || Date.now() - loadedAt < FRESH_MS) return;
      loadedAt = Date.now();
      void load();
    });
    return () => {
      isWanted = false;
      undo();
    };
  }, [userId]);

  return cached ?? loaded;
}
