/*
 * Checks in two tables what becomes of a call that arrives while this client may have one already.
 * The first covers calls of two, the second calls of groups. Each row changes a few fields of a
 * default occupation, and the invite keeps the same call or chat id throughout.
 */
import { expect, it } from "vitest";
import {
  type GroupOccupation,
  type GroupReception,
  type Occupation,
  type Reception,
  receiveGroupInvite,
  receiveInvite,
} from "./one-call";

const free = { state: "idle", callId: null, peerId: null } as const;
/**
 * "ours" differs from the invite's "theirs", so these rows get past the check for a call announced
 * twice; the row about that overrides the id.
 */
const calling = (state: Occupation["pair"]["state"], peerId: string) => ({ state, callId: "ours", peerId });

// The last two columns are the reception of a signal and of a notification.
it.each<[string, string, Partial<Occupation>, Reception, Reception]>([
  ["nothing goes on", "b", {}, "ring", "ring"],
  ["a group is called", "b", { isGroupBusy: true }, "decline", "ignore"],
  ["somebody else is called", "b", { pair: calling("active", "c") }, "decline", "ignore"],
  [
    "the same call is told again",
    "b",
    { pair: { ...calling("incoming", "b"), callId: "theirs" } },
    "ignore",
    "ignore",
  ],
  ["both call, and ours stands", "b", { pair: calling("outgoing", "b") }, "ignore", "ignore"],
  ["both call, and theirs stands", "a", { userId: "b", pair: calling("outgoing", "a") }, "take", "take"],
  ["they reloaded and call back", "b", { pair: calling("active", "b") }, "end-and-ring", "end-and-ring"],
])("while %s", (_, fromUserId, changes, signal, notification) => {
  // We are "a" by default: against "b" ours is the lower id and our call stands. The "take" row
  // swaps the two.
  const occupation: Occupation = { userId: "a", pair: free, isGroupBusy: false, ...changes };
  const invite = { callId: "theirs", fromUserId };
  expect([true, false].map((isSignal) => receiveInvite(occupation, invite, isSignal))).toEqual([
    signal,
    notification,
  ]);
});

it.each<[string, Partial<GroupOccupation>, GroupReception]>([
  ["nothing goes on", { state: "idle" }, "ring"],
  ["another one rings", { state: "incoming" }, "later"],
  ["both call it, and theirs stands", {}, "take"],
  ["both call it, and ours stands", { userId: "a" }, "ignore"],
  ["another group is called", { chatId: "other" }, "ignore"],
  ["somebody has answered", { state: "active" }, "ignore"],
])("a group calls while %s", (_, changes, reception) => {
  // "b" calls and we are "c", so theirs is the lower id and is taken; as "a" we keep ours.
  const occupation: GroupOccupation = { userId: "c", state: "outgoing", chatId: "chat", ...changes };
  expect(receiveGroupInvite(occupation, { chatId: "chat", fromUserId: "b" })).toBe(reception);
});
