import { pageId } from "@/platform/last-run";
import { findStored, readStored, readStoredJson, writeStored } from "@/platform/storage";
import { type StoredLetter, storeLetters } from "@/server/cache";

/** One entry a page: no tab writes over another's. */
const PREFIX = "velk:letters:";

/** What of this page's letters is in no database yet. */
const notes = new Map<string, StoredLetter>();

/**
 * False when there is no room for them. An empty entry stays until the page has ended: making it anew for each letter
 * costs more.
 */
function write(): boolean {
  const text = JSON.stringify([...notes.values()]);
  writeStored(PREFIX + pageId, text, "account");
  return readStored(PREFIX + pageId) === text;
}

interface Noted {
  /** The next page will find them. */
  isKept: boolean;
  /** For when the database has them; a note written since stays. */
  drop: () => void;
}

/** Written at once, with nothing to wait for: a page may end with the press, and without a word. */
export function noteLetters(letters: readonly StoredLetter[]): Noted {
  for (const letter of letters) notes.set(letter.id, letter);
  return {
    isKept: letters.length > 0 && write(),
    drop: () => dropNotes(letters.filter((letter) => notes.get(letter.id) === letter).map(({ id }) => id)),
  };
}

export function dropNotes(ids: readonly string[]): void {
  if (ids.filter((id) => notes.delete(id)).length > 0) write();
}

const isLetter = (value: unknown): value is StoredLetter =>
  typeof value === "object" && value !== null && "id" in value && "line" in value && "page" in value;

/** The pages that have left notes, or write them now. */
export const findNotePages = (): string[] => findStored(PREFIX).map((key) => key.slice(PREFIX.length));

/**
 * Puts an ended page's notes where its other letters are. Gives those for which there is no room, or no database: they
 * are this page's notes from now on.
 */
export async function takeNotes(page: string): Promise<StoredLetter[]> {
  const noted = readStoredJson(PREFIX + page);
  const letters = Array.isArray(noted) ? noted.filter(isLetter) : [];
  const isStored =
    letters.length === 0 || (await storeLetters(letters.map((letter) => ({ letter, files: [] }))));
  const left = isStored ? [] : letters.map((letter) => ({ ...letter, page: pageId }));
  noteLetters(left);
  writeStored(PREFIX + page, null);
  return left;
}
