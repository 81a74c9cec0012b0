/*
 * Caches encrypted files in two IndexedDB stores that share their keys: one has the bytes, the
 * other the time of last use. Storing and reading both renew that time in the same transaction as
 * the file access, and storing then evicts what is over the limit. Errors end here, so a caller
 * sees a missing file instead.
 */
import { withDatabase, writeDatabase } from "./keyStore";

const MAX_FILES = 300;
const MAX_FILE_BYTES = 25 * 1024 * 1024;

/** Keeps an encrypted file as it was downloaded; those not used for longest make room. Never fails. */
export async function storeCipherFile(cacheKey: string, bytes: ArrayBuffer): Promise<void> {
  if (bytes.byteLength > MAX_FILE_BYTES) return;
  try {
    await writeDatabase(async (database) => {
      const transaction = database.transaction(["files", "filesAt"], "readwrite");
      const files = transaction.objectStore("files");
      const times = transaction.objectStore("filesAt");
      const store = async () => {
        await Promise.all([files.put(bytes, cacheKey), times.put(Date.now(), cacheKey)]);
        // Both lists come in key order, so equal indexes belong together. The files themselves
        // needn't be read for this.
        const [keys, usedAt] = await Promise.all([times.getAllKeys(), times.getAll()]);
        const oldestFirst = keys
          .map((key, index) => ({ key, at: usedAt[index] ?? 0 }))
          .sort((one, other) => one.at - other.at);
        // With 302 keys the two oldest go; below the limit the maximum with 0 keeps the slice
        // empty.
        const surplus = oldestFirst.slice(0, Math.max(0, keys.length - MAX_FILES));
        await Promise.all(surplus.flatMap(({ key }) => [files.delete(key), times.delete(key)]));
      };
      // Waiting for both means success is reported only after the commit, and an abort rejects
      // here instead of going unhandled.
      await Promise.all([store(), transaction.done]);
    });
  } catch {
    // it is downloaded again
  }
}

/** The encrypted file if this device has it. Never fails. */
export async function cachedCipherFile(cacheKey: string): Promise<ArrayBuffer | null> {
  try {
    return await withDatabase(async (database) => {
      // Even a read needs write access, because a hit renews the file's time.
      const transaction = database.transaction(["files", "filesAt"], "readwrite");
      const read = async () => {
        const bytes = await transaction.objectStore("files").get(cacheKey);
        if (bytes) await transaction.objectStore("filesAt").put(Date.now(), cacheKey);
        return bytes ?? null;
      };
      const [bytes] = await Promise.all([read(), transaction.done]);
      return bytes;
    });
  } catch {
    return null;
  }
}
