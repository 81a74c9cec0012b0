/*
 * Checks the list functions with chats spelled in letters, where a letter is a message's id and
 * content and gives its second of the minute. The held list is built with mergeMessages and
 * mergeById themselves, then a page or an answer is folded in, and `show` turns the outcome into a
 * short string to compare. The functions return a new list rather than change the held one, so
 * object identity tells whether a merge changed anything.
 */
import { expect, it } from "vitest";
import type { Message } from "@/server/api/records";
import { dropRows, EMPTY_LIST, keepNewest, mergeById, mergeMessages, settleCopy } from "./merging";
import type { Page, Row, RowList } from "./types";

/** "c" was written at second 3 of the minute. */
const message = (id: string, fields: Partial<Message> = {}): Message => ({
  id,
  created_at: `2026-01-01T12:00:${String(id.charCodeAt(0) - 96).padStart(2, "0")}.000Z`,
  content: id,
  ...fields,
});
/**
 * Its time is second 1, before "b", so a copy that were sorted by time would show up at the front
 * instead of the end.
 */
const copy = (key: string): Row => ({
  ...message("a", { content: key }), // the device's clock runs slow
  id: `pending-${key}`,
  _key: key,
  delivery: { state: "sending" },
});
const messages = (ids: string) => [...ids].map((id) => message(id));
const newest = (ids: string, hasOlder = false, hasNewer = false) => ({
  from: "newest" as const,
  messages: messages(ids),
  hasOlder,
  hasNewer,
});
const sync = (...records: Message[]): Page => ({ from: "sync", messages: records, deleted: [] });
const GONE = new Set(["x"]);

/**
 * With `hasNewer` the copies are held in `byKey` but left out of `order`: listOf("bc", ["hi"],
 * true, true) shows as "…bc…" until a page closes the gap.
 */
const listOf = (ids: string, copies: string[] = [], hasOlder = false, hasNewer = false): RowList =>
  mergeById(mergeMessages(null, newest(ids, hasOlder, hasNewer), GONE), copies.map(copy));

/** "…cd(hi)": older ones exist, then c and d, then "hi" on its way. */
const show = ({ order, byKey, hasOlder, hasNewer }: RowList): string =>
  [
    hasOlder ? "…" : "",
    ...order.map((key) =>
      byKey.get(key)!.delivery ? `(${byKey.get(key)!.content})` : byKey.get(key)!.content,
    ),
    hasNewer ? "…" : "",
  ].join("");

// Each case is a name, the held list, the page and the expected string. For "adds nothing behind a
// gap" the oldest held row is "d" at second 4 and older ones are missing, so "a" at second 1 is
// refused while "f" is added: "…def".
it.each<[string, RowList, Page, string]>([
  ["adds what is new, by time", listOf("bd"), sync(message("c"), message("e")), "bcde"],
  ["leaves what is on its way at the end", listOf("b", ["hi"]), sync(message("c")), "bc(hi)"],
  ["changes in place", listOf("bc"), sync(message("b", { content: "edited" })), "editedc"],
  ["drops what was deleted before an older answer came", listOf("b"), sync(message("x")), "b"],
  ["adds nothing behind a gap", listOf("de", [], true), sync(message("a"), message("f")), "…def"],
  ["adds nothing new while newer ones are missing", listOf("de", [], true, true), sync(message("f")), "…de…"],
  [
    "changes what is held all the same",
    listOf("de", [], true, true),
    sync(message("e", { content: "edited" })),
    "…dedited…",
  ],
  [
    "skips a damaged record",
    listOf("b"),
    sync({} as Message, null as unknown as Message, message("c")),
    "bc",
  ],
  [
    "continues at the top",
    listOf("de", ["hi"], true),
    { from: "older", messages: messages("bc"), hasMore: false },
    "bcde(hi)",
  ],
  [
    "brings back what is on its way with the newest",
    listOf("bc", ["hi"], true, true),
    { from: "newer", messages: messages("d"), hasMore: false },
    "…bcd(hi)",
  ],
  ["replaces the server's rows only", listOf("bc", ["hi"]), newest("ef", true), "…ef(hi)"],
  [
    "keeps what came while the answer was under way",
    listOf("bcg"),
    { ...newest("ef", true), asOf: message("f").created_at },
    "…efg",
  ],
  [
    "hides what is on its way after a jump",
    listOf("e", ["hi"]),
    { ...newest("bc", true, true), from: "jump" },
    "…bc…",
  ],
  ["shows a live message at once", listOf("b", ["hi"]), { from: "live", messages: messages("c") }, "bc(hi)"],
  [
    "believes a sync rather than a late live message",
    listOf("b"),
    { from: "live", messages: [message("b", { content: "old" })] },
    "b",
  ],
])("%s", (_, list, page, expected) => {
  const next = mergeMessages(list, page, GONE);
  expect(show(next)).toBe(expected);
  // saying it again changes nothing, so nothing is drawn again
  expect(mergeMessages(next, page, GONE)).toBe(next);
});

it("keeps a row's key when its message arrives, by the answer or by a sync", () => {
  const sent = message("c", { content: "hi" });
  // The copy's row takes the record with id "c" but stays under the key "hi", so a later record
  // with that id has to be led back to "hi".
  const byAnswer = settleCopy(listOf("b", ["hi"]), "hi", sent);
  expect([show(byAnswer), byAnswer.order]).toEqual(["bhi", ["b", "hi"]]);
  // the server may not know `client_id`
  const synced = mergeMessages(byAnswer, sync({ ...sent, content: "edited" }), GONE);
  expect([show(synced), synced.order]).toEqual(["bedited", ["b", "hi"]]);
});

it.each<[string, Message]>([
  ["names the copy", message("c", { client_id: "hi" })],
  ["doesn't", message("c")],
])("shows a message once when a sync is faster than its answer and %s", (_, synced) => {
  // No keys are passed, so "c" gets a row of its own beside the copy, "bc(hi)", whether or not it
  // carries `client_id`. The answer then finds its id under another key and only the copy goes.
  const list = mergeMessages(listOf("b", ["hi"]), sync(synced), GONE);
  expect(show(settleCopy(list, "hi", message("c")))).toBe("bc");
});

it("shows a message whose answer came after it was given up", () => {
  // With the copy gone there is no row to fill, so the answer is added like a live message, under
  // its own id.
  expect(show(settleCopy(dropRows(listOf("b", ["hi"]), ["hi"]), "hi", message("c")))).toBe("bc");
});

it("keeps the order of equal times, and knows more than milliseconds", () => {
  const at = (id: string, created_at: string) => message(id, { created_at });
  const page = [
    at("b", "2026-01-01T12:00:00.123457+00:00"),
    at("c", "2026-01-01T12:00:00.123456+00:00"),
    at("a", "2026-01-01T12:00:00.123456+00:00"),
  ];
  // All three fall in the same millisecond, so the written times decide: "b" ends in 7 and goes
  // last. "c" and "a" are equal and stay as they came.
  expect(show(mergeMessages(EMPTY_LIST, sync(...page), GONE))).toBe("cab");
});

it("lets go of a long history but for its newest messages, unless one is still on its way", () => {
  // One more than the 1500 that may be held. The newest 600 remain, "m901" to "m1500".
  const ids = Array.from({ length: 1501 }, (_, at) => `m${at}`);
  const created_at = "2026-01-01T12:00:00.000Z";
  const long = mergeMessages(null, { ...newest(""), messages: ids.map((id) => ({ id, created_at })) }, GONE);
  const short = keepNewest(long);
  expect([short.order, short.byKey.keys(), short.hasOlder]).toEqual([ids.slice(-600), ids.slice(-600), true]);
  const sending = mergeById(long, [copy("hi")]);
  // A list must come back as the same object when it is short enough, ends in a copy or lacks
  // newer messages.
  for (const list of [short, sending, { ...long, hasNewer: true }]) expect(keepNewest(list)).toBe(list);
});
