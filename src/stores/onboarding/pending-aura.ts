import { readStored, writeStored } from "@/platform/storage";
import { api } from "@/server/api";

const KEY = "velk:pending-aura";

/** Keeps a colour chosen during the first run until the profile has taken it. */
export const setPendingAura = (color: string): void => writeStored(KEY, color, "account");

/** Gives the kept colour to a profile that has none. After a failure the next sign-in tries again. */
export async function applyPendingAura(): Promise<void> {
  const color = readStored(KEY);
  if (!color) return;
  try {
    const { id, aura_color } = await api.getProfile();
    if (id && !aura_color) await api.updateProfile(id, { aura_color: color });
  } catch {
    return;
  }
  writeStored(KEY, null);
}
