/** A client has one call: what comes of another that reaches it meanwhile. */
import type { CallState } from "../pair";

export interface Occupation {
  userId: string;
  pair: { state: CallState; callId: string | null; peerId: string | null };
  isGroupBusy: boolean;
}

export interface Invite {
  callId: string;
  fromUserId: string;
}

export type Reception =
  | "ring"
  /** The caller isn't told anything. */
  | "ignore"
  /** The caller hears that we are busy. */
  | "decline"
  /** Both called each other: theirs is taken in place of ours. */
  | "take"
  /** They have lost the call that we still hold. */
  | "end-and-ring";

/** `isSignal`: only those are answered; a notification for a busy client is dropped. */
export function receiveInvite(
  { userId, pair, isGroupBusy }: Occupation,
  { callId, fromUserId }: Invite,
  isSignal: boolean,
): Reception {
  const busy: Reception = isSignal ? "decline" : "ignore";
  if (isGroupBusy) return busy;
  if (pair.state === "idle") return "ring";
  if (pair.callId === callId) return "ignore"; // announced twice
  if (pair.peerId !== fromUserId) return busy;
  if (pair.state !== "outgoing") return "end-and-ring";
  // the one rule that both sides apply alike: the call of the lower id stands
  return userId < fromUserId ? "ignore" : "take";
}
