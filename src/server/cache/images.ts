import { toBase64 } from "@/platform/base64";
import { config } from "@/platform/config";
import { readImage, readImagesBelow, storeImage } from "./stored-images";

const MAX_IMAGE_BYTES = 2 * 1024 * 1024;
const MAX_MEMORY_BYTES = 64 * 1024 * 1024;

interface HeldImage {
  url: string;
  bytes: number;
  /** How many places show it. */
  shown: number;
}

/** By path, the image used longest ago first. */
const images = new Map<string, HeldImage>();
const loading = new Map<string, Promise<string | null>>();
/** Paths that gave no image or too large a one: asking again would download it each time a row appears. */
const refused = new Set<string>();
/** Paths that couldn't be asked for: the line was down. */
const unreached = new Set<string>();

/**
 * The path, or null for addresses that are shown as they are: signed ones, data the page holds already, and other
 * hosts, whose picture must not take the place of ours with the same path.
 */
export function imageCacheKey(url: string): string | null {
  if (/^(blob|data):/i.test(url)) return null;
  try {
    const page = globalThis.location;
    const { origin, search, pathname } = new URL(url, page?.href);
    const isOurs = origin === page?.origin || config.apiOrigins.includes(origin);
    return search || !isOurs || refused.has(pathname) ? null : pathname;
  } catch {
    return null;
  }
}

/** Gives back the memory of images that are nowhere shown, those used longest ago first. */
export function dropImages(maxBytes = MAX_MEMORY_BYTES): void {
  let total = 0;
  for (const { bytes } of images.values()) total += bytes;
  for (const [key, { url, bytes, shown }] of images) {
    if (total <= maxBytes) return;
    if (shown > 0) continue;
    total -= bytes;
    images.delete(key);
    URL.revokeObjectURL(url);
  }
}

/** Below this path lie the service's own drawings; all others are people's. */
const OWN_DRAWINGS = "/media/noto/";

/**
 * The address of somebody's drawing; null for all other images. A drawing can hold scripts: behind an object URL they
 * would run as the client's own for whoever opens the picture by itself.
 */
async function drawingUrl(key: string, image: Blob): Promise<string | null> {
  if (!/\+xml/i.test(image.type) || key.startsWith(OWN_DRAWINGS)) return null;
  return `data:${image.type};base64,${toBase64(await image.arrayBuffer())}`;
}

async function keepImage(key: string, image: Blob): Promise<string> {
  const drawing = await drawingUrl(key, image);
  const held = images.get(key) ?? {
    url: drawing ?? URL.createObjectURL(image),
    bytes: image.size,
    shown: 0,
  };
  images.set(key, held);
  return held.url;
}

async function load(url: string, key: string): Promise<string | null> {
  dropImages();
  const stored = await readImage(key);
  if (stored) return keepImage(key, stored);
  unreached.add(key);
  const reply = await fetch(url, { mode: "cors", credentials: "omit" });
  unreached.delete(key);
  if (!reply.ok) return null;
  const image = await reply.blob();
  if (!image.type.startsWith("image/") || image.size > MAX_IMAGE_BYTES) {
    refused.add(key);
    return null;
  }
  void storeImage(key, image);
  return keepImage(key, image);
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

/** Whether asking again may give what the last try didn't. */
export const isWorthAnotherTry = (key: string): boolean => unreached.has(key);

/** The object URL of an image that is in memory already; good for an element that is drawn now. */
export function cachedImageUrl(url: string): string | null {
  const key = imageCacheKey(url);
  const held = key === null ? undefined : images.get(key);
  if (!key || !held) return null;
  images.delete(key);
  images.set(key, held);
  return held.url;
}

/** Keeps the image in memory for as long as it is shown; gives the way out. */
export function showImage(key: string): () => void {
  const held = images.get(key);
  if (!held) return () => {};
  held.shown += 1;
  return () => {
    held.shown -= 1;
  };
}

/** Gets an image ready that a screen will soon show. */
export function prefetchImage(url: string): void {
  const key = imageCacheKey(url);
  if (key && !images.has(key)) void loadCachedImage(url, key);
}

/** Takes every stored image below a path into memory in one read; gives how many that were. */
export async function warmImageCache(prefix: string): Promise<number> {
  const stored = await readImagesBelow(prefix);
  const missing = stored.filter(([key]) => !images.has(key));
  await Promise.all(missing.map(([key, image]) => keepImage(key, image)));
  return missing.length;
}
