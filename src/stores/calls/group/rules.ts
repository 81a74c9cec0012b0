import type { CallState } from "../pair";
import type { CallSignal, SignalData } from "../signals";

export type GroupState = Exclude<CallState, "connecting">;

/** One call of many, as the signals know it. */
export interface GroupTalk {
  state: GroupState;
  callId: string | null;
  chatId: string | null;
  /** Everybody else, as the server last said. */
  roster: readonly string[];
  /** Somebody else has been in the call. */
  hadCompany: boolean;
}

export const NO_TALK: GroupTalk = {
  state: "idle",
  callId: null,
  chatId: null,
  roster: [],
  hadCompany: false,
};

/** What a signal asks of the engine, for one person. */
export type GroupOrder =
  | { do: "offer" | "drop"; id: string }
  | { do: "answer"; id: string; offer: RTCSessionDescriptionInit }
  | { do: "take-answer"; id: string; answer: RTCSessionDescriptionInit }
  | { do: "add-candidate"; id: string; candidate: RTCIceCandidateInit }
  | { do: "show-peer"; id: string; flags: SignalData };

interface GroupView {
  userId: string;
  /** Whom there is a link to, or one is being made. */
  linked: readonly string[];
}

type Outcome = [talk: GroupTalk, ...orders: GroupOrder[]];

/** Whether this side makes the offer. All clients compare the ids' characters: "10" comes before "9". */
export const speaksFirst = (userId: string, to: string): boolean => userId < to;

/** Everybody has left. Nobody can come back uncalled, so the call is over. */
export const isLeftAlone = ({ state, roster, hadCompany }: GroupTalk, linked: readonly string[]): boolean =>
  state === "active" && hadCompany && roster.length === 0 && linked.length === 0;

function meet(talk: GroupTalk, peers: readonly string[], { userId, linked }: GroupView): Outcome {
  const roster = peers.filter((id) => id !== userId);
  // a call that only rings here has no links; it ends when everybody has left
  if (talk.state === "incoming") return [roster.length > 0 ? { ...talk, roster } : NO_TALK];
  const gone = linked.filter((id) => !roster.includes(id));
  const newcomers = roster.filter((id) => !linked.includes(id) && speaksFirst(userId, id));
  return [
    {
      ...talk,
      roster,
      state: roster.length > 0 ? "active" : talk.state,
      hadCompany: talk.hadCompany || roster.length > 0,
    },
    ...gone.map((id) => ({ do: "drop", id }) as const),
    ...newcomers.map((id) => ({ do: "offer", id }) as const),
  ];
}

/** What one signal changes and asks for. */
export function hearGroupSignal(talk: GroupTalk, { type, data }: CallSignal, view: GroupView): Outcome {
  if (!talk.callId || (data.call_id && data.call_id !== talk.callId)) return [talk];
  if (type === "call_peers") return data.peers ? meet(talk, data.peers, view) : [talk];
  const id = data.from_user_id;
  if (!id || id === view.userId) return [talk];
  if (type === "call_end" || type === "call_reject") {
    const roster = talk.roster.filter((other) => other !== id);
    return [
      { ...talk, roster },
      { do: "drop", id },
    ];
  }
  if (talk.state === "incoming") return [talk];
  const isLinked = view.linked.includes(id);
  switch (type) {
    case "webrtc_offer":
      // a newcomer's offer can arrive before the server's list that names them
      if (!data.offer) return [talk];
      return [
        { ...talk, state: "active", hadCompany: true },
        { do: "answer", id, offer: data.offer },
      ];
    case "webrtc_answer":
      return isLinked && data.answer ? [talk, { do: "take-answer", id, answer: data.answer }] : [talk];
    case "webrtc_ice_candidate":
      return isLinked && data.candidate
        ? [talk, { do: "add-candidate", id, candidate: data.candidate }]
        : [talk];
    case "webrtc_media":
      return isLinked ? [talk, { do: "show-peer", id, flags: data }] : [talk];
    default:
      return [talk];
  }
}
