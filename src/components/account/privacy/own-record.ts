import { useEffect } from "react";
import { translate } from "@/platform/i18n";
import { toast } from "@/platform/toast";
import type { ProfileRecord } from "@/server/api/records";
import { loadOwnProfile } from "@/stores/chats";
import { changeProfile, useOwnProfile } from "@/stores/settings";

/** The own record, brought up to date when the page opens; null before there is any. */
export function useFreshProfile(): ProfileRecord | null {
  useEffect(() => {
    loadOwnProfile().catch(() => {}); // the one that is held stays
  }, []);
  return useOwnProfile();
}

/** Changes one setting at once; false when it was refused and is back as it was. */
export async function changeSetting<Key extends keyof ProfileRecord>(
  key: Key,
  value: ProfileRecord[Key],
): Promise<boolean> {
  const isSaved = await changeProfile(key, value);
  if (!isSaved) toast.error(translate("Не удалось сохранить"));
  return isSaved;
}
