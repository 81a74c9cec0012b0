import { useEffect, useEffectEvent } from "react";
import { createStore } from "@/platform/store";

interface BackAction {
  (): void;
  /** A screen without an address of its own: a browser's back button leaves it, too, on every device. */
  isScreen: boolean;
}

/** What is open and wants to be closed first, the last opened at the end. */
export const backActions = createStore<readonly BackAction[]>([]);

/** Until undone, the back action calls the handler instead of going back. */
export function addBackAction(handler: () => void, isScreen = false): () => void {
  const entry = Object.assign(() => handler(), { isScreen }); // the same handler may stand there twice
  backActions.set((open) => [...open, entry]);
  return () => backActions.set((open) => open.filter((other) => other !== entry));
}

/** While active, the back action calls the handler instead of going back. */
export function useBackAction(active: boolean, handler: () => void, isScreen = false): void {
  const act = useEffectEvent(handler);
  useEffect(() => {
    if (active) return addBackAction(() => act(), isScreen);
  }, [active, isScreen]);
}

/** Lets whatever was opened last close itself; false when nothing is open. */
export function backPreCheck(): boolean {
  const last = backActions.get().at(-1);
  last?.();
  return last !== undefined;
}

const phoneBackOwners = new Set<() => boolean>();

/**
 * Leaves the phone's back button to somebody else for as long as `isMine` says so (an open mini app has its own
 * history); gives the undo.
 */
export function ownPhoneBack(isMine: () => boolean): () => void {
  phoneBackOwners.add(isMine);
  return () => {
    phoneBackOwners.delete(isMine);
  };
}

export function isPhoneBackOwned(): boolean {
  return [...phoneBackOwners].some((isMine) => isMine());
}

/** The router's number of the current history entry. */
export function historyIndex(): number {
  const state: unknown = window.history.state;
  const index = typeof state === "object" && state !== null && "idx" in state ? state.idx : 0;
  return typeof index === "number" ? index : 0;
}

/** The paths of this run's screens, by the router's numbers of their history entries. */
const screens = new Map<number, string>();

export const noteScreen = (path: string): void => void screens.set(historyIndex(), path);

/** Where one step back leads, as far as this run has been there. */
export const screenBefore = (): string | undefined => screens.get(historyIndex() - 1);

/** One screen back. Pages in frames, such as mini apps, leave history entries behind; `navigation.back` skips them. */
export function stepBack(): void {
  const { navigation } = window as Partial<Window>;
  if (!navigation) {
    window.history.back();
    return;
  }
  const { committed, finished } = navigation.back();
  // both promises fail when another navigation interrupts this one, which is no error
  committed?.catch(() => {});
  finished?.catch(() => {});
}

let startIndex: number | undefined;

/**
 * Where this run of the client began: earlier entries belong to other sites or runs. Read first when the routed
 * tree is drawn, since a live update puts back its history entry just before; never again, since the tree is
 * rebuilt while the client runs.
 */
export function startHistoryIndex(): number {
  startIndex ??= historyIndex();
  return startIndex;
}
