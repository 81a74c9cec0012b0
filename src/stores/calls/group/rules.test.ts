/*
 * Runs a table of signals through `hearGroupSignal` and compares the new state and the orders with
 * those that the row expects. Each row gives the talk before, the ids already linked, and the
 * signal's type and data. The function takes all it needs as arguments, so no engine or connection
 * is made. Boris's id sorts between the others': "boris" < "mina" makes him offer to Mina, while
 * he waits for Anna's offer.
 */
import { expect, it } from "vitest";
import type { SignalData, SignalType } from "../signals";
import { type GroupState, type GroupTalk, hearGroupSignal } from "./rules";

const talk = (state: GroupState, roster: string[] = []): GroupTalk => ({
  state,
  callId: "ours",
  chatId: "chat",
  roster,
  hadCompany: roster.length > 0,
});
/**
 * The rules only check that a description is present and hand it on, so no real SDP is needed. `as
 * const` keeps the type a literal, as RTCSessionDescriptionInit wants.
 */
const offer = { type: "offer", sdp: "" } as const;
const answer = { type: "answer", sdp: "" } as const;

/** Boris hears a signal; `linked`: whom he has a link to. */
it.each<[string, GroupTalk, string[], SignalType, SignalData, GroupState, string[]]>([
  [
    "of two, the lower id offers",
    talk("outgoing"),
    [],
    "call_peers",
    { peers: ["anna", "boris", "mina"] },
    "active",
    ["offer mina"],
  ],
  ["nobody else is there yet", talk("outgoing"), [], "call_peers", { peers: ["boris"] }, "outgoing", []],
  [
    "a repeated list makes no second link",
    talk("active", ["mina"]),
    ["mina"],
    "call_peers",
    { peers: ["boris", "mina"] },
    "active",
    [],
  ],
  [
    "whoever isn't listed any more has left",
    talk("active", ["anna", "mina"]),
    ["anna", "mina"],
    "call_peers",
    { peers: ["boris", "mina"] },
    "active",
    ["drop anna"],
  ],
  [
    "whoever still rings has no voice to offer",
    talk("incoming"),
    [],
    "call_peers",
    { peers: ["anna", "mina"] },
    "incoming",
    [],
  ],
  ["a ring ends when all have left", talk("incoming"), [], "call_peers", { peers: ["boris"] }, "idle", []],
  [
    "an offer waits until the call is taken",
    talk("incoming"),
    [],
    "webrtc_offer",
    { from_user_id: "anna", offer },
    "incoming",
    [],
  ],
  [
    "a newcomer's offer may overtake the list",
    talk("outgoing"),
    [],
    "webrtc_offer",
    { from_user_id: "anna", offer },
    "active",
    ["answer anna"],
  ],
  [
    "an answer of somebody without a link is nothing",
    talk("active", ["mina"]),
    [],
    "webrtc_answer",
    { from_user_id: "mina", answer },
    "active",
    [],
  ],
  [
    "who leaves is gone at once",
    talk("active", ["anna", "mina"]),
    ["anna", "mina"],
    "call_end",
    { from_user_id: "anna" },
    "active",
    ["drop anna"],
  ],
  [
    "another call's end is nothing",
    talk("active", ["anna"]),
    ["anna"],
    "call_end",
    { call_id: "theirs", from_user_id: "anna" },
    "active",
    [],
  ],
])("%s", (_, before, linked, type, data, state, orders) => {
  // The row's data is spread last, so a `call_id` of its own wins: "theirs" then differs from the
  // talk's "ours", and the signal changes nothing.
  const signal = { type, data: { call_id: "ours", ...data } };
  const [after, ...given] = hearGroupSignal(before, signal, { userId: "boris", linked });
  // Orders shrink to text such as "drop anna", and their sequence counts. The roster, `hadCompany`
  // and an order's payload are not compared.
  expect([after.state, given.map((order) => `${order.do} ${order.id}`)]).toEqual([state, orders]);
});
