/*
 * Checks the signal rules of a call of two as a table: each row puts a call in some state, lets it
 * hear one signal, and names the state and the orders that must follow. No engine, socket or
 * connection is needed, since `hearSignal` only computes its result from its arguments.
 */
import { expect, it } from "vitest";
import type { SignalData, SignalType } from "../signals";
import { type CallState, hearSignal, type PairCall } from "./rules";

const call = (state: CallState, isCaller = true): PairCall => ({
  state,
  callId: "ours",
  chatId: "chat",
  peerId: "boris",
  isCaller,
});
const offer = { type: "offer", sdp: "" } as const;
const answer = { type: "answer", sdp: "" } as const;

it.each<[string, PairCall, SignalType, SignalData, CallState, string[]]>([
  ["an answer connects", call("outgoing"), "call_accept", {}, "connecting", ["connect"]],
  ["a repeated answer changes nothing", call("active"), "call_accept", {}, "active", []],
  ["a third person can't end it", call("active"), "call_end", { from_user_id: "mina" }, "active", []],
  [
    "a third person can't reconnect it",
    call("active", false),
    "webrtc_offer",
    { from_user_id: "mina", offer },
    "active",
    [],
  ],
  ["the end of another call is nothing", call("active"), "call_end", { call_id: "theirs" }, "active", []],
  [
    "the server itself can end it",
    call("connecting", false),
    "call_end",
    { from_user_id: undefined },
    "connecting",
    ["finish"],
  ],
  [
    "an offer waits until the call is taken",
    call("incoming", false),
    "webrtc_offer",
    { offer },
    "incoming",
    [],
  ],
  [
    "the callee answers offers",
    call("connecting", false),
    "webrtc_offer",
    { offer },
    "connecting",
    ["answer"],
  ],
  [
    "the caller takes answers",
    call("connecting"),
    "webrtc_answer",
    { answer },
    "connecting",
    ["take-answer"],
  ],
])("%s", (_, before, type, data, state, orders) => {
  // The row's data is spread last, so it can replace the matching call and sender. An explicit
  // `from_user_id: undefined` therefore removes "boris", which makes a `call_end` count as the
  // server's.
  const signal = { type, data: { call_id: "ours", from_user_id: "boris", ...data } };
  const [after, ...given] = hearSignal(before, signal, "anna");
  // Only the kinds of orders are compared, not what they carry.
  expect([after.state, given.map((order) => order.do)]).toEqual([state, orders]);
});
