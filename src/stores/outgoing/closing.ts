import { listen } from "@/platform/cleanup";
import { desktopBridge } from "@/platform/host";
import { markBusy } from "@/platform/log";
import { areAccountEntriesClosed } from "@/platform/storage";

/** Letters that nobody has written down: they go with the page. */
const onlyHere = new Set<string>();
let stopAsking = () => {};

const ask = (event: Event): void => {
  // whoever signs out would stay on a page that belongs to nobody any more
  if (!areAccountEntriesClosed()) event.preventDefault();
};

/** The browser asks in its own words; it listens to nobody where nothing could be lost. */
export function askBeforeClosing(id: string, isOnlyHere: boolean): void {
  const before = onlyHere.size;
  if (isOnlyHere) onlyHere.add(id);
  else onlyHere.delete(id);
  if (typeof window === "undefined" || Math.sign(before) === Math.sign(onlyHere.size)) return;
  markBusy("letters", onlyHere.size > 0);
  // a desktop shell asks nobody: its window would just refuse to close
  if (desktopBridge()) return;
  if (onlyHere.size === 0) stopAsking();
  else stopAsking = listen(window, "beforeunload", ask);
}
