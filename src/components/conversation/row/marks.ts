/** What the window marks on its rows, by their keys. */
export interface RowMarks {
  /** null while nothing is being selected. */
  selection: ReadonlySet<string> | null;
  /** The row that a finger draws aside, and how far. */
  swipe: { key: string; dx: number } | null;
  /** Playing their deletion effect, and closing up after it. */
  deletingIds: ReadonlySet<string>;
  collapsingIds: ReadonlySet<string>;
  /** Came from others while the chat was open. */
  arrivedIds: ReadonlySet<string>;
  /** Where a jump has led. */
  foundId: string | null;
  collapsedTranscripts: ReadonlySet<string>;
  untranslatedShown: ReadonlySet<string>;
  brokenImages: ReadonlySet<string>;
  playingSoundId: string | null;
  /** Key and data of the bot's button that is being pressed. */
  pressingButton: string | null;
}

const NONE: ReadonlySet<string> = new Set();

export const UNMARKED: RowMarks = {
  selection: null,
  swipe: null,
  deletingIds: NONE,
  collapsingIds: NONE,
  arrivedIds: NONE,
  foundId: null,
  collapsedTranscripts: NONE,
  untranslatedShown: NONE,
  brokenImages: NONE,
  playingSoundId: null,
  pressingButton: null,
};
