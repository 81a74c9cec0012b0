import { sdpAcceptsVideo } from "../capture";
import { type CallLink, type LinkEvents, type ScreenTakes, sessionOf } from "../link/CallLink";
import { callDiagnostics } from "../quality";
import { nativeCallBridge } from "./bridge";

/** The way to somebody that the phone's plugin holds. The page only carries its words to and fro. */
export class NativeLink implements CallLink {
  state: RTCPeerConnectionState = "new";
  isPeerKnown = false;
  canPeerVideo = false;
  /** The plugin's peer belongs to this link, and not to an earlier one to the same person. */
  #isMade = false;
  #isClosed = false;
  /** An own offer waits for its answer. */
  #isOffering = false;
  #session: string | undefined;
  /** One thing after another: a candidate belongs to the description before it. */
  #turn: Promise<unknown> = Promise.resolve();

  constructor(
    private readonly peerId: string,
    public events: LinkEvents,
    private readonly onClose: () => void,
  ) {
    callDiagnostics.reset(peerId);
  }

  get isConnecting(): boolean {
    return this.isPeerKnown && !this.#isOffering && ["new", "connecting"].includes(this.state);
  }

  // --- what the engine wants said

  offer = ({ screen = false, screenAudio = false }: Partial<ScreenTakes> = {}): Promise<void> =>
    this.#run(async (isNew) => {
      if (isNew) await nativeCallBridge.createPeer(this.peerId, true, screen, screen && screenAudio);
      await nativeCallBridge.createOffer(this.peerId);
    });

  answer = (offer: RTCSessionDescriptionInit): Promise<void> => this.#run(() => this.#take("offer", offer));

  takeAnswer = (answer: RTCSessionDescriptionInit): Promise<void> =>
    this.#run(async () => {
      // an answer that arrives twice would fail the second time, and end the call
      if (!this.#isOffering) return;
      this.#isOffering = false;
      await this.#take("answer", answer);
    });

  addCandidate = (candidate: RTCIceCandidateInit): Promise<void> =>
    this.#run(async () => {
      callDiagnostics.remote(this.peerId, candidate.candidate ?? "");
      await nativeCallBridge.addCandidate(this.peerId, candidate);
    });

  isFrom({ sdp }: RTCSessionDescriptionInit): boolean {
    return this.#session === undefined || this.#session === sessionOf(sdp);
  }

  close(): void {
    this.#isClosed = true;
    this.onClose();
    if (this.#isMade) nativeCallBridge.closePeer(this.peerId);
  }

  async #take(type: "offer" | "answer", { sdp = "" }: RTCSessionDescriptionInit): Promise<void> {
    this.#session = sessionOf(sdp);
    this.canPeerVideo = sdpAcceptsVideo(sdp);
    this.isPeerKnown = true;
    await nativeCallBridge.setRemote(this.peerId, type, sdp, true);
  }

  #run(act: (isNew: boolean) => Promise<void>): Promise<void> {
    const done = this.#turn.then(async () => {
      if (!this.#isMade) await nativeCallBridge.peerClosed(this.peerId);
      if (this.#isClosed) return;
      const isNew = !this.#isMade;
      this.#isMade = true;
      await act(isNew);
    });
    this.#turn = done.catch(() => {});
    return done;
  }

  // --- what the plugin says; the last words of an older peer aren't this link's

  hearSdp(type: "offer" | "answer", sdp: string): void {
    if (!this.#isMade) return;
    if (type === "offer") this.#isOffering = true;
    this.events.say(`webrtc_${type}`, { [type]: { type, sdp } });
  }

  hearCandidate(candidate: RTCIceCandidateInit): void {
    if (!this.#isMade) return;
    callDiagnostics.local(this.peerId, candidate.candidate ?? "");
    this.events.say("webrtc_ice_candidate", { candidate });
  }

  hearState(state: RTCPeerConnectionState): void {
    if (!this.#isMade) return;
    callDiagnostics.state(this.peerId, state);
    this.state = state;
    this.events.state(state);
  }
}
