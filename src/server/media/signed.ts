import { appLog } from "@/platform/log";
import { keepRecent } from "@/platform/recent";
import { readStoredJson, writeStored } from "@/platform/storage";
import { ApiError, api, mediaUrl } from "@/server/api";
import { cachesFrozen } from "@/server/cache";

interface SignedUrlEntry {
  url: string;
  /** When it is no longer used, ms since the epoch. */
  exp: number;
}

const STORAGE_KEY = "velk:signed";
const MAX_STORED = 600;
/** Entries in memory: more than all chats of a day show. */
const MOST_HELD = 3000;
const WRITE_DELAY_MS = 1500;
/** Addresses that come with a record live longer than those that we ask for. */
const DELIVERED_LIFETIME_MS = 20 * 3_600_000;
const SIGNED_LIFETIME_MS = 50 * 60_000;
/** A medium that doesn't load from an address this young is damaged itself. */
const YOUNG_MS = 10_000;

/** Keys of the object storage can't be loaded without a signature. */
const isStorageKey = (ref: string): boolean => ref.startsWith("s3://");

const isEntry = (value: unknown): value is SignedUrlEntry =>
  typeof (value as SignedUrlEntry | null)?.url === "string" &&
  typeof (value as SignedUrlEntry | null)?.exp === "number";

/** By storage key, the one used longest ago first. */
const entries = new Map<string, SignedUrlEntry>(
  Object.entries(readStoredJson(STORAGE_KEY) ?? {}).filter(
    (member): member is [string, SignedUrlEntry] => isEntry(member[1]) && member[1].exp > Date.now(),
  ),
);
const requests = new Map<string, Promise<string>>();
/** When we asked the server for an entry, ms since the epoch. */
const askedAt = new WeakMap<SignedUrlEntry, number>();
/** What records have brought in this run, by key and address. */
const delivered = new Map<string, true>();

const hold = (key: string, entry: SignedUrlEntry): void => keepRecent(entries, key, entry, MOST_HELD);

/** Addresses on this device of files that it sent itself, the newest last. */
const local = new Map<string, string>();
const MOST_LOCAL = 100;

let writing: ReturnType<typeof setTimeout> | undefined;

function scheduleWrite(): void {
  clearTimeout(writing);
  writing = setTimeout(() => {
    if (cachesFrozen()) return;
    const valid = [...entries].filter(([, { exp }]) => exp > Date.now());
    writeStored(STORAGE_KEY, JSON.stringify(Object.fromEntries(valid.slice(-MAX_STORED))), "account");
  }, WRITE_DELAY_MS);
}

/**
 * Keeps the signed URLs that came with a message or post; call it before its media is drawn. Each address is taken
 * once: a record drawn for days would bring its expired one back, and two records of one file would replace each
 * other's.
 */
export function rememberSignedUrls(signed: Record<string, string> | null | undefined): void {
  let hasChanged = false;
  for (const [key, url] of Object.entries(signed ?? {})) {
    const delivery = `${key} ${url}`;
    if (!isStorageKey(key) || !url) continue;
    const isKnown = delivered.has(delivery);
    keepRecent(delivered, delivery, true, MOST_HELD);
    if (isKnown || entries.get(key)?.url === url) continue;
    hold(key, { url, exp: Date.now() + DELIVERED_LIFETIME_MS });
    hasChanged = true;
  }
  if (hasChanged) scheduleWrite();
}

/**
 * Shows a file that was just uploaded from here, in place of downloading it again. From now on the address is ours: it is
 * released when many others have followed.
 */
export function keepLocalMedia(ref: string, url: string): void {
  keepRecent(local, ref, url, MOST_LOCAL, URL.revokeObjectURL);
}

/** The address of a media reference as far as it is known; empty when it must be signed first. */
export function cachedMediaUrl(ref: string | null | undefined): string {
  if (!ref) return "";
  const own = local.get(ref);
  if (own) return own;
  if (!isStorageKey(ref)) return mediaUrl(ref);
  const entry = entries.get(ref);
  if (!entry || entry.exp <= Date.now()) return "";
  hold(ref, entry);
  return entry.url;
}

async function sign(ref: string): Promise<string> {
  try {
    const url = await api.signMedia(ref);
    if (!url) throw Object.assign(new ApiError("sign failed"), { status: 404 });
    const entry = { url, exp: Date.now() + SIGNED_LIFETIME_MS };
    hold(ref, entry);
    askedAt.set(entry, Date.now());
    return url;
  } finally {
    requests.delete(ref);
  }
}

/** An address that can be loaded; requests for the same reference are shared. */
export async function signedMediaUrl(ref: string): Promise<string> {
  const known = cachedMediaUrl(ref);
  if (known || !ref) return known;
  const request = requests.get(ref) ?? sign(ref);
  requests.set(ref, request);
  return request;
}

/**
 * Another address for a medium that didn't load from this one, which may have run out early; empty when the address
 * isn't to blame. `ask` may wait for a connection.
 */
export async function renewedMediaUrl(
  ref: string,
  failedUrl: string,
  ask: (ref: string) => Promise<string> = signedMediaUrl,
): Promise<string> {
  if (failedUrl.startsWith("blob:") && ref !== failedUrl) {
    local.delete(ref);
    return ask(ref).catch(() => "");
  }
  if (!isStorageKey(ref)) return "";
  const entry = entries.get(ref);
  if (entry?.url === failedUrl) {
    if (Date.now() - (askedAt.get(entry) ?? 0) < YOUNG_MS) return "";
    entry.exp = 0;
  }
  return ask(ref).catch(() => "");
}

/**
 * Does what a tap asks for with an address that works now; the one on display may have run out while the row stood. A
 * known address is used within the tap, since browsers let sound begin only there.
 */
export function withMediaUrl(ref: string, act: (url: string) => void): void {
  const known = cachedMediaUrl(ref);
  if (known) act(known);
  else if (ref) {
    signedMediaUrl(ref).then(act, (error: Error) => appLog.warn(`media: no address — ${error.message}`));
  }
}
