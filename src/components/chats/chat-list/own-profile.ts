/*
 * Keeps the user's own profile loaded while a component shows it. The hook returns what the
 * profile store holds, and its effect fills that store through loadProfile: on mount, for another
 * user id, and when the page becomes visible with a stale profile.
 */
import { useEffect } from "react";
import { listen } from "@/platform/cleanup";
import { currentLanguage, translate } from "@/platform/i18n";
import { appLog, describeLogValue } from "@/platform/log";
import { toast } from "@/platform/toast";
import { mediaUrl } from "@/server/api";
import type { ProfileRecord } from "@/server/api/records";
import { prefetchImage } from "@/server/cache";
import { changeProfile, isProfileFresh, loadOwnProfile, ownProfile, useOwnProfile } from "@/stores/profile";

async function loadProfile(userId: string, isShown: () => boolean): Promise<void> {
  const profile = isProfileFresh(userId) ? ownProfile.get() : await loadOwnProfile(isShown);
  if (!profile) {
    appLog.warn("No valid user profile found");
    return;
  }
  if (!profile.language) void changeProfile("language", currentLanguage());
  // Either picture may be missing; the others are fetched ahead, so that they are at hand when
  // drawn.
  for (const url of [profile.avatar_url, profile.cover_url]) if (url) prefetchImage(mediaUrl(url));
}

/** The own profile: the cached one first, then the server's, asked for anew when the page comes back into view. */
export function useFreshProfile(userId: string): ProfileRecord | null {
  const profile = useOwnProfile();

  useEffect(() => {
    // Handed on as a function, so that a load still running sees the change to false after
    // unmounting or a new user id.
    let isWanted = true;
    const load = async () => {
      try {
        await loadProfile(userId, () => isWanted);
      } catch (error) {
        appLog.warn(`own profile: ${describeLogValue(error)}`);
        // With a profile already in the store the failure is only logged.
        if (isWanted && !ownProfile.get()) toast.error(translate("Не удалось загрузить профиль"));
      }
    };
    void load();
    const undo = listen(document, "visibilitychange", () => {
      if (document.visibilityState === "visible" && !isProfileFresh(userId)) void load();
    });
    return () => {
      isWanted = false;
      undo();
    };
  }, [userId]);

  return profile;
}
