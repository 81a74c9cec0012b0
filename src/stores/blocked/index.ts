/** Whom the user has blocked. Their messages and posts are hidden. */
import { useEffect } from "react";
import { createStore, useStore } from "@/platform/store";
import { api } from "@/server/api";

const blocked = createStore<ReadonlySet<string>>(new Set());
/** The list has come, or won't for now. */
const isAnswered = createStore(false);

let isAsked = false;
/** Blocked or unblocked while the list was on its way: the list may not know of it yet. */
let changedMeanwhile = new Map<string, boolean>();

function withChanges(ids: Iterable<string>, changes: Iterable<[string, boolean]>): ReadonlySet<string> {
  const next = new Set(ids);
  for (const [id, isBlocked] of changes) {
    if (isBlocked) next.add(id);
    else next.delete(id);
  }
  return next;
}

async function loadOnce(): Promise<void> {
  if (isAsked) return;
  isAsked = true;
  changedMeanwhile = new Map();
  try {
    const people = await api.listBlocks();
    blocked.set(
      withChanges(
        people.map(({ id }) => id),
        changedMeanwhile,
      ),
    );
  } catch {
    isAsked = false; // the next screen that asks tries again
  } finally {
    isAnswered.set(true);
  }
}

/** The ids of blocked people; asked for when the first screen wants them. */
export function useBlockedUsers(): ReadonlySet<string> {
  useEffect(() => void loadOnce(), []);
  return useStore(blocked);
}

/** For what can't be taken back once it was seen: whether `useBlockedUsers` tells more than that nobody knows yet. */
export function useBlockedAnswer(): boolean {
  useEffect(() => void loadOnce(), []);
  return useStore(isAnswered);
}

/** For whoever works with messages that stand on a screen, which has asked for the list by then. */
export const isUserBlocked = (userId: string | undefined): boolean => blocked.get().has(userId ?? "");

/** Notes what the server has been told already. */
export function setBlockedLocal(userId: string, isBlocked: boolean): void {
  changedMeanwhile.set(userId, isBlocked);
  blocked.set((ids) => withChanges(ids, [[userId, isBlocked]]));
}

/** Blocks a person or lets them in again; the screens follow once the server has agreed. */
export async function changeBlock(userId: string, isBlocked: boolean): Promise<void> {
  await (isBlocked ? api.blockUser(userId) : api.unblockUser(userId));
  setBlockedLocal(userId, isBlocked);
}
