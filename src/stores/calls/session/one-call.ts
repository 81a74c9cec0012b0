/** A client has one call: what comes of another that reaches it meanwhile. */
import type { GroupState } from "../group";
import type { CallState } from "../pair";
import type { IncomingCallInfo } from "../signals";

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

/** `isSignal`: a busy client answers only signals, and drops notifications. */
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

/** A group's call that this client has, or that rings here. */
export interface GroupOccupation {
  userId: string;
  state: GroupState;
  chatId?: string;
}

/** `later`: it rings when the ring that is there now ends unanswered. */
export type GroupReception = "ring" | "later" | "take" | "ignore";

/** Two who call the same group at one moment would both wait for the other: the call of the lower id stands. */
export function receiveGroupInvite(
  { userId, state, chatId }: GroupOccupation,
  { chatId: invitedTo, fromUserId }: Pick<IncomingCallInfo, "chatId" | "fromUserId">,
): GroupReception {
  if (state === "idle") return "ring";
  if (state === "incoming") return "later";
  return state === "outgoing" && chatId === invitedTo && fromUserId < userId ? "take" : "ignore";
}
