import { beforeLeaving } from "@/server/session";

/** What stops each upload, by the key of its row. */
const aborts = new Map<string, AbortController>();
let isWatching = false;

function stopAll(): void {
  for (const controller of aborts.values()) controller.abort();
  aborts.clear();
}

export const uploadAborts = {
  /** The signal for a new upload; one that still runs for the same row ends. */
  start(key: string): AbortSignal {
    if (!isWatching) beforeLeaving(stopAll);
    isWatching = true;
    aborts.get(key)?.abort();
    const controller = new AbortController();
    aborts.set(key, controller);
    return controller.signal;
  },
  cancel(key: string): void {
    aborts.get(key)?.abort();
    aborts.delete(key);
  },
  /** An upload has ended; a newer one of the same row keeps its own. */
  done(key: string, signal: AbortSignal): void {
    if (aborts.get(key)?.signal === signal) aborts.delete(key);
  },
};
