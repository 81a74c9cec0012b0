/*
 * Drives InlineBots with a fake clock and a fake fetch, so each test decides when typing pauses,
 * when the server replies and when the bot answers. The reply to a request carries only a query
 * id; the results come apart from it through receive() and are matched by that id. Tests can
 * therefore play the two in either order.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { InlineBots } from "./InlineBots";

/** The queries that the server got, each with what answers it. */
let asked: Array<{ text: string; reply: (queryId: string) => void; refuse: (error: string) => void }>;
let bots: InlineBots;

beforeEach(() => {
  vi.useFakeTimers();
  asked = [];
  bots = new InlineBots("chat");
  vi.stubGlobal("localStorage", { getItem: () => null, setItem: () => {} });
  vi.stubGlobal(
    "fetch",
    (_: string, { body }: { body: string }) =>
      new Promise((resolve) => {
        const { bot, query } = JSON.parse(body);
        asked.push({
          text: `@${bot} ${query}`,
          reply: (query_id) => resolve(Response.json({ query_id })),
          refuse: (error) => resolve(Response.json({ error }, { status: 404 })),
        });
      }),
  );
});
afterEach(() => {
  // Clearing comes first, while the fake clock that the test's timers belong to is still in place.
  bots.clear();
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

/**
 * The default wait outlasts the typing pause after which a query is sent; 400 ms does not.
 */
const type = async (text: string, waitMs = 450) => {
  bots.updateInlineQuery(text, ["Anna", "Emma Clarke"]);
  await vi.advanceTimersByTimeAsync(waitMs);
};
const answer = (query_id: string, ...titles: string[]) =>
  bots.receive({ query_id, results: titles.map((title) => ({ id: title, title })) });
const shown = () => {
  const held = bots.inlineQueryState.get();
  // An empty answer gives "", so it can't be mistaken for the "…" of a pending one.
  return held && (held.error ?? held.results?.map(({ title }) => title).join(" ") ?? "…");
};

it("asks once one stops typing, and nobody when a member is meant", async () => {
  await type("@dice who", 400);
  await type("@dice who pays?");
  await type("@dice who pays? ");
  expect(asked.map(({ text }) => text)).toEqual(["@dice who pays?"]);
  const mentions = ["@anna who", "@Emma Cl", "@Emma Clarke", "@emma clarke who"];
  // None of these is a query: no words after the bot, a one-letter name, text before the "@", a
  // member's name in full or in part and in either case, or 257 characters.
  for (const text of ["@dice ", "@d who", "hi @dice who", ...mentions, `@dice ${"x".repeat(257)}`]) {
    await type(text);
    expect(bots.inlineQueryState.get()).toBeNull();
  }
  expect(asked).toHaveLength(1);
  // Neither name is a member's: "anna_bot" goes on past "Anna", and "emma who" departs from "Emma
  // Clarke". Both are sent, making three.
  await type("@anna_bot who");
  await type("@emma who");
  expect(asked).toHaveLength(3);
});

it("takes answers that come before the reply, and none to what isn't asked any more", async () => {
  await type("@dice one");
  await type("@dice two");
  // Both answers precede their replies, so no id is known yet and the panel still waits.
  answer("second", "yes", "no");
  answer("first", "late");
  expect(shown()).toBe("…");
  asked[1]!.reply("second");
  await vi.advanceTimersByTimeAsync(0);
  expect(shown()).toBe("yes no");
  asked[0]!.reply("first");
  await vi.advanceTimersByTimeAsync(0);
  answer("first", "old");
  expect(shown()).toBe("yes no");

  await type("@dice three");
  await type("@dice four");
  asked[3]!.reply("fourth");
  // The refusal belongs to the query before the current one and must not show as its error.
  asked[2]!.refuse("Бот не найден");
  await vi.advanceTimersByTimeAsync(0);
  expect(shown()).toBe("…");
});

it("says that a bot is silent, until it answers after all", async () => {
  await type("@snail how long?");
  asked[0]!.reply("q");
  // 11,900 ms is still waiting and 12,100 ms is silence, which brackets the limit.
  await vi.advanceTimersByTimeAsync(11_900);
  expect(shown()).toBe("…");
  await vi.advanceTimersByTimeAsync(200);
  expect(shown()).toBe("@snail не отвечает");
  answer("q", "long");
  expect(shown()).toBe("long");
  await type("@ghost hi");
  asked[1]!.refuse("Бот не найден");
  await vi.advanceTimersByTimeAsync(0);
  expect(shown()).toBe("Бот не найден");
});
