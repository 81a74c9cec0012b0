import "fake-indexeddb/auto";
import { IDBFactory } from "fake-indexeddb";
import { deleteDB, openDB } from "idb";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import type { Message } from "@/server/api/records";

/**
 * Being a Map, it lets tests list keys in the order of insertion and ask for the size, while the
 * cache sees the usual three methods.
 */
class Storage extends Map<string, string> {
  isFull = false;
  getItem = (key: string) => this.get(key) ?? null;
  setItem = (key: string, value: string) => {
    // The same kind of error that a browser throws when the quota is used up, so the cache's own
    // handling is put to work.
    if (this.isFull) throw new DOMException("full", "QuotaExceededError");
    this.set(key, value);
  };
  removeItem = (key: string) => void this.delete(key);
}

/**
 * Only the type is imported here. A static import would give one module for the whole run, and
 * state such as a freeze would reach into later tests.
 */
let cache: typeof import("./index");
let storage: Storage;
let raised: string[];

/** The page loads anew: memory is gone, storage stays. */
async function reload() {
  // Without this the import below would return the module already loaded, with its memory intact.
  vi.resetModules();
  cache = await import("./index");
}

beforeEach(async () => {
  // Only the date and timeouts stand still. Database work goes on in real time, which is why tests
  // can await it without moving the clock.
  vi.useFakeTimers({ toFake: ["Date", "setTimeout", "clearTimeout"], now: 1000 });
  globalThis.indexedDB = new IDBFactory();
  storage = new Storage();
  raised = [];
  vi.stubGlobal("localStorage", storage);
  // Must be in place before the cache raises anything; it keeps the event types in order, and
  // nothing else of a window exists here.
  vi.stubGlobal("window", { dispatchEvent: (event: Event) => raised.push(event.type) });
  await reload();
});

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

/**
 * `extra` is spread last, so it can add local fields or replace the id and time.
 */
const message = (n: number, extra: object = {}): Message => ({ id: `m${n}`, created_at: `${n}`, ...extra });
const range = (count: number) => Array.from({ length: count }, (_, n) => message(n));

test("keeps session entries under their own keys and tells of a new profile only", () => {
  cache.writeCache("chats", [{ id: "c1" }]);
  expect(raised).toEqual([]);
  cache.writeCache("user", { id: "u1", username: "ann" });
  expect(raised).toEqual(["velk:sections"]);
  cache.writeCache("saved", { id: "s1" });
  // The name given to `writeCache` isn't always the key's ending: "saved" is kept as
  // cache_saved_chat.
  expect([...storage.keys()]).toEqual(
    expect.arrayContaining(["cache_chats", "cache_user", "cache_saved_chat"]),
  );
  expect(cache.readCache("chats")).toEqual([{ id: "c1" }]);
});

test.each([
  ["nothing", null],
  ["a cut text", '[{"id":'],
  ["a record where a list belongs", '{"error":"502"}'],
])("reads %s as no chats", (_what, stored) => {
  if (stored) storage.set("cache_chats", stored);
  expect(cache.readCache("chats")).toBeNull();
});

test("a full or forbidden storage harms nobody", () => {
  storage.isFull = true;
  cache.writeCache("wall", { id: "w" });
  expect(cache.readCache("wall")).toBeNull();
  // Now each access to a storage method would throw, not just writing. Clearing must still raise
  // its event.
  vi.stubGlobal("localStorage", undefined);
  cache.writeCache("wall", { id: "w" });
  expect(cache.readCache("wall")).toBeNull();
  cache.clearSessionCache();
  expect(raised).toEqual(["velk:session-cleared"]);
});

test("leaving forgets drafts and participants too, a reset keeps the drafts", () => {
  const fill = () => {
    // access_token stands for a key that isn't the cache's to remove: it survives both ways of
    // clearing.
    for (const key of ["cache_user", "cache_wall", "chat_participants_cache", "velk:drafts", "access_token"])
      storage.set(key, "{}");
  };
  fill();
  cache.clearSessionCache({ keepDrafts: true });
  expect([...storage.keys()]).toEqual(["velk:drafts", "access_token"]);
  fill();
  cache.clearSessionCache();
  expect([...storage.keys()]).toEqual(["access_token"]);
  expect(raised).toEqual(["velk:session-cleared", "velk:session-cleared"]);
});

test("stores the newest 600 messages that the server knows, without local fields", async () => {
  const sent = range(640).map((one) => ({
    ...one,
    _key: "k",
    _dims: { w: 1, h: 1 },
    opened: { fields: {} },
  }));
  const waiting = Array.from({ length: 10 }, (_, n) => message(900 + n, { delivery: { state: "sending" } }));
  await cache.writeMessages("c1", [...sent, ...waiting], "now-1", false);
  await reload();
  const record = await cache.readMessages("c1");
  expect(record).toMatchObject({ chatId: "c1", syncedAt: "now-1", hasMore: true, savedAt: 1000 });
  // The 10 waiting messages go first, then the 40 oldest of 640, which leaves m40 to m639. Were
  // the order reversed, waiting ones would take places and fewer than 600 would be stored. The cut
  // also turns `hasMore` to true, although false was passed in: the stored list no longer reaches
  // the beginning.
  expect(record?.messages).toEqual(range(640).slice(40));
});

test("waiting copies alone don't make a list longer than it is", async () => {
  await cache.writeMessages(
    "c1",
    [...range(600), message(900, { delivery: { state: "sending" } })],
    "now",
    false,
  );
  // 601 went in, but the waiting one isn't counted against the 600, so nothing is cut and
  // `hasMore` stays false.
  expect(await cache.readMessages("c1")).toMatchObject({ hasMore: false, messages: range(600) });
  expect(await cache.readMessages("c2")).toBeNull();
});

test("never stores a secret chat", async () => {
  await cache.writeMessages("c1", [message(1)], "now", false);
  // One message with a `cipher` stops the write as a whole: the earlier record keeps its "now"
  // instead of getting "later" with the readable part.
  await cache.writeMessages("c1", [message(1), message(2, { cipher: "AAAA" })], "later", false);
  expect(await cache.readMessages("c1")).toMatchObject({ syncedAt: "now" });
});

test("drops the chat that was saved longest ago, posts apart from messages", async () => {
  await cache.writePosts(
    "f1",
    [
      { id: "p1", _key: "p1" },
      { id: "p2", delivery: { state: "sending" } },
    ],
    "n",
    true,
  );
  // The clock moves with each chat, so c1 to c40 are saved at 1001 to 1040 and their order by age
  // is certain.
  for (let n = 1; n <= 40; n++) {
    vi.setSystemTime(1000 + n);
    await cache.writeMessages(`c${n}`, [message(n)], "now", false);
  }
  vi.setSystemTime(2000);
  // Saving c1 again makes c2 the oldest. The 41st chat then pushes out c2, not c1, which was
  // created first.
  await cache.writeMessages("c1", [message(1)], "again", false);
  await cache.writeMessages("c41", [message(41)], "now", false);
  expect(await cache.readMessages("c2")).toBeNull();
  expect(await cache.readMessages("c1")).toMatchObject({ syncedAt: "again" });
  expect(await cache.readMessages("c3")).not.toBeNull();
  // The posts were saved at 1000, before any chat, and are still there: they take no place among
  // the 40. The post still being sent was left out.
  expect(await cache.readPosts("f1")).toMatchObject({ messages: [{ id: "p1" }], hasMore: true });
});

test("nothing is written behind the wipe", async () => {
  await cache.writeMessages("c1", [message(1)], "now", false);
  // Not awaited on purpose: this write is under way when the freeze and the wipe come, and must
  // leave nothing behind them.
  const late = cache.writeMessages("c2", [message(2)], "now", false);
  cache.freezeCaches();
  expect(await cache.clearMessageCache()).toBe(true);
  await late;
  await cache.writePosts("f1", [{ id: "p1" }], "now", false);
  cache.writeCache("user", { id: "u1", username: "ann" });
  expect(cache.cachesFrozen()).toBe(true);
  expect(storage.size).toBe(0);
  expect(raised).toEqual([]);
  for (const id of ["c1", "c2"]) expect(await cache.readMessages(id)).toBeNull();
  expect(await cache.readPosts("f1")).toBeNull();
});

test("gives way to a page that deletes the database, then opens it anew", async () => {
  await cache.writeMessages("c1", [message(1)], "now", false);
  const blocked = vi.fn();
  // Deleting asks open connections to close; `blocked` is called only if one stays open. The write
  // after it shows that a lost connection is replaced.
  await deleteDB("velk-cache", { blocked });
  expect(blocked).not.toHaveBeenCalled();
  await cache.writeMessages("c2", [message(2)], "now", false);
  expect(await cache.readMessages("c2")).not.toBeNull();
});

test("does without a database that another page holds, and wipes once it is free", async () => {
  // This connection has no handler that closes it when a newer version is wanted, so it stands in
  // the way until `older.close()`.
  const older = await openDB("velk-cache", 1);
  await cache.writeMessages("c1", [message(1)], "now", false);
  expect(await cache.readMessages("c1")).toBeNull();
  const wipe = cache.clearMessageCache();
  // As long as `OPEN_TIMEOUT_MS` in database.ts. The wipe has to end with false after that time
  // rather than wait for the other page.
  await vi.advanceTimersByTimeAsync(4000);
  expect(await wipe).toBe(false);
  older.close();
  expect(await cache.clearMessageCache()).toBe(true);
});
