/*
 * Checks how messages arriving from a sync find the rows of copies still being sent. Each case
 * runs real merging around `recogniseCopies`: the keys it finds go into the second merge, and the
 * resulting order is written as "key id" for an arrived message or "key…" for a row still under
 * way.
 */
import { expect, it } from "vitest";
import type { Message } from "@/server/api/records";
import { mergeById, mergeMessages } from "./merging";
import { recogniseCopies, signOf } from "./recognising";
import type { Row } from "./types";

/**
 * One digit only: from 10 on the string would no longer be a valid time.
 */
const at = (second: number) => `2026-01-01T12:00:0${second}.000Z`;
const message = (id: string, fields: Partial<Message> = {}): Message => ({
  id,
  sender_id: "anna",
  created_at: at(5),
  content: "ok",
  ...fields,
});
const copy = (key: string, content = "ok"): Row => ({
  ...message(`pending-${key}`, { content }),
  _key: key,
  delivery: { state: "sending" },
});

/** "ok, ok" is under way since second 3, and Boris has written "x". */
function arrive(...messages: Message[]): string[] {
  const known = [message("x", { sender_id: "boris", created_at: at(1) })];
  const held = mergeMessages(null, { from: "sync", messages: known, deleted: [] }, new Set());
  const copies = [copy("one"), copy("two"), copy("third", "no")];
  const list = mergeById(held, copies);
  // "one" and "two" get equal signs, so only their order here decides which is matched first.
  const begun = copies.map((row) => ({ key: row._key, sign: signOf(row), since: Date.parse(at(3)) }));
  const keys = recogniseCopies(list, messages, begun, "anna");
  const next = mergeMessages(list, { from: "sync", messages, deleted: [] }, new Set(), keys);
  // A message naming "x" as its `client_id` must not replace this row, which has no `delivery` and
  // so isn't free.
  expect(next.byKey.get("x")?.id).toBe("x");
  return next.order.map(
    (key) => `${key}${next.byKey.get(key)!.delivery ? "…" : ` ${next.byKey.get(key)!.id}`}`,
  );
}

// With two equal messages, "a" takes "one", which then counts as taken, so "b" gets "two". A
// message from second 2 precedes `since`, second 3, and stands under its own id.
it.each<[string, Message[], string[]]>([
  ["names its copy", [message("a", { client_id: "two" })], ["two a", "one…", "third…"]],
  ["says the same as a copy", [message("a")], ["one a", "two…", "third…"]],
  [
    "says the same as two copies, one after the other",
    [message("a"), message("b")],
    ["one a", "two b", "third…"],
  ],
  ["is older than the sending", [message("a", { created_at: at(2) })], ["a a", "one…", "two…", "third…"]],
  ["says something else", [message("a", { content: "OK" })], ["a a", "one…", "two…", "third…"]],
  [
    "names a copy of which nothing is known",
    [message("a", { client_id: "four" })],
    ["four a", "one…", "two…", "third…"],
  ],
  [
    "is somebody else's, whatever it names",
    [message("a", { sender_id: "boris", client_id: "one" }), message("b", { sender_id: "boris" })],
    ["a a", "b b", "one…", "two…", "third…"],
  ],
  ["names another message", [message("a", { client_id: "x" })], ["a a", "one…", "two…", "third…"]],
])("knows whose place a message takes that %s", (_, messages, expected) => {
  expect(arrive(...messages)).toEqual(["x x", ...expected]);
});

it("leaves a message alone whose id is another one's row", () => {
  // The last argument files message "a" under key "b", so a lookup by key alone would mistake it
  // for message "b".
  const named = mergeMessages(
    null,
    { from: "sync", messages: [message("a")], deleted: [] },
    new Set(),
    new Map([["a", "b"]]),
  );
  const list = mergeMessages(named, { from: "sync", messages: [message("b")], deleted: [] }, new Set());
  expect(list.order.map((key) => list.byKey.get(key)!.id)).toEqual(["a", "b"]);
});
