import { describe, expect, it } from "vitest";
import type { Chat, LastMessageSummary } from "@/server/api/records";
import { keepIdentities } from "./identity";
import { applyUnreadCounts, onlyChats, overlayLatest, type SeenChats, sortChats } from "./merging";

const at = (minute: number) => new Date(Date.UTC(2026, 0, 1, 12, minute)).toISOString();
const ms = (minute: number) => Date.parse(at(minute));

it("leaves out the records that would break the list", () => {
  const sound: unknown[] = [
    { id: "a" },
    { id: "b", name: null, last_message: null, participants: [{ id: "anna" }] },
  ];
  const damaged = [
    ...[null, 5, "x", {}, { id: "c", name: 5 }, { id: "d", last_message: { text: 5 } }],
    ...[
      { id: "e", participants: [null] },
      { id: "f", participants: "anna" },
    ],
  ];
  expect(onlyChats([...damaged, ...sound] as Chat[])).toEqual(sound);
});

describe("unread counters", () => {
  const chat: Chat = { id: "a", last_message_at: at(5), unread_count: 2, unread_mention: true };
  const counts = { unread_by_chat: { a: 3 }, mention_by_chat: { a: true } };
  const closed = { id: "a", until: ms(10), lastAt: ms(5) };

  it.each<[string, Partial<SeenChats>, typeof counts | null, number, boolean]>([
    ["are the server's", {}, counts, 3, true],
    ["are 0 where the server names none", {}, { ...counts, unread_by_chat: {} as never }, 0, true],
    ["stay as the list brought them without an answer", {}, null, 2, true],
    ["are 0 in the open chat", { openId: "a" }, counts, 0, false],
    ["are 0 in the chat closed just now", { closed }, counts, 0, false],
    ["are the server's again some seconds later", { closed, now: ms(10) }, counts, 3, true],
    [
      "are the server's when something came after the closing",
      { closed: { ...closed, lastAt: ms(4) } },
      counts,
      3,
      true,
    ],
  ])("%s", (_, seen, answer, unread, isMentioned) => {
    const [merged] = applyUnreadCounts([chat], answer, {
      openId: undefined,
      closed: null,
      now: ms(9),
      ...seen,
    });
    expect(merged).toMatchObject({ unread_count: unread, unread_mention: isMentioned });
  });
});

describe("the newest message of an open window", () => {
  const emoji = [
    { offset: 0, length: 2, url: "/a" },
    { offset: 8, length: 2, url: "/b" },
  ];
  const chat: Chat = {
    id: "a",
    last_message_at: at(5),
    last_message: { text: "😀 hello 😀", sender_id: "1", read: true, created_at: at(5), emoji },
  };
  const summary: LastMessageSummary = {
    id: "m",
    text: "later",
    sender_id: "2",
    created_at: at(6),
    read: false,
  };
  const overlay = (fields: Partial<LastMessageSummary>, of: Chat = chat) =>
    overlayLatest([of], new Map([["a", { ...summary, ...fields }]]))[0];

  it("replaces an older preview, with its tick and its emoji", () => {
    expect(overlay({})).toEqual({
      id: "a",
      last_message_at: at(6),
      last_message: { text: "later", sender_id: "2", read: false, created_at: at(6) },
    });
  });

  it("leaves a newer preview alone", () => {
    expect(overlay({ created_at: at(4) })).toBe(chat);
  });

  it("keeps what the server knew about the same message, as far as its text goes", () => {
    const { last_message } = overlay({ created_at: at(5), text: "😀 hello" }) ?? {};
    expect(last_message).toMatchObject({ text: "😀 hello", read: true, emoji: [emoji[0]] });
    expect(overlay({ created_at: at(5), text: "edited" })?.last_message).not.toHaveProperty("emoji");
  });

  it("counts a missing or malformed time as the oldest", () => {
    expect(overlay({ text: "first" }, { id: "a", last_message_at: "soon" })?.last_message?.text).toBe(
      "first",
    );
  });
});

it("sorts pins by their time, then chats by their last message", () => {
  const list: Chat[] = [
    { id: "old", last_message_at: at(1) },
    { id: "pinned first", pinned_at: at(2), last_message_at: at(50) },
    { id: "equal 1", last_message_at: at(3) },
    { id: "new without messages", created_at: at(4) },
    { id: "equal 2", last_message_at: at(3) },
    { id: "pinned last", pinned_at: at(3), last_message_at: at(0) },
  ];
  expect(sortChats(list).map(({ id }) => id)).toEqual([
    "pinned last",
    "pinned first",
    "new without messages",
    "equal 1",
    "equal 2",
    "old",
  ]);
});

it("gives back every record that says the same, and the list itself when all do", () => {
  const held: Chat[] = [
    { id: "a", participants: [{ id: "1", username: "anna" }], secret: null },
    { id: "b", unread_count: 1 },
  ];
  expect(keepIdentities(held, structuredClone(held))).toBe(held);
  const next = keepIdentities(held, [{ id: "b", unread_count: 2 }, structuredClone(held[0]!), { id: "c" }]);
  expect(next[1]).toBe(held[0]);
  expect(next.map(({ id }) => id)).toEqual(["b", "a", "c"]);
  expect(next[0]?.unread_count).toBe(2);
});
