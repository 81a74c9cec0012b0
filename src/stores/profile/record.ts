import { listen } from "@/platform/cleanup";
import { on } from "@/platform/events";
import { keepIdentity } from "@/platform/identity";
import { createLazyStore, type Store, useStore } from "@/platform/store";
import type { ProfileRecord } from "@/server/api/records";
import { isCacheKey, readCache, writeCache } from "@/server/cache";

// read at the first use: a start that finds traces of another account wipes them before
const held = createLazyStore<ProfileRecord | null>(() => readCache("user"));

/**
 * The user's own record; null until it was loaded once on this device. The cached copy is only for the next start:
 * where nothing can be stored, settings still hold until the page closes.
 */
export const ownProfile: Store<ProfileRecord | null> = {
  get: held.get,
  subscribe: held.subscribe,
  set(next) {
    const before = held.get();
    held.set((current) => keepIdentity(current, typeof next === "function" ? next(current) : next));
    const after = held.get();
    if (after && after !== before) writeCache("user", after);
  },
};

export const useOwnProfile = (): ProfileRecord | null => useStore(ownProfile);

/** Counts local changes; `changedAt` has each field's last one. Tells whether a reply is older than a change. */
let changes = 0;
const changedAt = new Map<string, number>();

export const countChanges = (): number => changes;
export const hasChangedSince = (field: string, count: number): boolean => (changedAt.get(field) ?? 0) > count;

export function noteChange(field: string): void {
  changes += 1;
  changedAt.set(field, changes);
}

/** Changes fields of the held record, such as those that the server has just told. */
export function patchOwnProfile(fields: Partial<ProfileRecord>): void {
  for (const field of Object.keys(fields)) noteChange(field);
  ownProfile.set((record) => record && { ...record, ...fields });
}

on("velk:session-cleared", () => held.set(null));
on("velk:profile-patch", patchOwnProfile);

// a setting changed in another tab holds in this one
if (typeof window !== "undefined") {
  listen(window, "storage", ({ key }: StorageEvent) => {
    const record = isCacheKey("user", key) ? readCache("user") : null;
    held.set((own) => (record && record.id === own?.id ? keepIdentity(own, record) : own));
  });
}
