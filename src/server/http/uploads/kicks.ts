import { listen } from "@/platform/cleanup";
import { appLog } from "@/platform/log";
import { wait } from "../waiting";

/** A connection seldom survives a longer absence, though it may look open. */
const LONG_HIDDEN_MS = 3000;

/** Wakes every chunk request in flight and every wait between two. */
const uploadKicks = new Set<() => void>();

export function onKick(kick: () => void): () => void {
  uploadKicks.add(kick);
  return () => {
    uploadKicks.delete(kick);
  };
}

/** Ends when the time has passed, when kicked, or when the signal fires; the caller looks at the signal. */
export const kickableDelay = (ms: number, signal?: AbortSignal): Promise<void> => wait(ms, signal, onKick);

/** Wakes what may hang when the client comes back to the screen. */
export function watchReturns(): void {
  let hiddenAt = Date.now();
  listen(document, "visibilitychange", () => {
    if (document.visibilityState === "hidden") {
      hiddenAt = Date.now();
      return;
    }
    if (Date.now() - hiddenAt <= LONG_HIDDEN_MS || uploadKicks.size === 0) return;
    appLog.info(`upload: вернулись на экран — повисшие куски заново (${uploadKicks.size})`);
    for (const kick of [...uploadKicks]) kick();
  });
}

if (typeof document !== "undefined") watchReturns();
