import { mkdirSync, readdirSync, readFileSync, renameSync, rmSync, writeFileSync } from "node:fs";
import { dirname, join } from "node:path";

/** How much a `kill -9` may cost. */
const WRITE_DELAY_MS = 400;

/** Names become paths, and some hold ids that came with a request. */
const SAFE_NAME = /^[\w-]+(\/[\w-]+)*$/;

/**
 * Records in memory, each collection in a file of its own that is written whole and renamed into place.
 * Change a record with `put` or `patch`; a record got from here is never changed in place.
 */
export class Collection<T extends { id: string }> {
  #records = new Map<string, T>();

  constructor(
    readonly name: string,
    private readonly changed: (name: string) => void,
    records: T[],
  ) {
    for (const record of records) this.#records.set(record.id, record);
  }

  get(id: string): T | undefined {
    return this.#records.get(id);
  }
  all(): T[] {
    return [...this.#records.values()];
  }
  find(test: (record: T) => boolean): T | undefined {
    for (const record of this.#records.values()) if (test(record)) return record;
    return undefined;
  }
  filter(test: (record: T) => boolean): T[] {
    return this.all().filter(test);
  }
  put(record: T): T {
    this.#records.set(record.id, record);
    this.changed(this.name);
    return record;
  }
  patch(id: string, fields: Partial<T>): T | undefined {
    const record = this.#records.get(id);
    return record && this.put({ ...record, ...fields });
  }
  remove(id: string): boolean {
    const had = this.#records.delete(id);
    if (had) this.changed(this.name);
    return had;
  }
  /** Removes every record that passes the test. */
  removeWhere(test: (record: T) => boolean): void {
    for (const record of this.all()) if (test(record)) this.remove(record.id);
  }
  /** Empties it without writing: the store has removed the file. */
  forget(): void {
    this.#records.clear();
  }
}

export class Store {
  #collections = new Map<string, Collection<{ id: string }>>();
  #dirty = new Set<string>();
  #timer: NodeJS.Timeout | undefined;
  #isClosed = false;

  constructor(readonly folder: string) {
    mkdirSync(folder, { recursive: true });
  }

  /** The collection of this name; a name with a slash ("messages/<chat id>") lies in a folder. */
  collection<T extends { id: string }>(name: string): Collection<T> {
    let collection = this.#collections.get(name);
    if (!collection) {
      collection = new Collection(name, (changed) => this.#schedule(changed), this.#read(name));
      this.#collections.set(name, collection);
    }
    return collection as unknown as Collection<T>;
  }

  /** Writes what has changed now; also at the end. */
  flush(): void {
    clearTimeout(this.#timer);
    this.#timer = undefined;
    for (const name of this.#dirty) {
      const path = this.#path(name);
      mkdirSync(dirname(path), { recursive: true });
      writeFileSync(`${path}.new`, JSON.stringify(this.#collections.get(name)?.all() ?? []));
      renameSync(`${path}.new`, path);
    }
    this.#dirty.clear();
  }

  /** Writes what is left; later changes stay in memory, since the folder may be gone. */
  close(): void {
    this.flush();
    this.#isClosed = true;
  }

  /** Forgets everything, on disk too. Collections that resources hold on to stay usable. */
  clear(): void {
    clearTimeout(this.#timer);
    this.#timer = undefined;
    this.#dirty.clear();
    for (const collection of this.#collections.values()) collection.forget();
    for (const entry of readdirSync(this.folder)) rmSync(join(this.folder, entry), { recursive: true });
  }

  #path(name: string): string {
    if (!SAFE_NAME.test(name)) throw new Error(`"${name}" can't name a collection`);
    return join(this.folder, `${name}.json`);
  }

  #read(name: string): Array<{ id: string }> {
    try {
      return JSON.parse(readFileSync(this.#path(name), "utf8")) as Array<{ id: string }>;
    } catch (error) {
      if ((error as NodeJS.ErrnoException).code === "ENOENT") return [];
      throw error;
    }
  }

  #schedule(name: string): void {
    if (this.#isClosed) return;
    this.#dirty.add(name);
    this.#timer ??= setTimeout(() => this.flush(), WRITE_DELAY_MS);
  }
}
