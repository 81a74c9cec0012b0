import { listen } from "@/platform/cleanup";
import { desktopBridge } from "@/platform/host";
import { markBusy } from "@/platform/log";
import { areAccountEntriesClosed } from "@/platform/storage";

/** Letters and drafts that aren't stored: closing the page would lose them. */
const onlyHere = new Set<string>();
let stopAsking = () => {};

const ask = (event: Event): void => {
  // not after a sign-out: "stay" would leave the user on a page without an account
  if (!areAccountEntriesClosed()) event.preventDefault();
};

/** Makes the browser ask before it closes the page, as long as anything is in memory only. */
export function askBeforeClosing(id: string, isOnlyHere: boolean): void {
  const before = onlyHere.size;
  if (isOnlyHere) onlyHere.add(id);
  else onlyHere.delete(id);
  if (typeof window === "undefined" || Math.sign(before) === Math.sign(onlyHere.size)) return;
  markBusy("letters", onlyHere.size > 0);
  // a desktop shell shows no question: its window would just refuse to close
  if (desktopBridge()) return;
  if (onlyHere.size === 0) stopAsking();
  else stopAsking = listen(window, "beforeunload", ask);
}
