import type { CallSignal, IncomingCallInfo, SignalData } from "../signals";

export type CallState = "idle" | "outgoing" | "incoming" | "connecting" | "active";

/** One call of two, as the signals know it. */
export interface PairCall {
  state: CallState;
  callId: string | null;
  chatId: string;
  peerId: string | null;
  /** Only the side that called makes offers. */
  isCaller: boolean;
}

export const NO_CALL: PairCall = { state: "idle", callId: null, chatId: "", peerId: null, isCaller: false };

/** What a signal asks of the engine. */
export type Order =
  | { do: "connect"; screen: boolean; screenAudio: boolean }
  | { do: "answer"; offer: RTCSessionDescriptionInit }
  | { do: "take-answer"; answer: RTCSessionDescriptionInit }
  | { do: "add-candidate"; candidate: RTCIceCandidateInit }
  | { do: "show-peer"; flags: SignalData }
  | { do: "finish"; reason: string };

type Outcome = [call: PairCall, ...orders: Order[]];

export const ringing = (info: IncomingCallInfo): PairCall => ({
  state: "incoming",
  callId: info.callId,
  chatId: info.chatId,
  peerId: info.fromUserId,
  isCaller: false,
});

/** What one signal changes and asks for. Only the peer's signals count, and the server's own end of the call. */
export function hearSignal(call: PairCall, { type, data }: CallSignal, userId: string): Outcome {
  if (data.from_user_id === userId) return [call];
  // a `call_end` without a sender comes from the server: the call was over before it was taken here
  const isServers = type === "call_end" && !data.from_user_id;
  if (!call.callId || data.call_id !== call.callId) return [call];
  if (data.from_user_id !== call.peerId && !isServers) return [call];
  const isRinging = call.state === "incoming";
  switch (type) {
    case "call_accept":
      // a second one would turn a running call into one that is being connected
      if (!call.isCaller || call.state !== "outgoing") return [call];
      return [
        { ...call, state: "connecting" },
        { do: "connect", screen: data.screen === true, screenAudio: data.screen_audio === true },
      ];
    case "call_reject":
      return [call, { do: "finish", reason: "rejected" }];
    case "call_end":
      return [call, { do: "finish", reason: data.status || "ended" }];
    case "webrtc_offer":
      return call.isCaller || isRinging || !data.offer ? [call] : [call, { do: "answer", offer: data.offer }];
    case "webrtc_answer":
      return call.isCaller && data.answer ? [call, { do: "take-answer", answer: data.answer }] : [call];
    case "webrtc_ice_candidate":
      return isRinging || !data.candidate
        ? [call]
        : [call, { do: "add-candidate", candidate: data.candidate }];
    case "webrtc_media":
      return isRinging ? [call] : [call, { do: "show-peer", flags: data }];
    default:
      return [call];
  }
}
