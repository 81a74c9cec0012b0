import type { DBSchema, IDBPDatabase } from "idb";
import type { Message } from "@/server/api/records";
import { emptyDatabase, keepDatabaseOpen } from "./database";
import { cachesFrozen } from "./session";

export interface MessageCacheRecord<Item = Message> {
  chatId: string;
  /** Oldest first, without those that the server doesn't know yet. */
  messages: Item[];
  /** The server's time cursor of the sync that produced the list. */
  syncedAt: string;
  /** Older ones exist on the server. */
  hasMore: boolean;
  savedAt: number;
  /** The record of a feed's channel. */
  channel?: unknown;
}

type StoreName = "messages" | "posts";
type StoredFeed = { key: string; value: MessageCacheRecord<unknown>; indexes: { savedAt: number } };
interface CacheSchema extends DBSchema {
  messages: StoredFeed;
  posts: StoredFeed;
}

const NAME = "velk-cache";
const VERSION = 2;
const STORES: readonly StoreName[] = ["messages", "posts"];
const MAX_ITEMS = 600;
const MAX_RECORDS = 40;

/** What only this run of the client knows about a record, and media addresses, which die within a day. */
const LOCAL_FIELDS: readonly string[] = ["delivery", "_key", "_dims", "source", "opened", "signed"];

function createStores(database: IDBPDatabase<CacheSchema>): void {
  for (const name of STORES) {
    if (database.objectStoreNames.contains(name)) continue;
    database.createObjectStore(name, { keyPath: "chatId" }).createIndex("savedAt", "savedAt");
  }
}

const keptDatabase = keepDatabaseOpen(NAME, VERSION, createStores);

async function read(store: StoreName, id: string): Promise<MessageCacheRecord<unknown> | null> {
  try {
    return (await (await keptDatabase())?.get(store, id)) ?? null;
  } catch {
    return null;
  }
}

type LocalItem = Record<string, unknown>;

/** The newest items that the server knows, as it sent them. */
function pickStored(items: readonly LocalItem[], hasMore: boolean) {
  const sent = items.filter((item) => !item.delivery);
  const messages = sent
    .slice(-MAX_ITEMS)
    .map((item) =>
      Object.fromEntries(Object.entries(item).filter(([field]) => !LOCAL_FIELDS.includes(field))),
    );
  return { messages, hasMore: hasMore || sent.length > MAX_ITEMS };
}

async function dropOldest(database: IDBPDatabase<CacheSchema>, store: StoreName): Promise<void> {
  const transaction = database.transaction(store, "readwrite");
  const surplus = (await transaction.store.count()) - MAX_RECORDS;
  if (surplus > 0) {
    const oldest = await transaction.store.index("savedAt").getAllKeys(null, surplus);
    await Promise.all(oldest.map((key) => transaction.store.delete(key)));
  }
  await transaction.done;
}

async function write(
  store: StoreName,
  id: string,
  items: readonly unknown[],
  syncedAt: string,
  hasMore: boolean,
  channel?: unknown,
): Promise<void> {
  try {
    const database = await keptDatabase();
    // looked at right before the write: while the database opened, a sign-out may have wiped it
    if (!database || cachesFrozen()) return;
    const stored = pickStored(items as LocalItem[], hasMore);
    const transaction = database.transaction(store, "readwrite");
    const put = transaction.store.put({ chatId: id, ...stored, syncedAt, savedAt: Date.now(), channel });
    // a page that closes now would lose a transaction that isn't committed yet
    transaction.commit();
    await Promise.all([put, transaction.done]);
    await dropOldest(database, store);
  } catch {
    // not stored: the next start asks the server
  }
}

export const readMessages = (chatId: string): Promise<MessageCacheRecord | null> =>
  read("messages", chatId) as Promise<MessageCacheRecord | null>;

export async function writeMessages(
  chatId: string,
  messages: readonly Message[],
  syncedAt: string,
  hasMore: boolean,
): Promise<void> {
  // a secret chat leaves no trace on the device but its keys
  if (messages.some((message) => message.cipher)) return;
  await write("messages", chatId, messages, syncedAt, hasMore);
}

export const readPosts = (feedId: string): Promise<MessageCacheRecord<unknown> | null> =>
  read("posts", feedId);

export const writePosts = (
  feedId: string,
  posts: readonly unknown[],
  syncedAt: string,
  hasMore: boolean,
  channel?: unknown,
): Promise<void> => write("posts", feedId, posts, syncedAt, hasMore, channel);

/** Forgets all messages and posts. Never fails; false when some may be left. */
export const clearMessageCache = (): Promise<boolean> => emptyDatabase(NAME, VERSION, createStores);
