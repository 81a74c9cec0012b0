import type { Readable } from "@/platform/store";

const busyCounts = new Map<string, number>();

/** Says that long work (an upload, a call, a recording) begins or ends; no new client is put in place meanwhile. */
export function markBusy(name: string, on: boolean): void {
  const count = (busyCounts.get(name) ?? 0) + (on ? 1 : -1);
  if (count > 0) busyCounts.set(name, count);
  else busyCounts.delete(name);
}

/** Runs the task and is busy until it has ended, well or badly. */
export async function runBusy<T>(name: string, task: () => Promise<T>): Promise<T> {
  markBusy(name, true);
  try {
    return await task();
  } finally {
    markBusy(name, false);
  }
}

/** Busy for as long as the store holds something that a reload would lose; gives the undo. */
export function busyWhile<T>(name: string, store: Readable<T>, isAtStake: (value: T) => boolean): () => void {
  let isMarked = false;
  const mark = (isWanted: boolean) => {
    if (isWanted !== isMarked) markBusy(name, isWanted);
    isMarked = isWanted;
  };
  const follow = () => mark(isAtStake(store.get()));
  const stop = store.subscribe(follow);
  follow();
  return () => {
    stop();
    mark(false);
  };
}

/** Whether work of this name is under way, or any at all. */
export function isBusy(name?: string): boolean {
  return name === undefined ? busyCounts.size > 0 : busyCounts.has(name);
}
