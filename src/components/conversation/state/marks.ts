import type { Store } from "@/platform/store";

/** What the window marks on its rows, by their keys. */
export interface RowMarks {
  /** null while nothing is being selected. */
  selection: ReadonlySet<string> | null;
  /** Rows that play their deletion effect, and then close up. */
  deletingIds: ReadonlySet<string>;
  collapsingIds: ReadonlySet<string>;
  /** The message that a jump has led to. */
  foundId: string | null;
  collapsedTranscripts: ReadonlySet<string>;
  /** Shown as they were written although there is a translation; transcripts with "t:" before the key. */
  untranslatedShown: ReadonlySet<string>;
  /** Pictures that can't be shown: their message is drawn as a file. */
  brokenImages: ReadonlySet<string>;
  playingSoundId: string | null;
  /** Key and data of the bot's button that is being pressed, with a colon between them. */
  pressingButton: string | null;
}

const NONE: ReadonlySet<string> = new Set();

export const UNMARKED: RowMarks = {
  selection: null,
  deletingIds: NONE,
  collapsingIds: NONE,
  foundId: null,
  collapsedTranscripts: NONE,
  untranslatedShown: NONE,
  brokenImages: NONE,
  playingSoundId: null,
  pressingButton: null,
};

type MarkedSet = "collapsedTranscripts" | "untranslatedShown" | "brokenImages";

export function toggleMark(marks: Store<RowMarks>, name: MarkedSet, key: string): void {
  marks.set((held) => {
    const next = new Set(held[name]);
    if (!next.delete(key)) next.add(key);
    return { ...held, [name]: next };
  });
}
