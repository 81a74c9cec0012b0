/** One person with a phone in hand: calls as the client has them, without the screens. */
import {
  acceptCall,
  addPeople,
  callsState,
  hangUp,
  hearCalls,
  isCallActive,
  isCallUp,
  rejectCall,
  runCalls,
  setCallPatience,
  startCall,
  toggleCamera,
  toggleMute,
  toggleScreen,
} from "@/stores/calls";
import { findChat } from "@/stores/chats";
import { startLiveData } from "@/stores/live";

export type Phase = "free" | "ringing" | "waiting" | "talking";

/** What the screen offers in each phase. */
export const KEYS = {
  free: ["call"],
  ringing: ["accept", "decline"],
  waiting: ["hang up", "mute"],
  talking: ["hang up", "mute", "camera", "screen", "add"],
} as const satisfies Record<Phase, readonly string[]>;
export type Key = (typeof KEYS)[Phase][number];

/** Shortens the client's timeouts, which last up to a minute, to some seconds. */
export const hurry = (): void => setCallPatience({ ringMs: 8000, aloneMs: 15_000, cutOffMs: 5000 });

export function takeCalls(chatIds: readonly string[]) {
  startLiveData();
  hearCalls();
  runCalls();
  const phase = (): Phase => {
    const state = callsState.get();
    if ([state.pair.state, state.group.state].includes("incoming")) return "ringing";
    if (!isCallUp(state)) return "free";
    return isCallActive(state) ? "talking" : "waiting";
  };
  return {
    isReady: () => chatIds.every((id) => findChat(id) !== undefined),
    phase,
    /** Their group's call still rings at others: only the caller's own key ends it. */
    isCallingGroup: () => callsState.get().group.state === "outgoing",
    /** `about`: the chat to call, the person to add. */
    press(key: Key, about: string): void {
      if (key === "call") startCall(about);
      else if (key === "accept") void acceptCall();
      else if (key === "decline") rejectCall();
      else if (key === "hang up") hangUp();
      else if (key === "mute") toggleMute();
      else if (key === "camera") void toggleCamera();
      else if (key === "screen") void toggleScreen();
      else addPeople([about]);
    },
    tell: () => {
      const { pair, group } = callsState.get();
      return `pair ${pair.state}, group ${group.state} with ${group.peers.length}`;
    },
  };
}

declare global {
  var phone: ReturnType<typeof takeCalls>;
}
