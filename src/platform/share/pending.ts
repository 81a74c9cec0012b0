import { raise } from "@/platform/events";

/** What another app shared into the client; never both empty. */
export interface SharedPayload {
  files: File[];
  text: string | null;
}

const SHARE_PENDING_EVENT = "velk:share-pending";

interface PendingShare {
  payload: SharedPayload;
  /** A chat's id, "wall", or null for any. */
  target: string | null;
}
let pending: PendingShare | null = null;

/** Lets content wait for the composer of its target. */
export function setPendingShare(payload: SharedPayload | null, target: string | null = null): void {
  pending = payload && { payload, target };
  if (payload) raise(SHARE_PENDING_EVENT);
}

/** Hands the waiting content to its target, once. */
export function takeSharedPayload(target: string): SharedPayload | null {
  if (!pending || (pending.target !== null && String(pending.target) !== String(target))) return null;
  const { payload } = pending;
  pending = null;
  return payload;
}
