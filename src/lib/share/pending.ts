import { raise } from "@/lib/events";

/** What another app shared into the client; never both empty. */
export interface SharedPayload {
  files: File[];
  text: string | null;
}

export const SHARE_PENDING_EVENT = "velk:share-pending";

let pending: { payload: SharedPayload; target: string | null } | null = null;

/** Lets content wait for the composer of its target: a chat's id, "wall", or null for whichever opens first. */
export function setPendingShare(payload: SharedPayload | null, target: string | null = null): void {
  pending = payload && { payload, target };
  if (payload) raise(SHARE_PENDING_EVENT);
}

/** Hands the waiting content to its target, once. */
export function takeSharedPayload(target: string): SharedPayload | null {
  if (!pending || (pending.target !== null && pending.target !== String(target))) return null;
  const { payload } = pending;
  pending = null;
  return payload;
}
