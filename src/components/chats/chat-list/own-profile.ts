import { useEffect } from "react";
import { listen } from "@/platform/cleanup";
import { currentLanguage, translate } from "@/platform/i18n";
import { appLog, describeLogValue } from "@/platform/log";
import { toast } from "@/platform/toast";
import { mediaUrl } from "@/server/api";
import type { ProfileRecord } from "@/server/api/records";
import { prefetchImage } from "@/server/cache";
import { changeProfile, loadOwnProfile, ownProfile, useOwnProfile } from "@/stores/profile";

/** A page that comes back into view sooner than this still has a fresh profile. */
const FRESH_MS = 20_000;

async function loadProfile(isShown: () => boolean): Promise<void> {
  const profile = await loadOwnProfile(isShown);
  if (!profile) {
    appLog.warn("No valid user profile found");
    return;
  }
  if (!profile.language) void changeProfile("language", currentLanguage());
  for (const url of [profile.avatar_url, profile.cover_url]) if (url) prefetchImage(mediaUrl(url));
}

/** The own profile: the cached one first, then the server's, again when the page comes back into view. */
export function useFreshProfile(userId: string): ProfileRecord | null {
  const profile = useOwnProfile();

  // biome-ignore lint/correctness/useExhaustiveDependencies: another user has another profile
  useEffect(() => {
    let isWanted = true;
    let loadedAt = Date.now();
    const load = async () => {
      try {
        await loadProfile(() => isWanted);
      } catch (error) {
        appLog.warn(`own profile: ${describeLogValue(error)}`);
        if (isWanted && !ownProfile.get()) toast.error(translate("Не удалось загрузить профиль"));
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

  return profile;
}
