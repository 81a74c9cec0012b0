import { useEffect } from "react";
import { translate } from "@/platform/i18n";
import { toast } from "@/platform/toast";
import type { ProfileRecord } from "@/server/api/records";
import { type ChangeOutcome, changeProfile, loadOwnProfile, useOwnProfile } from "@/stores/profile";

/** The own record, brought up to date when the page opens; null before there is any. */
export function useFreshProfile(): ProfileRecord | null {
  useEffect(() => {
    let isHere = true;
    loadOwnProfile(() => isHere).catch(() => {}); // the one that is held stays
    return () => {
      isHere = false;
    };
  }, []);
  return useOwnProfile();
}

/** Changes one setting at once, and says so when the server refused and it is back as it was. */
export async function changeSetting<Key extends keyof ProfileRecord>(
  key: Key,
  value: ProfileRecord[Key],
): Promise<ChangeOutcome> {
  const outcome = await changeProfile(key, value);
  if (outcome === "refused") toast.error(translate("Не удалось сохранить"));
  return outcome;
}
