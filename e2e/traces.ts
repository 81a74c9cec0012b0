/** What people and their service leave behind, to be searched for what must not lie there. */
import { readdirSync, readFileSync } from "node:fs";
import { join } from "node:path";
import type { Person, RunningService } from "./fixtures";

/** All that a page keeps beyond itself: every storage of the browser. */
export async function storagesOf({ page }: Person): Promise<Buffer> {
  const bytes = await page.evaluate(async () => {
    const found: string[] = [];
    // a character a byte, which the decoder called latin1 doesn't give
    const take = (bytes: ArrayBuffer) => {
      for (let at = 0; at < bytes.byteLength; at += 8192) {
        found.push(String.fromCharCode(...new Uint8Array(bytes.slice(at, at + 8192))));
      }
    };
    const takeText = (text: string) => take(new TextEncoder().encode(text).buffer);
    const collect = async (value: unknown): Promise<void> => {
      if (typeof value === "string") takeText(value);
      else if (value instanceof Blob) take(await value.arrayBuffer());
      else if (value instanceof ArrayBuffer) take(value);
      else if (ArrayBuffer.isView(value)) take(value.buffer as ArrayBuffer);
      else if (typeof value === "object" && value !== null && !(value instanceof CryptoKey)) {
        for (const [name, part] of Object.entries(value)) {
          takeText(name);
          await collect(part);
        }
      }
    };
    await collect({ ...localStorage });
    await collect({ ...sessionStorage });
    const settled = <T>(request: IDBRequest<T>) =>
      new Promise<T>((resolve, reject) => {
        request.onsuccess = () => resolve(request.result);
        request.onerror = () => reject(request.error);
      });
    for (const { name } of await indexedDB.databases()) {
      const database = await settled(indexedDB.open(name!));
      for (const store of database.objectStoreNames) {
        const records = database.transaction(store).objectStore(store);
        await collect(await Promise.all([settled(records.getAll()), settled(records.getAllKeys())]));
      }
      database.close();
    }
    for (const name of await caches.keys()) {
      const cache = await caches.open(name);
      for (const request of await cache.keys()) take(await (await cache.match(request))!.arrayBuffer());
    }
    return found.join("");
  });
  return Buffer.from(bytes, "latin1");
}

/** Everything that lies on the service's disk, and everything that it was ever sent. */
export function memoryOf({ service, requests }: RunningService): Buffer {
  service.store.flush();
  const { folder } = service.store;
  const files = readdirSync(folder, { recursive: true, withFileTypes: true }).filter((entry) =>
    entry.isFile(),
  );
  return Buffer.concat([
    ...files.map((file) => readFileSync(join(file.parentPath, file.name))),
    Buffer.from(JSON.stringify(requests())),
  ]);
}

/** Those of the words that can be read there, also in base64. */
export const wordsIn = (memory: Buffer, words: readonly string[]): string[] =>
  words.filter((word) =>
    [word, Buffer.from(word).toString("base64").slice(0, -4)].some((form) => memory.includes(form)),
  );
