import { after } from "@/platform/cleanup";
import { holdPageLock } from "@/platform/last-run";
import { createStore } from "@/platform/store";

const AGAIN_AFTER_MS = 5000;

/** What earlier pages left goes first: until it is found, or can't be, nothing else is sent. */
export const isSearching = createStore(false);

/** Sends what earlier pages left. The first screen doesn't wait for the code of it. */
export function startOutgoing(): () => void {
  // before anything is written: another tab takes over what belongs to no page
  holdPageLock();
  isSearching.set(true);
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
    isSearching.set(false);
    stop();
  };
}
