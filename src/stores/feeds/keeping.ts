import { after, Cleanup, listen } from "@/platform/cleanup";
import type { Readable, Store } from "@/platform/store";
import { followDraft, keepDraft } from "@/stores/drafts";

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

/** Keeps the text as the draft of this name, which another tab may change or send as well. */
export function keepText<Written extends { text: string }>(name: string, written: Store<Written>): void {
  let heard: string | null = null;
  keepChanges(written, ({ text }) => {
    // only changes made here: the other tab may have gone on
    if (text === heard) return;
    heard = null;
    keepDraft(name, text);
  });
  followDraft(name, {
    read: () => written.get().text,
    write(text) {
      heard = text;
      written.set((held) => ({ ...held, text }));
    },
  });
}
