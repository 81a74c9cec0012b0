/*
 * Runs tables of cases through the chat page's rules: which panes stay, how a touch is judged, how
 * an edge swipe ends, what title and kind a chat gets and what a route state yields. The rules are
 * called directly, with nothing rendered. Many of the numbers sit just on either side of a
 * threshold, so a small shift in a rule fails a row.
 */
import { expect, it } from "vitest";
import type { Chat } from "@/server/api/records";
import { titleOf } from "@/stores/chats";
import { closesChat, judgeTouch, restOfSwipeMs } from "./edge-swipe";
import { keepPanes } from "./kept-panes";
import { readRouteChat } from "./routes";
import { kindOf } from "./titles";

// Ids of one letter count as being in the list, so "gone" and "new" are missing from it. Opening d
// beside a, b and c pushes out a, the first in the array.
it.each([
  ["opens a first one", [], "a", "a"],
  ["unmounts the one opened longest ago", ["a", "b", "c"], "d", "b c d"],
  ["moves a reopened one to the end", ["a", "b", "c"], "a", "b c a"],
  ["keeps all when the chat closes", ["a", "b"], null, "a b"],
  ["drops what left the list", ["gone", "b"], null, "b"],
  ["keeps an open one that isn't in the list yet", ["a"], "new", "a new"],
])("%s", (_, kept, openId, expected) => {
  const next = keepPanes(kept, openId, (id) => id.length === 1);
  expect(next.join(" ")).toBe(expected);
  // toBe compares references: a call that changes nothing has to hand back the same array.
  expect(keepPanes(next, openId, (id) => id.length === 1)).toBe(next);
});

// Sideways needs 10 px and a clear lead: 13 against 10 swipes, 12 against 10 still waits.
it.each([
  [9, 0, "waits"],
  [10, 0, "swipes"],
  [12, 10, "waits"],
  [13, 10, "swipes"],
  [5, 12, "waits"],
  [5, 13, "scrolls"],
  [40, 13, "swipes"],
])("a touch that went %i px aside and %i px along %s", (dx, dy, verdict) => {
  expect(judgeTouch(dx, dy)).toBe(verdict);
});

// Of 390 px, 137 is just over 35% and closes, 136 is just under and goes back. At 0.6 px/ms even
// 40 px closes.
it.each([
  [137, 0, true, 247],
  [136, 0.5, false, 160],
  [40, 0.6, true, 341],
  [380, 0, true, 160],
])("a swipe of %i px at %d px/ms closes: %s", (dx, speed, isClosing, ms) => {
  expect(closesChat(dx, 390, speed)).toBe(isClosing);
  // The rest takes its share of 380 ms: (390 - 137) / 390 * 380 is about 247. Going back 136 px
  // would take about 133, but 160 is the least.
  expect(Math.round(restOfSwipeMs(dx, 390, isClosing, 380))).toBe(ms);
});

const members = [
  { id: "me", username: "Я" },
  { id: "anna", username: "Анна" },
];
it.each<[string, Partial<Chat>, string | undefined, string]>([
  ["the other member", { participants: members }, "old name", "Анна"],
  ["the group", { is_group: true, name: "Дача", participants: members }, undefined, "Дача"],
  ["a nameless group", { is_group: true, participants: members }, undefined, "Группа"],
  [
    "a channel, though it may call itself a group",
    { kind: "channel", is_group: true, name: "Новости" },
    "?",
    "Новости",
  ],
  ["the saved chat", { kind: "saved", participants: members.slice(0, 1) }, undefined, "Избранное"],
  ["whatever it was called when it was opened", { participants: [] }, "Вера", "Вера"],
])("a title names %s", (_, fields, given, title) => {
  expect(titleOf({ id: "c", ...fields }, "me", given)).toBe(title);
});

it("knows a feed by its record when only an id is given", () => {
  const wall = { id: "wall" };
  expect(kindOf({ id: "c" }, { id: "c", kind: "channel" }, wall)).toBe("channel");
  expect(kindOf({ id: "wall" }, undefined, wall)).toBe("wall");
  expect(kindOf({ id: "c", kind: "secret" }, undefined, wall)).toBe("secret");
});

// A numeric id becomes a string, a title that isn't a string is dropped, and a state without
// chatId gives null.
it.each([
  [
    { chatId: 42, title: "Дача", kind: "channel" },
    { chatId: "42", title: "Дача", kind: "channel" },
  ],
  [{ chatId: "a", title: 7 }, { chatId: "a" }],
  [{ from: "/profile" }, null],
  [null, null],
])("reads the route state %j", (state, chat) => {
  expect(readRouteChat(state)).toEqual(chat);
});
