import { readStoredJson, writeStored } from "@/platform/storage";
import { type StoredLetter, storeLetters } from "@/server/cache";

const KEY = "velk:letters";

const isLetter = (value: unknown): value is StoredLetter =>
  typeof value === "object" && value !== null && "id" in value && "line" in value && "page" in value;

function takeLeftovers(): StoredLetter[] {
  const stored = readStoredJson(KEY);
  if (stored !== undefined) writeStored(KEY, null);
  return Array.isArray(stored) ? stored.filter(isLetter) : [];
}

/** Texts of a page that ends before the database has them go where nothing has to be waited for. */
export function keepLeftovers(letters: readonly StoredLetter[]): void {
  if (letters.length > 0) writeStored(KEY, JSON.stringify([...takeLeftovers(), ...letters]), "account");
}

/** Puts them where they belong. */
export async function storeLeftovers(): Promise<void> {
  const letters = takeLeftovers();
  if (letters.length === 0) return;
  const isStored = await storeLetters(letters.map((letter) => ({ letter, files: [] })));
  if (!isStored) keepLeftovers(letters);
}
