/**
 * Whom the user has blocked. Nothing of theirs is shown or sounds: whatever shows a person, or tells of one, asks here.
 * The list comes with the live data.
 */
import { useEffect } from "react";
import { Cleanup } from "@/platform/cleanup";
import { on } from "@/platform/events";
import { createStore, useStore } from "@/platform/store";
import { firstApi as api } from "@/server/api";

const blocked = createStore<ReadonlySet<string>>(new Set());
/** True once the list has come, or couldn't be had. */
const isAnswered = createStore(false);

/** A notification waits for the list, and no longer than this. */
const PATIENCE_MS = 5000;
/** The connection opens soon after the start: a list this young is as good as a new one. */
const FRESH_MS = 10_000;

let isAsked = false;
let askedAt = 0;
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

/** Rises when the account's data ends: an answer asked for before belongs to the account that was left. */
let turn = 0;
let loading: Promise<void> = Promise.resolve();

function loadOnce(): Promise<void> {
  if (!isAsked) {
    isAsked = true;
    loading = load();
  }
  return loading;
}

async function load(): Promise<void> {
  const asked = turn;
  askedAt = Date.now();
  changedMeanwhile = new Map();
  try {
    const people = await api.listBlocks.with({ limitMs: PATIENCE_MS })();
    if (asked !== turn) return;
    blocked.set(
      withChanges(
        people.map(({ id }) => id),
        changedMeanwhile,
      ),
    );
  } catch {
    if (asked === turn) isAsked = false; // the next question tries again
  } finally {
    if (asked === turn) isAnswered.set(true);
  }
}

/** Holds the list for whoever is signed in, until undone. */
export function followBlocks(): () => void {
  const cleanup = new Cleanup();
  // also what was blocked on another device while this one was away
  cleanup.add(
    on("velk:socket-open", () => {
      if (isAnswered.get() && Date.now() - askedAt > FRESH_MS) isAsked = false;
      void loadOnce();
    }),
  );
  cleanup.add(() => {
    turn += 1;
    isAsked = false;
    isAnswered.set(false);
    blocked.set(new Set());
  });
  void loadOnce();
  return () => cleanup.run();
}

/** For sounds and notifications, which can't be taken back: waits until the list has come. */
export async function isKnownAsBlocked(userId: string): Promise<boolean> {
  await loadOnce();
  return blocked.get().has(userId);
}

/** The ids of blocked people. */
export function useBlockedUsers(): ReadonlySet<string> {
  useEffect(() => void loadOnce(), []);
  return useStore(blocked);
}

/** False while the list is on its way: a full-screen effect can't be taken back, and waits for this. */
export function useBlockedAnswer(): boolean {
  useEffect(() => void loadOnce(), []);
  return useStore(isAnswered);
}

/** The same for one person; the screen is drawn anew only when the answer changes. */
export const useIsBlocked = (userId: string | undefined): boolean =>
  useStore(blocked, (ids) => ids.has(userId ?? ""));

/** The same outside of components. */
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
