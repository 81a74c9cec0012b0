/*
 * Checks when a reply that the page asked for early may stand in for a request, and what it looks
 * like to its taker. The tests put one entry into the global velkFirst, keyed by its address
 * without the query, and then ask takeEarlyReply for it. Stubs and spies are undone after each
 * test, so a mocked clock can't age the next test's reply.
 */
import { afterEach, expect, it, vi } from "vitest";
import { takeEarlyReply } from "./early";

const URL = "https://api/chats/";
const as = (token: string) => ({ headers: { Authorization: `Bearer ${token}` } });
afterEach(() => {
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

it.each([
  ["serves the same user", `${URL}?_=1`, "own", [true, false]],
  ["isn't given to another user, nor kept", `${URL}?_=1`, "other", [false, false]],
  ["doesn't answer another question", "https://api/wall/?_=1", "own", [false, false]],
])("a reply that was asked for early %s", (_, url, token, taken) => {
  const reply = Promise.resolve(new Response());
  vi.stubGlobal("velkFirst", { [URL]: { reply, authorization: "Bearer own" } });
  // Asks twice because a take removes the entry: the owner gets [true, false]. Another user's try
  // removes it too.
  expect([takeEarlyReply(url, as(token)), takeEarlyReply(url, as(token))].map(Boolean)).toEqual(taken);
});

it("answers no change at the same address", () => {
  const reply = Promise.resolve(new Response());
  vi.stubGlobal("velkFirst", { [URL]: { reply, authorization: "Bearer own" } });
  // The POST is turned away before the entry is removed, so the GET after it still finds the
  // reply.
  expect(takeEarlyReply(URL, { ...as("own"), method: "POST" })).toBeUndefined();
  expect(takeEarlyReply(URL, { ...as("own"), method: "GET" })).toBe(reply);
});

it("is too old once the page has waited for long", () => {
  vi.stubGlobal("velkFirst", {
    [URL]: { reply: Promise.resolve(new Response()), authorization: "Bearer own" },
  });
  // Far past the 10 000 ms for which early replies count.
  vi.spyOn(performance, "now").mockReturnValue(60_000);
  expect(takeEarlyReply(URL, as("own"))).toBeUndefined();
});

it("has been read where the page waits for it: any number may take its record, and a refusal its text", async () => {
  const take = (reply: Response, record: unknown) => {
    const early = {
      reply: Promise.resolve(reply),
      record: Promise.resolve(record),
      authorization: "Bearer own",
    };
    vi.stubGlobal("velkFirst", { [URL]: early });
    return takeEarlyReply(URL, as("own"))!;
  };
  const list = [{ id: "1" }];
  const reply = await take(new Response("[]", { headers: { ETag: '"v1"' } }), list);
  // The body says "[]" while the record holds one item, so equality proves that json() gives the
  // record. Reading twice works because no body is consumed.
  expect([await reply.clone().json(), await reply.json()]).toEqual([list, list]);
  expect([reply.ok, reply.headers.get("ETag")]).toEqual([true, '"v1"']);
  // A reply that isn't ok is passed on as it came, with its body unread.
  const refusal = await take(new Response("no", { status: 401 }), null);
  expect([refusal.status, await refusal.text()]).toEqual([401, "no"]);
});
