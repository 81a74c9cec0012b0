import { readStored, writeStored } from "@/platform/storage";
import { loadOwnProfile, saveProfile } from "@/stores/profile";

const KEY = "velk:pending-aura";

/** Keeps a colour chosen during the first run until the profile has taken it. */
export const setPendingAura = (color: string): void => writeStored(KEY, color, "account");

/** Gives the kept colour to a profile that has none. After a failure the next sign-in tries again. */
export async function applyPendingAura(): Promise<void> {
  const color = readStored(KEY);
  if (!color) return;
  try {
    const profile = await loadOwnProfile(() => false);
    if (profile && !profile.aura_color) await saveProfile({ aura_color: color });
  } catch {
    return;
  }
  writeStored(KEY, null);
}
