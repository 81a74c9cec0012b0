import type { DBSchema } from "idb";
import { keepDatabaseOpen } from "./database";
import { cachesFrozen } from "./session";

interface CachedImageRecord {
  type: string;
  buf: ArrayBuffer;
}

interface ImageSchema extends DBSchema {
  /** Blobs are of an earlier form. */
  img: { key: string; value: CachedImageRecord | Blob };
}

const MAX_IMAGE_BYTES = 2 * 1024 * 1024;

const imageDatabase = keepDatabaseOpen<ImageSchema>("velk-img", 1, (database) => {
  database.createObjectStore("img");
});

/** Path to the object URL of its image; kept until the run ends, since any screen may show it. */
const objectUrls = new Map<string, string>();
const loading = new Map<string, Promise<string | null>>();
/** Paths that gave no image or too large a one: asking again would download it each time a row appears. */
const refused = new Set<string>();

/** The path, or null for addresses that are shown as they are: signed ones, and data the page holds already. */
export function imageCacheKey(url: string): string | null {
  if (/^(blob|data):/i.test(url)) return null;
  try {
    const { search, pathname } = new URL(url, globalThis.location?.href);
    return search || refused.has(pathname) ? null : pathname;
  } catch {
    return null;
  }
}

function keepObjectUrl(key: string, image: Blob): string {
  const url = objectUrls.get(key) ?? URL.createObjectURL(image);
  objectUrls.set(key, url);
  return url;
}

function toImage(stored: CachedImageRecord | Blob | undefined): Blob | null {
  if (stored instanceof Blob) return stored;
  return stored?.buf ? new Blob([stored.buf], { type: stored.type }) : null;
}

async function readImage(key: string): Promise<Blob | null> {
  try {
    return toImage(await (await imageDatabase())?.get("img", key));
  } catch {
    return null;
  }
}

async function storeImage(key: string, image: Blob): Promise<void> {
  try {
    const record = { type: image.type, buf: await image.arrayBuffer() };
    const database = await imageDatabase();
    if (!cachesFrozen()) await database?.put("img", record, key);
  } catch {
    // it is loaded again in the next run
  }
}

async function load(url: string, key: string): Promise<string | null> {
  const stored = await readImage(key);
  if (stored) return keepObjectUrl(key, stored);
  const reply = await fetch(url, { mode: "cors", credentials: "omit" });
  if (!reply.ok) return null;
  const image = await reply.blob();
  if (!image.type.startsWith("image/") || image.size > MAX_IMAGE_BYTES) {
    refused.add(key);
    return null;
  }
  void storeImage(key, image);
  return keepObjectUrl(key, image);
}

/** The object URL of the image, from the device or else from its address; null when it can't be cached. */
export function loadCachedImage(url: string, key: string): Promise<string | null> {
  let running = loading.get(key);
  if (!running) {
    running = load(url, key)
      .catch(() => null)
      .finally(() => loading.delete(key));
    loading.set(key, running);
  }
  return running;
}

/** The object URL of an image that is in memory already. */
export function cachedImageUrl(url: string): string | null {
  const key = imageCacheKey(url);
  return (key && objectUrls.get(key)) || null;
}

/** Gets an image ready that a screen will soon show. */
export function prefetchImage(url: string): void {
  const key = imageCacheKey(url);
  if (key && !objectUrls.has(key)) void loadCachedImage(url, key);
}

/** Takes every stored image below a path into memory in one read; gives how many that were. */
export async function warmImageCache(prefix: string): Promise<number> {
  try {
    const store = (await imageDatabase())?.transaction("img").store;
    if (!store) return 0;
    const below = IDBKeyRange.bound(prefix, `${prefix}\uffff`);
    const [keys, values] = await Promise.all([store.getAllKeys(below), store.getAll(below)]);
    let warmed = 0;
    keys.forEach((key, index) => {
      const image = toImage(values[index]);
      if (!image || objectUrls.has(key)) return;
      keepObjectUrl(key, image);
      warmed += 1;
    });
    return warmed;
  } catch {
    return 0;
  }
}
