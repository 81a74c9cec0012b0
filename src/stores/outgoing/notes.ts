import { pageId } from "@/platform/last-run";
import { findStored, readStored, readStoredJson, writeStored } from "@/platform/storage";
import { type StoredLetter, storeLetters } from "@/server/cache";
import { askBeforeClosing } from "./closing";

/** One entry a page: no tab writes over another's. */
const PREFIX = "velk:letters:";

/** This page's letters whose newest state the database doesn't have yet. */
const notes = new Map<string, StoredLetter>();

/**
 * False when the storage has no room for the notes. Without notes an empty list stays there: making the entry anew for
 * each letter costs more.
 */
function write(): boolean {
  const text = JSON.stringify([...notes.values()]);
  writeStored(PREFIX + pageId, text, "account");
  return readStored(PREFIX + pageId) === text;
}

interface Noted {
  /** Whether the next page will find the letters. */
  isKept: boolean;
  /** To be called once the database has the letters; a newer note of the same letter stays. */
  drop: () => void;
}

/** Stores letters at once, without the database: the page may end right after the press that sent them. */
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
 * Moves the notes of an ended page into the database. Returns the letters that it couldn't take: they are notes of this
 * page from now on.
 */
export async function takeNotes(page: string): Promise<StoredLetter[]> {
  const noted = readStoredJson(PREFIX + page);
  const letters = Array.isArray(noted) ? noted.filter(isLetter) : [];
  const isStored =
    letters.length === 0 || (await storeLetters(letters.map((letter) => ({ letter, files: [] }))));
  const left = isStored ? [] : letters.map((letter) => ({ ...letter, page: pageId }));
  // removed first: a nearly full storage has no room for both
  writeStored(PREFIX + page, null);
  const { isKept } = noteLetters(left);
  for (const { id } of left) askBeforeClosing(id, !isKept);
  return left;
}
