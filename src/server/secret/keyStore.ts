import type { DBSchema, IDBPDatabase } from "idb";
import { cachesFrozen, openDatabase } from "@/server/cache";

/** The own half of a key that needs the partner's half. */
interface PendingKeyRecord {
  chatId: string;
  priv: CryptoKey;
  myPub: string;
}

/** The finished key; the private half is gone from then on. */
interface DerivedKeyRecord {
  chatId: string;
  myPub: string;
  key: CryptoKey;
  fp: string;
}

export type SecretKeyRecord = PendingKeyRecord | DerivedKeyRecord;

interface SecretSchema extends DBSchema {
  keys: { key: string; value: SecretKeyRecord };
  files: { key: string; value: ArrayBuffer };
  /** When each file was last stored or read. */
  filesAt: { key: string; value: number };
}
type SecretDatabase = IDBPDatabase<SecretSchema>;

function createStores(database: SecretDatabase): void {
  const existing = database.objectStoreNames;
  if (!existing.contains("keys")) database.createObjectStore("keys", { keyPath: "chatId" });
  if (!existing.contains("files")) database.createObjectStore("files");
  if (!existing.contains("filesAt")) database.createObjectStore("filesAt");
}

/** Opens the database for one task only, so that it is never in another page's way. */
export async function withDatabase<T>(task: (database: SecretDatabase) => Promise<T>): Promise<T> {
  const database = await openDatabase("velk-secret", 2, createStores);
  try {
    return await task(database);
  } finally {
    database.close();
  }
}

/** As above, for writing: refuses once the account is being left, or a key would outlive the wipe. */
export function writeDatabase<T>(task: (database: SecretDatabase) => Promise<T>): Promise<T> {
  return withDatabase((database) => {
    if (cachesFrozen()) throw new Error("The account is being left: no keys are stored any more");
    return task(database);
  });
}

export function isDerived(record: SecretKeyRecord | undefined): record is DerivedKeyRecord {
  return record !== undefined && "key" in record;
}

export const readKeyRecord = (chatId: string): Promise<SecretKeyRecord | undefined> =>
  withDatabase((database) => database.get("keys", chatId));

export const readKeyRecords = (): Promise<SecretKeyRecord[]> =>
  withDatabase((database) => database.getAll("keys"));

/** Stores a record unless `isWanted` says no to it, given the one that is there. True when it was stored. */
export function storeKeyRecord(
  record: SecretKeyRecord,
  isWanted: (current: SecretKeyRecord | undefined) => boolean,
): Promise<boolean> {
  return writeDatabase(async (database) => {
    const transaction = database.transaction("keys", "readwrite");
    const put = async () => {
      if (!isWanted(await transaction.store.get(record.chatId))) return false;
      await transaction.store.put(record);
      return true;
    };
    const [isStored] = await Promise.all([put(), transaction.done]);
    return isStored;
  });
}

/** Puts a record under another chat, unless that has one already. */
export function moveKeyRecord(from: string, to: string): Promise<void> {
  return writeDatabase(async (database) => {
    const transaction = database.transaction("keys", "readwrite");
    const { store } = transaction;
    const move = async () => {
      const [record, known] = await Promise.all([store.get(from), store.get(to)]);
      if (record && !known) await store.put({ ...record, chatId: to });
      await store.delete(from);
    };
    await Promise.all([move(), transaction.done]);
  });
}

/** Forgets every key and every cached file. Never fails; false when some may be left. */
export async function wipeSecretKeys(): Promise<boolean> {
  if (typeof indexedDB === "undefined") return true;
  try {
    return await withDatabase(async (database) => {
      const files = database.transaction(["files", "filesAt"], "readwrite");
      const steps = await Promise.allSettled([
        database.clear("keys"),
        files.objectStore("files").clear(),
        files.objectStore("filesAt").clear(),
        files.done,
      ]);
      return steps.every(({ status }) => status === "fulfilled");
    });
  } catch {
    return false;
  }
}
