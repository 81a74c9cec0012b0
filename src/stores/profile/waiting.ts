import { listen } from "@/platform/cleanup";
import { on } from "@/platform/events";
import { readStoredJson, writeStored } from "@/platform/storage";
import type { ProfileChanges, ProfileRecord } from "@/server/api/records";

const STORAGE_KEY = "velk:profile-unsent";

/** A change of one field that the server hasn't agreed to yet. */
export interface WaitingChange {
  /** Tells it from a newer one of the same field. */
  id: string;
  userId: string;
  value: unknown;
  send: ProfileChanges;
  /** The server's last value: a refused change goes back to it. */
  agreed: unknown;
  tellScreens: boolean;
}

export type Field = keyof ProfileRecord;
type Waiting = { readonly [Key in Field]?: WaitingChange };

function readWaiting(): Waiting {
  const stored = readStoredJson(STORAGE_KEY);
  return typeof stored === "object" && stored !== null ? (stored as Waiting) : {};
}

/** Read from the storage at the first use. Changes of an earlier run go out with this run's first connection. */
let waiting: Waiting | undefined;

/** The newest waiting change of each field, other tabs' included: each tab stores all fields at once. */
export function allWaiting(): Waiting {
  waiting ??= readWaiting();
  return waiting;
}

/** Without a change nothing waits for the field any more. */
export function setWaiting(field: Field, change: WaitingChange | undefined): void {
  const { [field]: _, ...others } = allWaiting();
  waiting = change ? { ...others, [field]: change } : others;
  writeStored(STORAGE_KEY, Object.keys(waiting).length > 0 ? JSON.stringify(waiting) : null, "account");
}

export const isNewest = (field: Field, change: WaitingChange): boolean =>
  allWaiting()[field]?.id === change.id;

on("velk:session-cleared", () => {
  waiting = undefined;
});
if (typeof window !== "undefined") {
  listen(window, "storage", ({ key }: StorageEvent) => {
    if (key === STORAGE_KEY) waiting = undefined;
  });
}
