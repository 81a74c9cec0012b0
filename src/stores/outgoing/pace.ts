import { after, Cleanup, listen } from "@/platform/cleanup";
import { on } from "@/platform/events";

/** In ms. Tests over many letters run with shorter ones. */
export const pace = {
  /** Before the third try: the second comes at once, and finds another host. Each further one waits longer. */
  firstPause: 3000,
  longestPause: 30_000,
  /** Before the database hears of a text that a note keeps: browsers write notes to the disk only after seconds. */
  storing: 200,
  /** A request that was given up may still reach the server so much later. */
  lateArrival: 20_000,
  /** A page that is loaded anew takes its own letters; other tabs leave it this time. */
  heirless: 10_000,
};

export const setPace = (changes: Partial<typeof pace>): void => void Object.assign(pace, changes);

/** The time before the next try; a connection that comes back, or somebody who looks, ends it for all letters. */
export function nextChance(failures: number, signal: AbortSignal): Promise<void> {
  return new Promise((resolve) => {
    const cleanup = new Cleanup();
    const end = () => {
      cleanup.run();
      resolve();
    };
    if (signal.aborted) {
      resolve();
      return;
    }
    const pause = failures > 1 ? Math.min(pace.firstPause * 2 ** (failures - 2), pace.longestPause) : 0;
    cleanup.add(after(pause, end));
    cleanup.add(listen(signal, "abort", end));
    cleanup.add(on("velk:socket-open", end));
    if (typeof window === "undefined") return;
    cleanup.add(listen(window, "online", end));
    cleanup.add(listen(document, "visibilitychange", () => document.visibilityState === "visible" && end()));
  });
}
