import "fake-indexeddb/auto";
import { afterEach, beforeAll, beforeEach, expect, it, vi } from "vitest";
import { on } from "@/platform/events";
import { toasts } from "@/platform/toast";
import type { Message } from "@/server/api/records";
import { readMessages, writeMessages } from "@/server/cache";
import { openChat } from "@/stores/chats";
import { conversationOf } from "../conversations";
import type { Row } from "../types";
import { deleteWithUndo, pendingDelete, undoDelete } from "./deletions";

/**
 * Ids must be single letters from a to f: the letter's place becomes the second of its time, so
 * "c" is sent at 12:00:02.
 */
const message = (id: string): Message => ({
  id,
  sender_id: "anna",
  content: id,
  created_at: `2026-01-01T12:00:0${"abcdef".indexOf(id)}.000Z`,
});
const newest = (ids: string) => ({
  from: "newest" as const,
  messages: [...ids].map(message),
  hasOlder: false,
  hasNewer: false,
});

/**
 * One target for all tests: the deletions listen to `pagehide` just once, on the `window` of that
 * moment.
 */
const page = new EventTarget();
/** What the server was asked to remove, and its answers by id; 200 for all others. */
let asked: string[];
let answers: Record<string, number>;
let chats = 0;

/** Without moving the clock. */
async function soon(check: () => unknown): Promise<void> {
  // Waits by real `setImmediate` turns, which the fake timers leave alone.
  for (let tries = 0; tries < 1000; tries += 1) {
    try {
      await check();
      return;
    } catch {
      await new Promise(setImmediate);
    }
  }
  // Outside the `try`, so that the last failure reaches the test.
  await check();
}

function open(ids: string) {
  chats += 1;
  const chatId = `chat-${chats}`;
  openChat.set({ id: chatId, kind: "direct" });
  const conversation = conversationOf(chatId);
  conversation.take(newest(ids));
  // Rows that are merely leaving still count here; hidden ones don't.
  const seen = () => conversation.list.get()?.order.filter((key) => !conversation.hidden.get().has(key));
  return { chatId, conversation, seen: () => seen()?.join("") };
}

// opening it takes time, which would fly by later
beforeAll(() => readMessages("none"));
beforeEach(() => {
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
  asked = [];
  answers = {};
  toasts.set([]);
  vi.stubGlobal("window", page);
  vi.stubGlobal("localStorage", { getItem: () => null, setItem: () => {}, removeItem: () => {} });
  vi.stubGlobal("fetch", async (url: string, { body, keepalive }: RequestInit) => {
    const [, id] = /messages\/(\w+)\/remove/.exec(url) ?? [];
    if (!id) return Response.json({});
    asked.push(`${id} ${JSON.parse(String(body)).scope}${keepalive ? " at last" : ""}`);
    return Response.json({}, { status: answers[id] ?? 200 });
  });
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

it("keeps only the last deletion open, and asks for nothing that was taken back", async () => {
  const { chatId, seen } = open("abc");
  deleteWithUndo(chatId, ["a"], "all");
  expect(seen()).toBe("abc"); // its effect plays on it
  // Carries out the first deletion, which hides "a" at once, before its request is answered.
  deleteWithUndo(chatId, ["b"], "me");
  expect(seen()).toBe("bc");
  await soon(() => expect(asked).toEqual(["a all"]));
  // Just short of the undo time: "b" is hidden by now, but not yet asked for.
  await vi.advanceTimersByTimeAsync(4900);
  expect(seen()).toBe("c");
  undoDelete();
  expect([seen(), pendingDelete.get()]).toEqual(["bc", null]);
  await vi.advanceTimersByTimeAsync(10_000);
  expect(asked).toEqual(["a all"]);
});

it("brings back what the server keeps, and says so once", async () => {
  const { chatId, conversation, seen } = open("abcd");
  await writeMessages(chatId, [..."abcd"].map(message), "now", false);
  // A 404 counts as deleted, so just "a" and "c" come back, with one toast for both.
  answers = { a: 403, b: 404, c: 403 };
  deleteWithUndo(chatId, ["a", "b", "c"], "all");
  await vi.advanceTimersByTimeAsync(5000);
  await soon(() => expect(seen()).toBe("acd"));
  expect(toasts.get().map(({ text }) => text)).toEqual(["Не удалось удалить"]);
  const stored = async () => (await readMessages(chatId))?.messages.map(({ id }) => id).join("");
  await soon(async () => expect(await stored()).toBe("acd"));
  // an answer from before the deletion
  conversation.take(newest("abcd"));
  expect(seen()).toBe("acd");
});

it("deletes what a jump has taken out of sight, and drops what never went out", async () => {
  const { chatId, conversation, seen } = open("ab");
  // Its `delivery` leaves it without a server id, so it goes through the outbox and no request
  // names it.
  const copy = { ...message("f"), id: "pending-f", _key: "f", delivery: { state: "failed" } } as Row;
  conversation.add([copy]);
  deleteWithUndo(chatId, ["b", "f"], "me");
  conversation.take({ ...newest("cd"), from: "jump" });
  await vi.advanceTimersByTimeAsync(5000);
  await soon(() => expect(asked).toEqual(["b me"]));
  await soon(() => expect(seen()).toBe("cd"));
  expect(conversation.list.get()?.byKey.get("f")).toBeUndefined();
});

it("tells of every message that others delete, also of those that aren't loaded", () => {
  const { conversation, seen } = open("ab");
  const gone = new Set<string>();
  const stop = on("velk:gone", ({ ids }) => {
    for (const id of ids) gone.add(id);
  });
  // "old" has no row, so its id is told in place of a key.
  conversation.take({ from: "sync", messages: [], deleted: ["b", "old"] });
  stop();
  expect([[...gone], seen()]).toEqual([["b", "old"], "ab"]); // its effect plays on it
});

it("is the closing page's last word", async () => {
  const { chatId } = open("abc");
  deleteWithUndo(chatId, ["a", "b"], "all");
  // The clock stands still: the event alone sends both requests, with `keepalive`.
  page.dispatchEvent(new Event("pagehide"));
  await soon(() => expect(asked).toEqual(["a all at last", "b all at last"]));
});
