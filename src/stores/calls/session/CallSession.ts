import { every } from "@/platform/cleanup";
import { on, raise } from "@/platform/events";
import { isIos } from "@/platform/host";
import { translate } from "@/platform/i18n";
import { markBusy } from "@/platform/log";
import { toast } from "@/platform/toast";
import type { UserSocket } from "@/server/socket";
import { findChat, titleOf } from "@/stores/chats";
import { stopAutotune } from "../autotune";
import { Broadcast } from "../broadcast/Broadcast";
import type { CallState } from "../pair";
import { voipBridge } from "../phone";
import { callDiagnostics, hasTurn } from "../quality";
import type { IncomingCallInfo, SignalData, SignalType } from "../signals";
import { type Engines, makeEngines } from "./engines";
import { improveIceServers, knownIceServers, loadIceServers, refreshIceServers } from "./ice";
import { JustOver } from "./JustOver";
import { type Invite, type Reception, receiveGroupInvite, receiveInvite } from "./one-call";
import {
  type CallsState,
  callsState,
  isCallActive,
  isCallUp,
  NO_CALLS,
  PEER_WITHOUT_VIDEO,
  patchCalls,
  patchGroup,
  patchPair,
} from "./state";

/**
 * How often this client says that it is still in the call. The server gives the place away 20 s after it noticed a lost
 * socket, which may be minutes after the client did: saying it once, when the new socket opens, would be too early.
 */
const STILL_HERE_EVERY_MS = 8000;

/** The engines of one socket, and the one call that they may have. */
export class CallSession {
  readonly engines: Engines;
  /** Null on phones, whose voices and films aren't in the page. */
  readonly broadcast: Broadcast | null;
  readonly #ice = knownIceServers();
  readonly #life = new AbortController();
  readonly #justOver = new JustOver();
  readonly #callIds = { pair: null as string | null, group: null as string | null };
  /** The last group's call that the server has let this client into. */
  #joinedId: string | null = null;
  /** Another group's call that came while one is ringing here; it rings next. */
  #alsoRings: IncomingCallInfo | null = null;
  /** The last call whose sound was switched to the earpiece. */
  #heardId: string | null = null;
  #isBusy = false;
  #isMoving = false;
  #stopTelling = () => {};
  readonly #stopFollowing: () => void;

  constructor(
    readonly socket: UserSocket,
    readonly userId: string,
  ) {
    const own = {
      wsService: socket,
      userId,
      iceServers: this.#ice,
      onError: (text: string) => void toast.error(text),
    };
    const forPair: Parameters<typeof makeEngines>[0] = {
      ...own,
      onStateChange: (state) => {
        const callId = this.pair.getCurrentCallId();
        this.#note("pair", state, callId);
        if (state === "active" && callId) void voipBridge.reportConnected(callId);
        patchPair({ state });
        this.#follow();
      },
      onIncomingCall: (incoming) => {
        const { fromUserId: id, fromUsername: name, fromUserAvatar: avatarUrl, chatId } = incoming;
        patchPair({ incoming, peer: { id, name, avatarUrl } });
        patchCalls({ chat: { id: chatId } });
      },
      onRemoteStream: (remoteStream) => patchPair({ remoteStream }),
      onCallEnded: () => {
        patchPair({ incoming: null, remoteStream: null, peer: null });
        patchCalls({ muted: false });
      },
      onMedia: (media) => {
        const wasOn = callsState.get().pair.media?.localOn;
        patchPair({ media });
        // the engine switched the camera off: the peer can't show it
        if (wasOn && !media.localOn && media.peerKnown && !media.peerCanVideo) {
          toast(translate(PEER_WITHOUT_VIDEO));
        }
      },
    };
    const forGroup: Parameters<typeof makeEngines>[1] = {
      ...own,
      onStateChange: (state) => {
        this.#alsoRings = null;
        this.#note("group", state, this.group.getCallId());
        if (state !== "idle") patchGroup({ state });
        else {
          // a group's ring that ends here leaves the mute of the running call of two as it is
          const isMuted = (held: CallsState) => held.pair.state !== "idle" && held.muted;
          callsState.set((held) => ({ ...held, group: NO_CALLS.group, muted: isMuted(held) }));
        }
        this.#follow();
      },
      onIncoming: (incoming) => {
        patchGroup({ incoming });
        // a running call keeps its own chat until this one is taken
        if (this.pair.getState() === "idle") this.#takeGroupChat(incoming);
      },
      onPeers: (peers) => {
        if (peers.length > 0 && this.group.getState() === "active") this.#joinedId = this.group.getCallId();
        patchGroup({ peers });
      },
      onStreams: (streams) => patchGroup({ streams }),
      onScreens: (screens) => patchGroup({ screens }),
      onMedia: (media) => patchGroup({ media }),
    };
    this.engines = makeEngines(forPair, forGroup);
    const { page } = this.engines;
    this.broadcast = page && new Broadcast({ socket, iceServers: this.#ice, engines: page });
    patchPair({ media: this.pair.getMedia() });
    // the server gives away the place of a client that says nothing after a break
    this.#stopFollowing = on("velk:socket-open", () => {
      this.#justOver.socketOpened();
      if (this.pair.getState() !== "idle") this.pair.sendMedia();
      this.group.sendMedia();
    });
  }

  get pair(): Engines["pair"] {
    return this.engines.pair;
  }

  get group(): Engines["group"] {
    return this.engines.group;
  }

  get isOver(): boolean {
    return this.#life.signal.aborted;
  }

  /** The engines don't wait for this: the list is changed in place, for the connections made later. */
  async findServers(): Promise<void> {
    const { list, source } = await loadIceServers();
    if (this.#life.signal.aborted) return;
    if (source === "server") this.#ice.splice(0, this.#ice.length, ...list);
    callDiagnostics.ice(list, source);
    if (source !== "server" || !hasTurn(list)) void improveIceServers(this.#ice, this.#life.signal);
  }

  dispose(): void {
    this.#life.abort();
    this.#stopFollowing();
    this.#stopTelling();
    this.broadcast?.dispose();
    this.pair.dispose();
    this.group.dispose();
  }

  /** No call, and none that waits for the microphone. */
  isFree = (): boolean =>
    [this.pair, this.group].every((engine) => engine.getState() === "idle" && !engine.isAttempting());

  #note(engine: "pair" | "group", state: CallState, callId: string | null): void {
    const before = this.#callIds[engine];
    this.#callIds[engine] = callId;
    if (before && before !== callId) {
      // not for a call that this client was in: a new ring for that means that somebody calls the user back in
      if (before !== this.#joinedId) this.#justOver.add(before);
      if (!this.#isMoving) void voipBridge.endCall(before);
    }
    if (!callId || callId === this.#heardId || state === "incoming") return;
    this.#heardId = callId;
    patchCalls({ speaker: false });
    void voipBridge.setSpeaker(false);
  }

  // --- what the socket brings

  /** Somebody calls; `isSignal` for the frame that a busy client answers. */
  hearInvite(info: IncomingCallInfo, isSignal: boolean): void {
    // phones take every call from its notification: with the signal too it would come twice
    if (this.#justOver.has(info.callId) || (isSignal && this.engines.phone)) return;
    const reception = this.#receive(info, isSignal);
    if (reception === "ignore") return;
    if (reception === "decline") {
      const data = { chat_id: info.chatId, call_id: info.callId, to_user_id: info.fromUserId };
      this.socket.send({ type: "call_reject", data });
      return;
    }
    if (reception === "ring") this.group.giveUpAttempt();
    else this.pair.endCall();
    if (isIos() && reception !== "take") {
      // the system's call screen rings, and reports when it does
      void voipBridge.reportIncomingCall(info);
      return;
    }
    this.pair.notifyIncomingCall(info);
    if (reception === "take") void this.pair.acceptIncomingCall(info.callId, info.fromUserId);
  }

  /** The phone's own screen rings for this call already. */
  ringHere(info: IncomingCallInfo): void {
    if (this.#justOver.has(info.callId) || this.#receive(info, false) !== "ring") return;
    this.group.giveUpAttempt();
    this.pair.notifyIncomingCall(info);
  }

  /** A group may ring during a call of two; taking it ends that one. */
  hearGroupInvite(info: IncomingCallInfo): void {
    const { pair, group, userId } = this;
    const isKnown = [pair.getCurrentCallId(), group.getCallId()].includes(info.callId);
    if (isKnown || this.#justOver.has(info.callId)) return;
    const chatId = callsState.get().chat?.id;
    const reception = receiveGroupInvite({ userId, state: group.getState(), chatId }, info);
    if (reception === "later") this.#alsoRings = info;
    if (reception === "later" || reception === "ignore") return;
    if (reception === "take") group.leave();
    pair.giveUpAttempt();
    group.notifyIncoming(this.#named(info));
    if (reception === "take") void this.acceptGroup();
  }

  /** People called in from outside the group get no name with the call, and have no chat to take it from. */
  #named(info: IncomingCallInfo): IncomingCallInfo {
    const chat = findChat(info.chatId);
    const known = chat ? titleOf(chat, this.userId) : "Группа";
    return { ...info, chatName: info.chatName || translate(known) };
  }

  /** Taken or over on another device: the ringing ends without a word. */
  hearHandled(callId: string): void {
    if (this.pair.getCurrentCallId() === callId && this.pair.isRinging()) this.pair.endCall("ended", false);
    if (this.#alsoRings?.callId === callId) this.#alsoRings = null;
    if (this.group.getCallId() !== callId) return;
    const next = this.#alsoRings;
    this.group.dismissIncoming();
    if (next && this.group.getState() === "idle") this.hearGroupInvite(next);
  }

  hearSignal(type: SignalType, data: SignalData): void {
    const isPairs = data.call_id !== undefined && this.pair.getCurrentCallId() === data.call_id;
    if (type === "call_peers" && isPairs) this.#move();
    const isGroups = type === "call_peers" || (data.call_id && this.group.getCallId() === data.call_id);
    if (isGroups) this.group.handleSignal(type, data);
    else this.pair.handleSignal(type, data);
  }

  #receive(invite: Invite, isSignal: boolean): Reception {
    const pair = {
      state: this.pair.getState(),
      callId: this.pair.getCurrentCallId(),
      peerId: this.pair.getPeerId(),
    };
    const isGroupBusy = this.group.getState() !== "idle";
    return receiveInvite({ userId: this.userId, pair, isGroupBusy }, invite, isSignal);
  }

  /** Others have been called in: the running call goes on in the group engine, without a gap. */
  #move(): void {
    // a ringing group occupies the engine that the running call moves to, and can't ring during a group's call
    this.group.dismissIncoming();
    // neither engine has the call for a moment: the phone's call screen must not take that for its end
    this.#isMoving = true;
    const hasMoved = this.engines.move();
    this.#isMoving = false;
    if (hasMoved) patchPair({ peer: null, remoteStream: null, incoming: null });
  }

  // --- what the user does

  async acceptGroup(): Promise<void> {
    const { incoming } = callsState.get().group;
    this.#endPair();
    if (incoming) this.#takeGroupChat(incoming);
    await this.group.accept();
  }

  /** Taken on the phone's own call screen: ends whatever call runs here. */
  async takeGroup(info: IncomingCallInfo): Promise<void> {
    if (this.group.getCallId() !== info.callId) {
      this.endGroup();
      this.group.notifyIncoming(this.#named(info));
    }
    await this.acceptGroup();
  }

  async takePair(info: IncomingCallInfo): Promise<void> {
    this.endGroup();
    if (this.pair.getCurrentCallId() !== info.callId) {
      this.#endPair();
      this.pair.notifyIncomingCall(info);
    }
    await this.pair.acceptIncomingCall(info.callId, info.fromUserId);
  }

  /** Declines a group's call that only rings, and leaves one that runs. */
  endGroup(): void {
    if (this.group.getState() === "incoming") this.group.reject();
    else if (this.group.getState() !== "idle") this.group.leave();
  }

  /**
   * The page is closed or loaded anew, and can't come back to its call: nobody has to wait for it. A call that only
   * rings here goes on ringing on the user's other devices.
   */
  leave(): void {
    if (!this.pair.isRinging()) this.pair.endCall();
    if (this.group.getState() !== "incoming") this.endGroup();
  }

  #endPair(): void {
    if (!this.pair.getCurrentCallId()) return;
    this.pair.endCall();
    patchCalls({ since: null, volumes: {}, quality: null });
  }

  #takeGroupChat = ({ chatId, chatName }: IncomingCallInfo): void =>
    patchCalls({ chat: { id: chatId, name: chatName } });

  /** What holds as long as there is any call, whichever engine has it. */
  #follow(): void {
    if (this.#isMoving) return;
    const state = callsState.get();
    const isUp = isCallUp(state);
    if (isCallActive(state) && state.since === null) patchCalls({ since: Date.now() });
    if (isUp === this.#isBusy) return;
    this.#isBusy = isUp;
    markBusy("call", isUp);
    this.#stopTelling();
    if (isUp) {
      this.#stopTelling = every(STILL_HERE_EVERY_MS, () => {
        // a call that only rings has no place to keep
        if (!this.pair.isRinging()) this.pair.sendMedia();
        if (this.group.getState() !== "incoming") this.group.keepPlace();
      });
      raise("velk:call-begins");
      void refreshIceServers(this.#ice);
      return;
    }
    stopAutotune();
    patchCalls({ chat: null, since: null, minimized: false, volumes: {}, quality: null });
  }
}
