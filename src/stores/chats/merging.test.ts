/*
 * Checks the pure list functions of `merging`: dropping damaged records, laying server counters
 * and window summaries over the list, placing an arrived message and sorting. One more case covers
 * `keepIdentities`, which works on the same records. Times are built from a minute number, so the
 * arguments show which message is newer. Some cases compare with `toBe` because an unchanged chat
 * or list must come back as the same object, not as an equal copy.
 */
import { describe, expect, it } from "vitest";
import { keepIdentities } from "@/platform/identity";
import type { Chat, LastMessageSummary } from "@/server/api/records";
import {
  type ArrivedMessage,
  applyUnreadCounts,
  onlyChats,
  overlayLatest,
  type SeenChats,
  sortChats,
  withArrived,
} from "./merging";

/**
 * UTC keeps the results independent of the machine's time zone: `at(5)` is 12:05 as the text a
 * record holds, `ms(5)` the same moment as the number that `until`, `lastAt` and `now` need.
 */
const at = (minute: number) => new Date(Date.UTC(2026, 0, 1, 12, minute)).toISOString();
const ms = (minute: number) => Date.parse(at(minute));

it("leaves out the records that would break the list", () => {
  // A field that is missing and one that is null both pass; only a value of the wrong type makes a
  // record damaged.
  const sound: unknown[] = [
    { id: "a" },
    { id: "b", name: null, last_message: null, participants: [{ id: "anna" }] },
  ];
  // The first four have no id; the others have one, but a name or text that is a number, a person
  // that is null, or participants that are no array.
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
  // The record says 2 and the answer 3, so the expected number tells which of them was used, and 0
  // that the chat counted as seen.
  const chat: Chat = { id: "a", last_message_at: at(5), unread_count: 2, unread_mention: true };
  const counts = { unread_by_chat: { a: 3 }, mention_by_chat: { a: true } };
  // `lastAt` equals the time of the chat's newest message, which still counts as seen; one minute
  // less and that message came after the closing.
  const closed = { id: "a", until: ms(10), lastAt: ms(5) };

  it.each<[string, Partial<SeenChats>, typeof counts | null, number, boolean]>([
    ["are the server's", {}, counts, 3, true],
    ["are 0 where the server names none", {}, { ...counts, unread_by_chat: {} as never }, 0, true],
    ["stay as the list brought them without an answer", {}, null, 2, true],
    ["are 0 in the open chat", { openId: "a" }, counts, 0, false],
    ["are 0 in the chat closed just now", { closed: [closed] }, counts, 0, false],
    ["are the server's again some seconds later", { closed: [closed], now: ms(10) }, counts, 3, true],
    [
      "are the server's when something came after the closing",
      { closed: [{ ...closed, lastAt: ms(4) }] },
      counts,
      3,
      true,
    ],
  ])("%s", (_, seen, answer, unread, isMentioned) => {
    // By default it is minute 9, just before the closing stops counting at minute 10. The row with
    // `now: ms(10)` sits on the limit itself, where the server's counters hold again.
    const [merged] = applyUnreadCounts([chat], answer, {
      openId: undefined,
      closed: [],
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
  // Without `fields` the summary is one minute newer than the chat; the cases move `created_at` to
  // make it older or equally old.
  const overlay = (fields: Partial<LastMessageSummary>, of: Chat = chat) =>
    overlayLatest([of], new Map([["a", { ...summary, ...fields }]]))[0];

  it("replaces an older preview, with its tick and its emoji", () => {
    // The old preview was read and had emoji. Both belong to another message, so neither may show
    // up here.
    expect(overlay({})).toEqual({
      id: "a",
      last_message_at: at(6),
      last_message: { text: "later", sender_id: "2", read: false, created_at: at(6) },
    });
  });

  it("leaves a newer preview alone", () => {
    expect(overlay({ created_at: at(4) })).toBe(chat);
  });

  // Equal times mean the same message. The tick stays although the summary says unread, and the
  // new text is 8 UTF-16 units long: the emoji ending at 2 fits, the one ending at 10 is dropped.
  it("keeps what the server knew about the same message, as far as its text goes", () => {
    const { last_message } = overlay({ created_at: at(5), text: "😀 hello" }) ?? {};
    expect(last_message).toMatchObject({ text: "😀 hello", read: true, emoji: [emoji[0]] });
    // "edited" isn't the beginning of the old text, so the old offsets mean nothing in it and the
    // key is left out altogether.
    expect(overlay({ created_at: at(5), text: "edited" })?.last_message).not.toHaveProperty("emoji");
  });

  it("leaves a sealed preview as it is, but for its tick", () => {
    // The `cipher` is what marks it as sealed: the window's text is ignored then, and only `read`
    // is taken over.
    const last_message = { text: "Зашифрованное сообщение", sender_id: "1", read: false, cipher: "x7" };
    const sealed: Chat = { id: "a", kind: "secret", last_message_at: at(5), last_message };
    const shown = overlay({ created_at: at(5), text: "Сообщение", read: true }, sealed);
    expect(shown?.last_message).toEqual({ ...last_message, read: true });
  });

  it("counts a missing or malformed time as the oldest", () => {
    // "soon" can't be parsed and becomes 0, so the summary wins with whatever valid time it has.
    expect(overlay({ text: "first" }, { id: "a", last_message_at: "soon" })?.last_message?.text).toBe(
      "first",
    );
  });
});

describe("the order", () => {
  const ids = (list: readonly Chat[]) => list.map(({ id }) => id).join(" ");

  // The times have to be parsed for the second row: compared as text, "00Z" would sort after
  // "00.500Z", though it is half a second earlier.
  it.each<[string, Chat[], string]>([
    [
      "the newest message comes first, without one the chat's own time counts",
      [
        { id: "a", last_message_at: at(1) },
        { id: "b", created_at: at(3) },
        { id: "c", last_message_at: at(2) },
      ],
      "b c a",
    ],
    [
      "a time without fractions is as good as one with them",
      [
        { id: "a", last_message_at: "2026-01-01T12:00:00Z" },
        { id: "b", last_message_at: "2026-01-01T12:00:00.500Z" },
      ],
      "b a",
    ],
    [
      "pinned chats stand above the others, the newest pin on top",
      [
        { id: "a", last_message_at: at(9) },
        { id: "b", pinned_at: at(1), last_message_at: at(5) },
        { id: "c", pinned_at: at(2) },
      ],
      "c b a",
    ],
    [
      "the Wall stands above the pinned ones",
      [
        { id: "a", pinned_at: at(1) },
        { id: "w", kind: "wall" },
      ],
      "w a",
    ],
    ["equals keep the order in which they came", [{ id: "b" }, { id: "a" }, { id: "c" }], "b a c"],
  ])("%s", (_, chats, expected) => expect(ids(sortChats(chats))).toBe(expected));

  it("follows pins that the list doesn't know yet", () => {
    // The function's answer replaces the record's own pin: `a` gets null and counts as not pinned,
    // so `b` stands first.
    const chats: Chat[] = [{ id: "a", pinned_at: at(1) }, { id: "b" }];
    expect(ids(sortChats(chats, ({ id }) => (id === "b" ? at(2) : null)))).toBe("b a");
  });
});

describe("a message that has just arrived", () => {
  // Already in the order of the screen; `withArrived` moves one chat and doesn't sort the rest.
  const list: Chat[] = [
    { id: "pin", pinned_at: at(1), last_message_at: at(1), unread_count: 1 },
    { id: "a", last_message_at: at(3) },
    { id: "b", last_message_at: at(2), unread_count: 2 },
  ];
  const arrive = (chatId: string, minute: number, fields: Partial<ArrivedMessage> = {}) => {
    const preview = { text: "hi", sender_id: "1", read: false, created_at: at(minute) };
    return withArrived(list, { chatId, preview, isUnread: true, isMention: false, ...fields });
  };
  // Writes id and counter together, so "b3" is chat `b` with three unread; a missing counter reads
  // as 0.
  const shown = (chats: readonly Chat[]) => chats.map(({ id, unread_count = 0 }) => `${id}${unread_count}`);

  it("brings its chat to the top, below the pinned ones, and counts", () => {
    // `b` is taken out, and goes in before the first chat that isn't pinned, at index 1; its
    // counter goes from 2 to 3.
    const next = arrive("b", 4, { isMention: true });
    expect(shown(next)).toEqual(["pin1", "b3", "a0"]);
    expect(next[1]).toMatchObject({
      last_message: { text: "hi" },
      last_message_at: at(4),
      unread_mention: true,
    });
    // A message that needn't be read still moves its chat, but leaves the counter at 2.
    expect(shown(arrive("b", 4, { isUnread: false }))).toEqual(["pin1", "b2", "a0"]);
    // A pinned chat counts too, but keeps its place.
    expect(shown(arrive("pin", 4))).toEqual(["pin2", "a0", "b2"]);
  });

  it("changes nothing where the list knows it already", () => {
    // Minute 2 is the time `b` has already, so an equal time counts as known. A chat that isn't in
    // the list is not added.
    expect(arrive("b", 2)).toBe(list);
    expect(arrive("elsewhere", 9)).toBe(list);
  });
});

it("gives back every record that says the same, and the list itself when all do", () => {
  const held: Chat[] = [
    { id: "a", participants: [{ id: "1", username: "anna" }], secret: null },
    { id: "b", unread_count: 1 },
  ];
  // The clone shares no object with `held`, so `toBe` passes only if the held list itself is given
  // back.
  expect(keepIdentities(held, structuredClone(held))).toBe(held);
  // Order and length come from the new list; only `a`, which says the same, is the held object.
  const next = keepIdentities(held, [{ id: "b", unread_count: 2 }, structuredClone(held[0]!), { id: "c" }]);
  expect(next[1]).toBe(held[0]);
  expect(next.map(({ id }) => id)).toEqual(["b", "a", "c"]);
  expect(next[0]?.unread_count).toBe(2);
});
