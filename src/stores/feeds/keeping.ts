import { after, Cleanup, listen } from "@/platform/cleanup";
import type { Readable } from "@/platform/store";
import { saveDraft } from "@/stores/drafts";

const SAVE_DELAY_MS = 400;

/** Saves what is written, a moment after it has changed and before nobody sees the page any more. */
export function keepChanges<T>(written: Readable<T>, save: (written: T) => void): void {
  let waiting: Cleanup | null = null;
  const saveNow = () => {
    waiting?.run();
    waiting = null;
    save(written.get());
  };
  written.subscribe(() => {
    waiting?.run();
    // for as long as something is unsaved: every post that was looked at has a place for what is written under it
    waiting = new Cleanup();
    waiting.add(after(SAVE_DELAY_MS, saveNow));
    // phones end hidden pages without another word
    waiting.add(listen(document, "visibilitychange", saveNow));
    if (typeof window !== "undefined") waiting.add(listen(window, "pagehide", saveNow));
  });
}

/** Only changes made here are saved: another tab may write in the same place. */
export const keepText = (name: string, written: Readable<{ text: string }>): void =>
  keepChanges(written, ({ text }) => saveDraft(name, text));
