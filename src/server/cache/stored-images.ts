import type { DBSchema, IDBPDatabase } from "idb";
import { after } from "@/platform/cleanup";
import { emptyDatabase, keepDatabaseOpen } from "./database";
import { cachesFrozen } from "./session";

interface CachedImageRecord {
  type: string;
  buf: ArrayBuffer;
}

/** Path and size of every image, the one used longest ago first. */
type UseOrder = Array<[path: string, bytes: number]>;

interface ImageSchema extends DBSchema {
  /** By path. Blobs are of an earlier form. */
  img: { key: string; value: CachedImageRecord | Blob | UseOrder };
}

/** The list of uses lies among the images: older clients couldn't open a database with a store of its own. */
const ORDER_KEY = "used";
const MAX_BYTES = 200 * 1024 * 1024;
/** Assumed for images of an earlier version: reading one only to measure it costs more than a wrong guess. */
const GUESSED_BYTES = 128 * 1024;
const TIDY_DELAY_MS = 10_000;

const [NAME, VERSION] = ["velk-img", 1] as const;
const createStore = (database: IDBPDatabase<ImageSchema>): void => void database.createObjectStore("img");
const imageDatabase = keepDatabaseOpen(NAME, VERSION, createStore);

const usedLately = new Map<string, number>();
let isTidyingPlanned = false;

function noteUse(path: string, bytes: number): void {
  usedLately.delete(path);
  usedLately.set(path, bytes);
  if (isTidyingPlanned) return;
  isTidyingPlanned = true;
  after(TIDY_DELAY_MS, () => {
    isTidyingPlanned = false;
    void tidyImages();
  });
}

/** Writes down what was used, and removes what was used longest ago until the rest has room. Never fails. */
export async function tidyImages(maxBytes = MAX_BYTES): Promise<void> {
  const database = await imageDatabase();
  if (!database || cachesFrozen()) return;
  const used = [...usedLately];
  usedLately.clear();
  try {
    const transaction = database.transaction("img", "readwrite");
    const { store } = transaction;
    const tidy = async () => {
      const [paths, known] = await Promise.all([store.getAllKeys(), store.get(ORDER_KEY)]);
      const sizes = new Map(Array.isArray(known) ? known : []);
      const order = new Map<string, number>();
      for (const path of paths) if (path !== ORDER_KEY && !sizes.has(path)) order.set(path, GUESSED_BYTES);
      const stored = new Set(paths);
      for (const [path, bytes] of [...sizes, ...used]) {
        order.delete(path);
        if (stored.has(path)) order.set(path, bytes);
      }
      let total = 0;
      for (const bytes of order.values()) total += bytes;
      for (const [path, bytes] of order) {
        if (total <= maxBytes) break;
        total -= bytes;
        order.delete(path);
        void store.delete(path);
      }
      await store.put([...order], ORDER_KEY);
    };
    await Promise.all([tidy(), transaction.done]);
  } catch {
    // the next use tries again
  }
}

const toImage = (stored: CachedImageRecord | Blob | UseOrder | undefined): Blob | null => {
  if (stored instanceof Blob) return stored;
  return stored && "buf" in stored ? new Blob([stored.buf], { type: stored.type }) : null;
};

/** The image of an earlier run. Never fails. */
export async function readImage(path: string): Promise<Blob | null> {
  try {
    const image = toImage(await (await imageDatabase())?.get("img", path));
    if (image) noteUse(path, image.size);
    return image;
  } catch {
    return null;
  }
}

/** Keeps an image for later runs. Never fails. */
export async function storeImage(path: string, image: Blob): Promise<void> {
  try {
    const record = { type: image.type, buf: await image.arrayBuffer() };
    const database = await imageDatabase();
    if (!database || cachesFrozen()) return;
    await database.put("img", record, path);
    noteUse(path, image.size);
  } catch {
    // it is loaded again in the next run
  }
}

/** Forgets all images. Never fails; false when some may be left. */
export const clearStoredImages = (): Promise<boolean> => emptyDatabase(NAME, VERSION, createStore);

/** Every stored image below a path, in one read. Never fails. */
export async function readImagesBelow(prefix: string): Promise<Array<[path: string, image: Blob]>> {
  try {
    const store = (await imageDatabase())?.transaction("img").store;
    if (!store) return [];
    const below = IDBKeyRange.bound(prefix, `${prefix}\uffff`);
    const [paths, values] = await Promise.all([store.getAllKeys(below), store.getAll(below)]);
    return paths.flatMap((path, index) => {
      const image = toImage(values[index]);
      if (image) noteUse(path, image.size);
      return image ? [[path, image]] : [];
    });
  } catch {
    return [];
  }
}
