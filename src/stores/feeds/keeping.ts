import { after, Cleanup, listen } from "@/platform/cleanup";
import type { Readable, Store } from "@/platform/store";
import { type Answered, followDraft, keepDraft, readWholeDraft, saveDelayMs } from "@/stores/drafts";

/** Saves what is written, a moment after it has changed and before nobody sees the page any more. */
export function keepChanges<T extends { text: string }>(
  written: Readable<T>,
  save: (written: T) => void,
): void {
  let waiting: Cleanup | null = null;
  const saveNow = () => {
    waiting?.run();
    waiting = null;
    save(written.get());
  };
  written.subscribe(() => {
    waiting?.run();
    // listeners only while something is unsaved: every post that was looked at has a draft, and would keep its own
    waiting = new Cleanup();
    waiting.add(after(saveDelayMs(written.get().text), saveNow));
    // phones end hidden pages without another word
    waiting.add(listen(document, "visibilitychange", saveNow));
    if (typeof window !== "undefined") waiting.add(listen(window, "pagehide", saveNow));
  });
}

/** Keeps the text, and what it answers, as the draft of this name, which another tab may change or send as well. */
export function keepText<Written extends { text: string; replyTo?: Answered | null }>(
  name: string,
  written: Store<Written>,
): void {
  let heard: Written | null = null;
  keepChanges(written, (now) => {
    // only what was typed here is saved: another tab's text would overwrite what it has typed since
    if (now !== heard) keepDraft(name, now.text, { answered: now.replyTo ?? undefined });
  });
  followDraft(name, {
    read: () => written.get().text,
    write(text) {
      written.set((held) => {
        heard = {
          ...held,
          text,
          ...("replyTo" in held && { replyTo: readWholeDraft(name).answered ?? null }),
        };
        return heard;
      });
    },
  });
}
