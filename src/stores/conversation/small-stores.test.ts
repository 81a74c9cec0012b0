/*
 * Tests the small parts of the conversation store: effects seen once, read marks, answers to
 * deleted messages and the short text of a message. Storage and `fetch` are replaced before each
 * test, so what is stored and what the server is told can be compared directly.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import type { Message } from "@/server/api/records";
import { ownProfile } from "@/stores/profile";
import { conversationOf, isReadByOthers, lastMessageText, markBurstsSeen, rowsIn, seenEffectIds } from ".";

let storage: Map<string, string>;
let told: string[][];

beforeEach(() => {
  // Exactly as many ids as are kept, so a single new one pushes out "old-0".
  storage = new Map([["velk:bursts", JSON.stringify(Array.from({ length: 200 }, (_, at) => `old-${at}`))]]);
  told = [];
  vi.spyOn(console, "debug").mockImplementation(() => {});
  vi.stubGlobal("localStorage", {
    getItem: (key: string) => storage.get(key) ?? null,
    setItem: (key: string, value: string) => storage.set(key, value),
  });
  vi.stubGlobal("fetch", async (_: string, { body }: RequestInit) => {
    told.push(JSON.parse(String(body)).ids);
    return Response.json({});
  });
});
afterEach(() => {
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

it("plays an effect once: the stored ids are the last ones, the page remembers all", async () => {
  // One id is new but doubled, one is known already: only "new" may be told, and only once.
  markBurstsSeen(["new", "old-1", "new"]);
  markBurstsSeen(["new"]);
  const stored = JSON.parse(storage.get("velk:bursts")!);
  expect([stored.length, stored[0], stored.at(-1)]).toEqual([200, "old-1", "new"]);
  // The cut to 200 applies to what is stored; the set in memory still has the id that fell out.
  expect(seenEffectIds.has("old-0")).toBe(true);
  // `markBurstsSeen` doesn't wait for its request, so the test has to.
  await vi.waitFor(() => expect(told).toEqual([["new"]]));
});

it("knows what others have read, though the answers are older than that", () => {
  ownProfile.set({ id: "anna", username: "anna" });
  const chat = conversationOf("with-boris");
  const message = (id: string, second: number): Message => ({
    id,
    sender_id: "anna",
    created_at: `2026-01-01T08:00:0${second}.000Z`,
  });
  chat.take({ from: "newest", messages: [message("a", 1)], hasOlder: false, hasNewer: false });
  chat.add([{ ...message("b", 2), _key: "b-copy", delivery: { state: "sending" } }]);
  // The receipt is of second 3: it covers "a" and the still unsent "b" of second 2, but not "c" of
  // second 4. The answer to "b" and the sync come afterwards and must not undo the mark.
  chat.read({ chat_id: "with-boris", reader_id: "boris", read_at: message("", 3).created_at });
  chat.settle("b-copy", message("b", 2));
  chat.take({ from: "sync", messages: [message("a", 1), message("c", 4)], deleted: [] });
  const rows = rowsIn(chat.list.get());
  expect(rows.filter(isReadByOthers).map(({ id }) => id)).toEqual(["a", "b"]);
});

it("leaves no words of a deleted message in its answers", () => {
  const chat = conversationOf("with-boris");
  const answer = { id: "answer", created_at: "2026-01-01T09:00:00.000Z", content: "Ого" };
  const reply_to = { id: "told", sender_username: "boris", preview: "Тайна", quote: "Тай" };
  chat.take({ from: "newest", messages: [{ ...answer, reply_to }], hasOlder: true, hasNewer: false });
  chat.take({ from: "sync", messages: [], deleted: ["told"] });
  // "Тай" begins the preview and is the whole quote, so one search finds a trace of either.
  expect(JSON.stringify(chat.list.get())).not.toContain("Тай");
});

// The cases at the edges: coordinates of 0 still make a place, and blank text gives way to the
// file. Text is trimmed and cut at 120 units; an emoji takes two, so after 119 letters it is
// dropped whole rather than halved. Offset 4 and length 3 hide "кот".
it.each<[Partial<Message>, string]>([
  [{ content: "Где ты?", geo_lat: 0, geo_lng: 0 }, "📍 Геопозиция"],
  [{ content: "  ", file_url: "/f" }, "Файл"],
  [{ content: ` ${"я".repeat(300)}` }, "я".repeat(120)],
  [{ content: `${"я".repeat(119)}😀` }, "я".repeat(119)],
  [{ content: "Это кот", entities: [{ type: "spoiler", offset: 4, length: 3 }] }, "Это ░░░"],
  [{}, "Сообщение"],
])("says in a few words what %o is", (fields, text) => {
  expect(lastMessageText({ id: "m", created_at: "", ...fields })).toBe(text);
});
