import type { ProfileRecord } from "@/server/api/records";
import { readCache, writeCache } from "@/server/cache";

/** Lays changed fields over the cached own profile; without one, the next load brings them. */
export function rememberProfile(changes: Partial<ProfileRecord>): void {
  const cached = readCache("user");
  if (cached?.id) writeCache("user", { ...cached, ...changes });
}
