import { after } from "@/platform/cleanup";
import { holdPageLock } from "@/platform/last-run";
import { gate } from "./gate";

const AGAIN_AFTER_MS = 5000;
/** New messages wait until what earlier pages have left is found, since that goes first; but no longer than this. */
const LONGEST_SEARCH_MS = 5000;

/** Sends what earlier pages left. The first screen doesn't wait for the code of it. */
export function startOutgoing(): () => void {
  // before anything is written: another tab takes over what belongs to no page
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
