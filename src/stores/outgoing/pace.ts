import { after, Cleanup, listen } from "@/platform/cleanup";
import { on } from "@/platform/events";

/** In ms. Tests over many letters run with shorter ones. */
export const pace = {
  /** Before the third try; the second follows at once, since another host may answer. Later pauses are longer. */
  firstPause: 3000,
  longestPause: 30_000,
  /** Before a noted text goes into the database. Not longer: a crash of the browser loses the newest notes. */
  storing: 200,
  /** An aborted request may still reach the server: for this long a removed letter is looked for there. */
  lateArrival: 20_000,
  /** Before other tabs take an ended page's letters: if it was only reloaded, its next page takes them. */
  heirless: 10_000,
};

export const setPace = (changes: Partial<typeof pace>): void => void Object.assign(pace, changes);

/** Waits before the next try; ends early when the connection is back or the page is shown again. */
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
