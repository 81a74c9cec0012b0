/*
 * Checks `createMessageSearch` without React or a server: fake timers play the pause after typing,
 * and a stubbed `fetch` files each request together with a function that answers it. A test types
 * through `startTyping`, lets the pause go by, answers the requests in whatever order it needs and
 * compares what is shown. The list of requests starts empty in each test, so an index into it is
 * the order of asking.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import type { MessageSearchHit } from "@/server/api/records";
import { createMessageSearch } from "./searching";

interface Request {
  asked: Record<string, string>;
  /** Lets the server answer, and the search take it. */
  answer: (body: object, status?: number) => Promise<void>;
}

/** What the server was asked, oldest first. */
let requests: Request[];

beforeEach(() => {
  vi.useFakeTimers();
  requests = [];
  vi.stubGlobal("localStorage", { getItem: () => "token" });
  vi.stubGlobal(
    "fetch",
    (url: string) =>
      new Promise<Response>((resolve) => {
        // The `_` parameter is set aside, so that comparisons of `asked` see only the others.
        const { _, ...asked } = Object.fromEntries(new URL(url).searchParams);
        const answer = async (body: object, status = 200) => {
          resolve(new Response(JSON.stringify(body), { status }));
          // Advancing by zero lets the promises between the response and the store settle, so the
          // state can be checked as soon as the answer is awaited.
          await vi.advanceTimersByTimeAsync(0);
        };
        requests.push({ asked, answer });
      }),
  );
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

/**
 * `created_at` is no real date but carries the id, so the `before` of a later request tells which
 * hit it was taken from.
 */
const hit = (id: string): MessageSearchHit => ({
  id,
  chat: { id: "chat" },
  text: id,
  created_at: `time of ${id}`,
});
/**
 * Each character becomes a hit: "abc" gives the hits a, b and c.
 */
const page = (ids: string, has_more = false) => ({ items: [...ids].map(hit), has_more });

/** A search field: each text takes back the one before. */
function startTyping(chatId?: string) {
  const search = createMessageSearch(chatId);
  let undo = () => {};
  return {
    type(text: string) {
      undo();
      undo = search.ask(text);
    },
    leave: () => undo(),
    more: search.more,
    shown() {
      const { hits, ...state } = search.found.get();
      return { hits: hits.map(({ id }) => id).join(""), ...state };
    },
  };
}
/**
 * Spread first, so that a test can override a single field after it.
 */
const still = { hasMore: false, loading: false, error: null };
const pause = () => vi.advanceTimersByTimeAsync(350);

it("asks once, 350 ms after the last letter, and says from the first one on that it searches", async () => {
  const field = startTyping("chat-1");
  field.type("п");
  expect(field.shown()).toEqual({ hits: "", ...still });
  // Each text waits 349 ms, and the next one undoes it a millisecond before its request would go
  // out. So 3 × 349 = 1047 ms pass with nothing asked.
  for (const text of ["пр", "при", "прив"]) {
    field.type(text);
    expect(field.shown().loading).toBe(true);
    await vi.advanceTimersByTimeAsync(349);
  }
  expect(requests).toEqual([]);
  await vi.advanceTimersByTimeAsync(1);
  expect(requests.map(({ asked }) => asked)).toEqual([{ q: "прив", chat: "chat-1" }]);
  await requests[0]!.answer(page("ab"));
  expect(field.shown()).toEqual({ hits: "ab", ...still });
});

it("takes only answers to the last query, first pages and next ones alike", async () => {
  const field = startTyping();
  field.type("late 1");
  await pause();
  field.type("late 2");
  await pause();
  await requests[1]!.answer(page("b", true));
  // The older answer comes last, but its question number is out of date, so b stays.
  await requests[0]!.answer(page("a"));
  expect(field.shown()).toEqual({ hits: "b", ...still, hasMore: true });

  void field.more();
  field.type("late 3");
  // This is the next page of "late 2", answered after "late 3" was typed: c is refused, and b
  // stays on show while the new search waits.
  await requests[2]!.answer(page("c"));
  expect(field.shown()).toMatchObject({ hits: "b", loading: true });
  field.type("l");
  await pause();
  expect(field.shown()).toEqual({ hits: "", ...still });
  // Two first pages and one next page: "late 3" was undone before its pause had ended.
  expect(requests).toHaveLength(3);

  field.type("late 4");
  field.leave();
  await pause();
  expect(requests).toHaveLength(3);
});

it("goes on from the last hit, lists each one once, and keeps them when a page fails", async () => {
  const field = startTyping();
  void field.more(); // nothing to go on from
  field.type("pages");
  await pause();
  await requests[0]!.answer(page("abc", true));
  void field.more();
  void field.more(); // a second tap
  expect(requests).toHaveLength(2);
  expect(requests[1]!.asked).toEqual({ q: "pages", before: "time of c" });
  // Hit c comes a second time and is dropped by its id, so abc and cde make abcde.
  await requests[1]!.answer(page("cde", true));
  expect(field.shown()).toEqual({ hits: "abcde", ...still, hasMore: true });

  void field.more();
  // Unlike a failed first page, a failed next one sets no error and keeps `hasMore`, so the user
  // can ask for it again.
  await requests[2]!.answer({ error: "Нет" }, 400);
  expect(field.shown()).toEqual({ hits: "abcde", ...still, hasMore: true });
});

it.each([
  [404, {}, "Поиск сейчас недоступен"],
  [400, { error: "Слишком длинный запрос" }, "Слишком длинный запрос"],
])("says why a search failed with %i, until the next one", async (status, body, error) => {
  const field = startTyping();
  field.type(`refused ${status}`);
  await pause();
  await requests[0]!.answer(body, status);
  expect(field.shown()).toEqual({ hits: "", ...still, error });
  field.type("");
  expect(field.shown().error).toBeNull();
});
