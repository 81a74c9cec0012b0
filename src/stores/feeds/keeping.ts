import { after, listen } from "@/platform/cleanup";
import type { Readable } from "@/platform/store";
import { saveDraft } from "@/stores/drafts";

const SAVE_DELAY_MS = 400;

/** Saves what is written, a moment after it has changed and before nobody sees the page any more. */
export function keepChanges<T>(written: Readable<T>, save: (written: T) => void): void {
  let stopWaiting: (() => void) | null = null;
  const saveNow = () => {
    if (!stopWaiting) return;
    stopWaiting();
    stopWaiting = null;
    save(written.get());
  };
  written.subscribe(() => {
    stopWaiting?.();
    stopWaiting = after(SAVE_DELAY_MS, saveNow);
  });
  // phones end hidden pages without another word
  listen(document, "visibilitychange", saveNow);
  if (typeof window !== "undefined") listen(window, "pagehide", saveNow);
}

/** Only changes made here are saved: another tab may write in the same place. */
export const keepText = (name: string, written: Readable<{ text: string }>): void =>
  keepChanges(written, ({ text }) => saveDraft(name, text));
