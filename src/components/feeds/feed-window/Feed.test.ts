/*
 * Checks how a feed keeps its rows right while syncs, sendings and failures overlap. A stubbed
 * fetch plays the server: reads are answered from the stored array, and a POST becomes a new
 * message that is passed to the replaceable post function. Tests change these two to choose what
 * the server knows and how it answers, then compare the visible texts, with pending ones in
 * parentheses. The table at the end calls mergeRows directly, without a feed or a server.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import type { Message } from "@/server/api/records";
import { forgetSharedReads } from "@/server/http";
import { Feed } from "./Feed";
import { mergeRows, type Row } from "./rows";

const message = (id: string, second: number, fields: Partial<Message> = {}): Message => ({
  id,
  sender_id: "me",
  content: id,
  created_at: `2026-01-01T12:00:${String(second).padStart(2, "0")}.000Z`,
  ...fields,
});

const PAGE = 4;
let stored: Message[];
/** What happens to the next message that is sent. */
let post: (sent: Message) => Promise<Response>;
let feed: Feed;

beforeEach(() => {
  stored = [message("old", 1, { sender_id: "anna" })];
  post = async (sent) => Response.json(sent);
  vi.spyOn(console, "debug").mockImplementation(() => {});
  vi.stubGlobal("localStorage", { getItem: () => null, setItem: () => {}, removeItem: () => {} });
  vi.stubGlobal("fetch", async (url: string, { method, body }: RequestInit) => {
    if (method !== "POST") {
      const { around, after } = Object.fromEntries(new URL(url).searchParams);
      // Finds where the page starts: at the message asked for, or at the first one later than the
      // given time. Comparing the times as strings works because they share one ISO format, and
      // stored must run from oldest to newest. A plain sync sends neither parameter, so nothing is
      // found and the newest PAGE messages are returned.
      const from = stored.findIndex(({ id, created_at }) => id === around || (after && created_at > after));
      const messages = from < 0 ? stored.slice(-PAGE) : stored.slice(from, from + PAGE);
      const has_newer = messages.at(-1) !== stored.at(-1);
      return Response.json({ messages, deleted: [], authors: [], now: "2026", has_more: true, has_newer });
    }
    const { content } = JSON.parse(String(body));
    // Id and time both follow from the number of stored messages: with only "old" stored, the next
    // is server-1 at second 2 and so sorts after it. Nothing is stored here; post decides that.
    const sent = message(`server-${stored.length}`, 1 + stored.length, { content });
    return post(sent);
  });
  feed = new Feed("chat", "me");
});
afterEach(() => {
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

const texts = () => feed.rows.get()?.map(({ content, pending }) => (pending ? `(${content})` : content));

it("shows a message once, though a sync brings it before the answer to its sending", async () => {
  await feed.sync();
  post = async (sent) => {
    expect(texts()).toEqual(["old", "(hi)"]);
    stored.push(sent);
    const [, row] = feed.rows.get()!;
    await feed.sync();
    expect(texts()).toEqual(["old", "hi"]);
    // The same key before and after means React keeps the row's element when the server's copy
    // replaces the pending one.
    expect(feed.rows.get()![1]!._key).toBe(row!._key);
    return Response.json(sent);
  };
  await feed.send("hi");
  expect(texts()).toEqual(["old", "hi"]);
});

it("has old news until a try succeeds", async () => {
  const { fetch } = globalThis;
  vi.stubGlobal("fetch", async () => Response.json({ error: "broken" }, { status: 500 }));
  await feed.sync();
  // The failed sync rejects nothing, but it leaves the time of the last news at 0, so any age
  // asked for here has passed.
  expect(feed.isOlderThan(30_000)).toBe(true);
  vi.stubGlobal("fetch", fetch);
  forgetSharedReads();
  await feed.sync();
  expect(feed.isOlderThan(30_000)).toBe(false);
});

it("sends one after another, and gives back what the server refuses", async () => {
  await feed.sync();
  const order: string[] = [];
  post = async (sent) => {
    order.push(sent.content!);
    if (sent.content === "bad") return Response.json({ error: "нет" }, { status: 400 });
    stored.push(sent);
    return Response.json(sent);
  };
  feed.text.set("next");
  // All three are handed over without waiting, so the order of arrival proves the feed's queue.
  // The refusal of "bad" must neither stop the last one nor lose its text, which lands above the
  // draft "next".
  const outcomes = await Promise.allSettled(["one", "bad", "one"].map((text) => feed.send(text)));
  expect(outcomes.map(({ status }) => status)).toEqual(["fulfilled", "rejected", "fulfilled"]);
  expect([order, texts(), feed.text.get()]).toEqual([
    ["one", "bad", "one"],
    ["old", "one", "one"],
    "bad\nnext",
  ]);
});

it("doesn't ask to send again what has arrived although its answer got lost", async () => {
  await feed.sync();
  // The sync inside swaps the pending row for the stored message before the 400 arrives. Finding
  // its pending row gone, send then resolves instead of returning the text to the field.
  post = async (sent) => {
    stored.push(sent);
    await feed.sync();
    return Response.json({}, { status: 400 });
  };
  await feed.send("hi");
  expect([texts(), feed.text.get()]).toEqual([["old", "hi"], ""]);
});

it("reaches an older message without leaving a gap", async () => {
  stored = Array.from({ length: 20 }, (_, at) => message(String(at), at));
  await feed.sync();
  expect(texts()).toEqual(["16", "17", "18", "19"]);
  // With pages of 4 this reads 3–6, 7–10, 11–14 and 15–18. It stops there because 18 is no longer
  // older than 16, the oldest row held; 19 comes from the sync before.
  await feed.reach("3");
  expect(texts()).toEqual(stored.slice(3).map(({ id }) => id));
});

it.each<[string, Message[], string[], string]>([
  ["sorts by time", [message("b", 2), message("a", 1)], [], "a b c (mine)"],
  ["updates in place", [message("c", 3, { content: "edited" })], [], "edited (mine)"],
  ["drops what was deleted", [], ["c"], "(mine)"],
  [
    "keeps another person's equal text apart",
    [message("x", 9, { sender_id: "anna", content: "mine" })],
    [],
    "c mine (mine)",
  ],
])("a merge %s", (_, fetched, deleted, expected) => {
  // The pending row has the earlier time, yet is expected last in each case, because unsent rows
  // sort after all others.
  const held: Row[] = [message("c", 3), { ...message("pending-1", 1), content: "mine", pending: true }];
  const rows = mergeRows(held, fetched, deleted);
  expect(rows.map(({ content, pending }) => (pending ? `(${content})` : content)).join(" ")).toBe(expected);
});
