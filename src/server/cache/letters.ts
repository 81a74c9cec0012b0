import type { DBSchema, IDBPDatabase } from "idb";
import { emptyDatabase, openDatabase } from "./database";
import { cachesFrozen } from "./session";

/** Something that people wrote and the server may not have yet. */
export interface StoredLetter {
  id: string;
  kind: string;
  line: string;
  /** When it was written: the letters of one line go out in this order. */
  at: number;
  body: unknown;
  triedAt: string | null;
  state: "waiting" | "refused" | "stopped" | "takenBack";
  /** The page that sends it: no other may. */
  page: string;
  /** Of its files, in bytes; 0 only where there are none. */
  size: number;
}

interface LetterSchema extends DBSchema {
  letters: { key: string; value: StoredLetter; indexes: { page: string; size: number } };
  /** Apart from their letters, which change often: each change would write a whole film again. */
  files: { key: string; value: readonly File[] };
}

const NAME = "velk-letters";
const VERSION = 1;
const STORES = ["letters", "files"] as const;
/** Files beyond this stay in memory only, and the page asks before it closes. */
const MOST_FILE_BYTES = 200 * 1024 * 1024;

function createStores(database: IDBPDatabase<LetterSchema>): void {
  const letters = database.createObjectStore("letters", { keyPath: "id" });
  letters.createIndex("page", "page");
  letters.createIndex("size", "size");
  database.createObjectStore("files");
}

let opened: ReturnType<typeof openLetters> | null = null;

/** Opening takes long on a device that has just started. */
const PATIENCE_MS = 15_000;

const openLetters = () =>
  openDatabase(
    NAME,
    VERSION,
    createStores,
    () => {
      opened = null;
    },
    PATIENCE_MS,
  );

/** A busy device may need a second try: without the database people's words would go with the page. */
async function keptDatabase(): Promise<IDBPDatabase<LetterSchema> | null> {
  opened ??= openLetters();
  try {
    return await opened;
  } catch {
    opened = null;
    return null;
  }
}

/** Writes new letters down with their files, all or none; false when there is no room for them, or no database. */
export async function storeLetters(
  added: ReadonlyArray<{ letter: StoredLetter; files: readonly File[] }>,
): Promise<boolean> {
  try {
    const database = await keptDatabase();
    // looked at right before the write: while the database opened, a sign-out may have wiped it
    if (!database || cachesFrozen()) return false;
    const transaction = database.transaction(STORES, "readwrite");
    const [letters, stored] = STORES.map((name) => transaction.objectStore(name));
    let size = added.flatMap(({ files }) => files).reduce((sum, file) => sum + file.size, 0);
    if (size > 0) {
      const index = transaction.objectStore("letters").index("size");
      for (let at = await index.openKeyCursor(IDBKeyRange.lowerBound(1)); at; at = await at.continue()) {
        size += Number(at.key);
      }
    }
    if (size > MOST_FILE_BYTES) {
      transaction.abort();
      await transaction.done.catch(() => {});
      return false;
    }
    const writes = added.flatMap(({ letter, files }) => [
      letters!.put!(letter),
      ...(files.length > 0 ? [stored!.put!(files as never, letter.id)] : []),
    ]);
    // a page that closes now would lose a transaction that isn't committed yet
    transaction.commit();
    await Promise.all([...writes, transaction.done]);
    return true;
  } catch {
    return false;
  }
}

/** Writes down what has become of a stored letter; false when the older version of it stays. */
export async function updateLetter(letter: StoredLetter): Promise<boolean> {
  try {
    const database = await keptDatabase();
    if (!database || cachesFrozen()) return false;
    const transaction = database.transaction("letters", "readwrite");
    const put = transaction.store.put(letter);
    transaction.commit();
    await Promise.all([put, transaction.done]);
    return true;
  } catch {
    return false;
  }
}

export async function dropLetter(id: string): Promise<void> {
  try {
    const transaction = (await keptDatabase())?.transaction(STORES, "readwrite");
    if (!transaction) return;
    const drops = STORES.map((name) => transaction.objectStore(name).delete(id));
    transaction.commit();
    await Promise.all([...drops, transaction.done]);
  } catch {
    // the next page asks the server whether it has arrived
  }
}

/** The pages whose letters lie here. */
export async function findLetterPages(): Promise<string[]> {
  const pages: string[] = [];
  try {
    const index = (await keptDatabase())?.transaction("letters").store.index("page");
    for (let at = await index?.openKeyCursor(null, "nextunique"); at; at = await at.continue()) {
      pages.push(at.key);
    }
  } catch {
    // they are found the next time
  }
  return pages;
}

/**
 * Hands the letters of a page that has ended to another, in the order in which they were written. Fails when the
 * database does: then they still belong to the first page.
 */
export async function inheritLetters(
  from: string,
  to: string,
): Promise<Array<{ letter: StoredLetter; files: readonly File[] }>> {
  const database = await keptDatabase();
  if (cachesFrozen()) return [];
  if (!database) throw new Error("No database");
  const transaction = database.transaction(STORES, "readwrite");
  const [letters, stored] = [transaction.objectStore("letters"), transaction.objectStore("files")];
  const found = (await letters.index("page").getAll(from)).sort((one, other) => one.at - other.at);
  const inherited = await Promise.all(
    found.map(async (old) => {
      const letter = { ...old, page: to };
      const [files = []] = await Promise.all([stored.get(old.id), letters.put(letter)]);
      return { letter, files };
    }),
  );
  await transaction.done;
  return inherited;
}

/** Forgets all of them. Never fails; false when some may be left. */
export const clearLetters = (): Promise<boolean> => emptyDatabase(NAME, VERSION, createStores);
