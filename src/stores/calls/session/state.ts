import { createStore, useStore } from "@/platform/store";
import type { GroupCallMedia, GroupState, PeerStream } from "../group";
import type { CallMedia, CallState } from "../pair";
import type { NativeCallMedia, NativeGroupCallMedia } from "../phone";
import type { CallQuality } from "../quality";
import type { IncomingCallInfo } from "../signals";

export interface CallPerson {
  id: string;
  name: string;
  avatarUrl?: string | null;
}

/** Everything that screens show of the one call. */
export interface CallsState {
  pair: {
    state: CallState;
    incoming: IncomingCallInfo | null;
    peer: CallPerson | null;
    remoteStream: MediaStream | null;
    media: CallMedia | NativeCallMedia | null;
  };
  group: {
    state: GroupState;
    incoming: IncomingCallInfo | null;
    streams: readonly PeerStream[];
    screens: readonly PeerStream[];
    /** Everybody else in the call. */
    peers: readonly string[];
    media: GroupCallMedia | NativeGroupCallMedia | null;
  };
  /** Where the call was started from. */
  chat: { id: string; name?: string } | null;
  /** When the first sound came, in ms; it stays when a call of two becomes a group's. */
  since: number | null;
  muted: boolean;
  /** The phone's loudspeaker. */
  speaker: boolean;
  /** Folded into its small form. */
  minimized: boolean;
  volumes: Readonly<Record<string, number>>;
  quality: CallQuality | null;
  /** What is being switched right now. */
  busy: ReadonlySet<"camera" | "screen" | "autotune">;
}

export const PEER_WITHOUT_VIDEO =
  "У собеседника версия без видеозвонков — видео появится, когда он обновит приложение";

export const NO_CALLS: CallsState = {
  pair: { state: "idle", incoming: null, peer: null, remoteStream: null, media: null },
  group: { state: "idle", incoming: null, streams: [], screens: [], peers: [], media: null },
  chat: null,
  since: null,
  muted: false,
  speaker: false,
  minimized: false,
  volumes: {},
  quality: null,
  busy: new Set(),
};

export const callsState = createStore<CallsState>(NO_CALLS);

export const useCalls = <Part>(pick: (state: CallsState) => Part): Part => useStore(callsState, pick);

export const patchCalls = (fields: Partial<CallsState>): void =>
  callsState.set((state) => ({ ...state, ...fields }));
export const patchPair = (fields: Partial<CallsState["pair"]>): void =>
  callsState.set((state) => ({ ...state, pair: { ...state.pair, ...fields } }));
export const patchGroup = (fields: Partial<CallsState["group"]>): void =>
  callsState.set((state) => ({ ...state, group: { ...state.group, ...fields } }));

export const isCallUp = ({ pair, group }: CallsState): boolean =>
  pair.state !== "idle" || group.state !== "idle";

/** The group engine has the call; one that only rings during a call of two leaves that as it is. */
export const isGroupCall = ({ pair, group }: CallsState): boolean =>
  group.state !== "idle" && (group.state !== "incoming" || pair.state === "idle");

/** Both sides hear each other. */
export const isCallActive = ({ pair, group }: CallsState): boolean =>
  pair.state === "active" || group.state === "active";
