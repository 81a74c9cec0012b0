import { after } from "@/platform/cleanup";
import { holdPageLock } from "@/platform/last-run";
import { gate } from "./gate";

const AGAIN_AFTER_MS = 5000;
/** New letters wait until those of earlier pages are found, since these go first; but no longer than this. */
const LONGEST_SEARCH_MS = 5000;

/** Sends what earlier pages left. The code for that is loaded apart: the first screen mustn't wait for it. */
export function startOutgoing(): () => void {
  // before any letter is stored: without the lock other tabs would take this page for ended, and send its letters
  holdPageLock();
  gate.set(false);
  after(LONGEST_SEARCH_MS, () => gate.set(true));
  let stop = () => {};
  let isOver = false;
  const load = () =>
    import("./inheriting").then(
      ({ inheritLetters }) => {
        if (!isOver) stop = inheritLetters();
      },
      () => {
        if (!isOver) stop = after(AGAIN_AFTER_MS, () => void load());
      },
    );
  void load();
  return () => {
    isOver = true;
    stop();
  };
}
