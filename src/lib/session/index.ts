// Placeholder until the ways out of an account are built: the door's names and types stand.
import type { ForceLogoutReason } from "@/lib/events";

/** The server ended the session: forgets everything of the account and starts the page anew. */
export const forceLogout = async (_reason: ForceLogoutReason = ""): Promise<void> => {};
/** The user leaves the account: ends the session, forgets everything and loads the sign-in page. */
export const signOut = async (_options?: { toast?: string }): Promise<void> => {};
export const clearAppCache = async (): Promise<void> => {};
/** The text of the toast that the last way out left for the sign-in page, given once. */
export const takeFarewell = (): string | null => null;
/** True from the first step of leaving on. */
export const isLeaving = (): boolean => false;
/** Repeats a wipe that an earlier run began and couldn't finish; before the first render and before a sign-in. */
export const finishWipe = async (): Promise<void> => {};
