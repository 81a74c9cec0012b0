import { afterEach, expect, it, vi } from "vitest";
import { takeEarlyReply } from "./early";

const URL = "https://api/chats/";
const as = (token: string) => ({ headers: { Authorization: `Bearer ${token}` } });
afterEach(() => void vi.unstubAllGlobals());

it.each([
  ["serves the same user", `${URL}?_=1`, "own", [true, false]],
  ["isn't given to another user, nor kept", `${URL}?_=1`, "other", [false, false]],
  ["doesn't answer another question", "https://api/wall/?_=1", "own", [false, false]],
])("a reply that was asked for early %s", (_, url, token, taken) => {
  const reply = Promise.resolve(new Response());
  vi.stubGlobal("velkFirst", { [URL]: { reply, authorization: "Bearer own" } });
  expect([takeEarlyReply(url, as(token)), takeEarlyReply(url, as(token))].map(Boolean)).toEqual(taken);
});

it("answers no change at the same address", () => {
  const reply = Promise.resolve(new Response());
  vi.stubGlobal("velkFirst", { [URL]: { reply, authorization: "Bearer own" } });
  expect(takeEarlyReply(URL, { ...as("own"), method: "POST" })).toBeUndefined();
  expect(takeEarlyReply(URL, { ...as("own"), method: "GET" })).toBe(reply);
});

it("is too old once the page has waited for long", () => {
  vi.stubGlobal("velkFirst", {
    [URL]: { reply: Promise.resolve(new Response()), authorization: "Bearer own" },
  });
  vi.spyOn(performance, "now").mockReturnValue(60_000);
  expect(takeEarlyReply(URL, as("own"))).toBeUndefined();
});
