import { mkdirSync, readdirSync, readFileSync, renameSync, rmSync, writeFileSync } from "node:fs";
import { dirname, join } from "node:path";

/** Changes of this time are lost when the process is killed. */
const WRITE_DELAY_MS = 400;
/** After a failed write, as on a full disk, the next try comes this much later. */
const RETRY_DELAY_MS = 5000;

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
  #isFailing = false;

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

  /** Writes what has changed now; also at the end. What the disk doesn't take stays changed and is tried again. */
  flush(): void {
    clearTimeout(this.#timer);
    this.#timer = undefined;
    let fault = "";
    for (const name of this.#dirty) {
      try {
        this.#write(name);
        this.#dirty.delete(name);
      } catch (error) {
        fault = (error as Error).message;
      }
    }
    if (fault) this.#plan(RETRY_DELAY_MS);
    if (fault && !this.#isFailing) console.error(`service: changes stay in memory for now: ${fault}`);
    if (!fault && this.#isFailing) console.error("service: all changes are on disk again");
    this.#isFailing = fault !== "";
  }

  /** Writes what is left; later changes stay in memory, since the folder may be gone. */
  close(): void {
    this.flush();
    clearTimeout(this.#timer);
    this.#isClosed = true;
    if (this.#dirty.size > 0)
      console.error(`service: lost the last changes of ${[...this.#dirty].join(", ")}`);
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

  #write(name: string): void {
    const path = this.#path(name);
    mkdirSync(dirname(path), { recursive: true });
    try {
      writeFileSync(`${path}.new`, JSON.stringify(this.#collections.get(name)?.all() ?? []));
      renameSync(`${path}.new`, path);
    } catch (error) {
      rmSync(`${path}.new`, { force: true }); // half a file takes room as well
      throw error;
    }
  }

  /** One damaged file costs its records, never the service: it is set aside, where a person can look into it. */
  #read(name: string): Array<{ id: string }> {
    const path = this.#path(name);
    let text: string;
    try {
      text = readFileSync(path, "utf8");
    } catch (error) {
      if ((error as NodeJS.ErrnoException).code === "ENOENT") return [];
      throw error;
    }
    const records = parseList(text);
    const whole = records.filter(isRecord);
    if (records.length > 0 && whole.length === records.length) return whole;
    if (text.trim() === "[]") return [];
    const aside = `${path}.damaged-${Date.now()}`;
    renameSync(path, aside);
    console.error(`service: ${path} is damaged: kept as ${aside}, ${whole.length} records could be read`);
    if (whole.length > 0) this.#schedule(name);
    return whole;
  }

  #schedule(name: string): void {
    if (this.#isClosed) return;
    this.#dirty.add(name);
    this.#plan(WRITE_DELAY_MS);
  }

  #plan(delayMs: number): void {
    if (!this.#isClosed) this.#timer ??= setTimeout(() => this.flush(), delayMs);
  }
}

function parseList(text: string): unknown[] {
  try {
    const list: unknown = JSON.parse(text);
    return Array.isArray(list) ? list : [];
  } catch {
    return [];
  }
}

const isRecord = (value: unknown): value is { id: string } =>
  typeof (value as { id?: unknown } | null)?.id === "string";
