import { type DBSchema, type IDBPDatabase, openDB } from "idb";
import { after } from "@/platform/cleanup";

/** Less than the time that leaving an account gives to its wipes. */
const OPEN_TIMEOUT_MS = 4000;

type Upgrade<Schema extends DBSchema> = (database: IDBPDatabase<Schema>) => void;

/**
 * Opens a local database so that no page waits for another: this connection closes at once when another page
 * wants to change or delete the database, and opening fails when a page that doesn't do so is in the way.
 */
export function openDatabase<Schema extends DBSchema>(
  name: string,
  version: number,
  upgrade: Upgrade<Schema>,
  onLost?: () => void,
  patienceMs = OPEN_TIMEOUT_MS,
): Promise<IDBPDatabase<Schema>> {
  return new Promise((resolve, reject) => {
    let hasGivenUp = false;
    const giveUp = () => {
      hasGivenUp = true;
      reject(new Error(`The database ${name} is held by another page`));
    };
    const opening = openDB<Schema>(name, version, {
      upgrade,
      blocked: giveUp,
      blocking(_currentVersion, _blockedVersion, event) {
        (event.target as IDBDatabase).close();
        onLost?.();
      },
      terminated: onLost,
    });
    // an opening that stands in line behind a blocked request gets no event: only the time ends it
    const stopWaiting = after(patienceMs, giveUp);
    opening
      .then((database) => {
        if (hasGivenUp) database.close();
        else resolve(database);
      }, reject)
      .finally(stopWaiting);
  });
}

/**
 * The way to a database that stays open: the first use opens it. Null for the rest of the run when that failed;
 * a connection that the browser took away later is opened anew.
 */
export function keepDatabaseOpen<Schema extends DBSchema>(
  name: string,
  version: number,
  upgrade: Upgrade<Schema>,
): () => Promise<IDBPDatabase<Schema> | null> {
  let opened: Promise<IDBPDatabase<Schema> | null> | null = null;
  const forget = () => {
    opened = null;
  };
  return () => {
    opened ??= openDatabase(name, version, upgrade, forget).catch(() => null);
    return opened;
  };
}

/**
 * Empties a database. Never fails; false when something may be left. The connection is its own: a run whose database is
 * off must still remove what earlier runs left.
 */
export async function emptyDatabase<Schema extends DBSchema>(
  name: string,
  version: number,
  upgrade: Upgrade<Schema>,
): Promise<boolean> {
  if (typeof indexedDB === "undefined") return true;
  try {
    const database = await openDatabase(name, version, upgrade);
    const cleared = await Promise.allSettled(
      Array.from(database.objectStoreNames, (store) => database.clear(store)),
    );
    database.close();
    return cleared.every(({ status }) => status === "fulfilled");
  } catch {
    return false;
  }
}
