/*
 * Carries voice, camera and screen to one peer over one RTCPeerConnection, and passes its
 * callbacks on to whoever holds `events`. The offering side adds the channels and the answering
 * side adopts them from the offer, telling them apart by position: camera before screen, voice
 * before the screen's sound. Once a channel exists, `replaceTrack` starts or stops its picture
 * without a new offer. `events` is read at each call, so a new owner can take over a running link.
 */
import {
  applyScreenAudioParams,
  applyScreenVideoParams,
  channelsOf,
  isScreenAudioTransceiver,
  isScreenVideoTransceiver,
  sdpAcceptsVideo,
} from "../capture";
import type { OwnMedia } from "../capture/OwnMedia";
import { callDiagnostics } from "../quality";
import { type CallLink, type LinkEvents, type ScreenTakes, sessionOf } from "./CallLink";
import { withTracks } from "./streams";

/** The page's own way to the peer, with its four channels: voice, camera, screen and the screen's sound. */
export class MediaLink implements CallLink {
  readonly pc: RTCPeerConnection;
  camera: RTCRtpTransceiver | null = null;
  screen: RTCRtpTransceiver | null = null;
  screenAudio: RTCRtpTransceiver | null = null;
  /** The peer's voice and camera, as a new stream with each new track. */
  remoteStream: MediaStream | null = null;
  remoteScreen: MediaStream | null = null;
  remoteScreenAudio: MediaStream | null = null;
  /** Picture and sound of their screen, as one. */
  screenStream: MediaStream | null = null;
  /**
   * Tells "no description seen yet" from "takes no video", since `canPeerVideo` is false in both
   * cases.
   */
  isPeerKnown = false;
  canPeerVideo = false;
  /** The stream that both screen channels are declared in. */
  #screenOut = new MediaStream();

  constructor(
    private readonly media: OwnMedia,
    private readonly peerId: string,
    public events: LinkEvents,
    private readonly onClose: () => void,
  ) {
    this.pc = new RTCPeerConnection({ iceServers: media.iceServers });
    callDiagnostics.reset(peerId);
    media.addVoiceTo(this.pc);
    this.pc.ontrack = this.#take;
    this.pc.onicecandidate = ({ candidate }) => {
      // A null candidate only marks the end of gathering, so there is nothing to send.
      if (!candidate) return;
      callDiagnostics.local(peerId, candidate.candidate);
      this.events.say("webrtc_ice_candidate", { candidate: candidate.toJSON() });
    };
    this.pc.onconnectionstatechange = () => {
      const { connectionState } = this.pc;
      callDiagnostics.state(peerId, connectionState);
      if (connectionState === "connected") void callDiagnostics.path(peerId, this.pc);
      this.events.state(connectionState);
    };
    // `openScreen` does nothing while a description is pending; this tells the engine when it can
    // be tried again.
    this.pc.onsignalingstatechange = () => {
      if (this.pc.signalingState === "stable") this.events.changed("channels");
    };
  }

  get state(): RTCPeerConnectionState {
    return this.pc.connectionState;
  }

  get isConnecting(): boolean {
    const { signalingState, connectionState } = this.pc;
    return signalingState === "stable" && ["new", "connecting"].includes(connectionState);
  }

  /** The offering side's camera channel. */
  #openCameraChannel(): void {
    const { pc, media } = this;
    const streams = media.voice ? [media.voice] : [];
    // Without a camera track the bare kind "video" still makes the channel, so that `showCamera`
    // can fill it later without an offer.
    this.camera = pc.addTransceiver(media.cameraTrack() ?? "video", { direction: "sendrecv", streams });
  }

  /** For a screen, now or later: starting and ending it then needs no new offer. */
  #openScreenChannels(withSound: boolean): void {
    const out = { direction: "sendrecv" as const, streams: [this.#screenOut] };
    this.screen = this.pc.addTransceiver("video", out);
    if (withSound) this.screenAudio = this.pc.addTransceiver("audio", out);
  }

  /** Screens have their channels from the start where both sides know that they can receive one. */
  async offer({ screen, screenAudio }: Partial<ScreenTakes> = {}): Promise<void> {
    // The camera channel must come first, because the answering side takes the first video channel
    // for the camera and the second for the screen. A repeated offer reuses the channels that are
    // there.
    if (!this.camera) this.#openCameraChannel();
    if (screen && !this.screen) this.#openScreenChannels(screenAudio === true);
    await this.#offer();
  }

  async restart(): Promise<void> {
    this.pc.restartIce?.();
    await this.#offer({ iceRestart: true });
  }

  async openScreen(withSound: boolean): Promise<void> {
    // Needs an agreed camera channel and no exchange under way; a second call finds `screen` set
    // and stops here, so no channel is made twice.
    if (!this.camera || this.screen || this.pc.signalingState !== "stable") return;
    this.#openScreenChannels(withSound);
    if (this.media.screen) await this.showScreen(this.media.screen);
    await this.#offer();
  }

  async #offer(options?: RTCOfferOptions): Promise<void> {
    const offer = await this.pc.createOffer(options);
    await this.pc.setLocalDescription(offer);
    // sent before anything else: the candidates follow at once, and are useless before the offer
    this.events.say("webrtc_offer", { offer });
  }

  async answer(offer: RTCSessionDescriptionInit): Promise<void> {
    const { pc, media } = this;
    // Setting the offer creates the transceivers that `channelsOf` finds below, so it has to come
    // first.
    await pc.setRemoteDescription(offer);
    this.#learn(offer);
    const [camera, screen] = channelsOf(pc, "video");
    if (camera && this.canPeerVideo) {
      this.camera = camera;
      this.#declare(camera, media.voice);
      if (media.camera) await camera.sender.replaceTrack(media.cameraTrack());
    }
    if (screen && this.canPeerVideo && !this.screen) {
      this.screen = screen;
      this.#declare(screen, this.#screenOut);
    }
    const [, screenAudio] = channelsOf(pc, "audio");
    if (screenAudio && !this.screenAudio) {
      this.screenAudio = screenAudio;
      this.#declare(screenAudio, this.#screenOut);
    }
    // Made only after the channels are declared, because the answer states each one's direction at
    // this moment.
    const answer = await pc.createAnswer();
    await pc.setLocalDescription(answer);
    this.events.say("webrtc_answer", { answer });
    // Shows a screen that was already being shared when this offer came. Filling an agreed channel
    // needs no further signal.
    if (media.screen) await this.showScreen(media.screen);
  }

  async takeAnswer(answer: RTCSessionDescriptionInit): Promise<void> {
    // an answer that arrives twice would fail the second time, and end the call
    if (this.pc.signalingState !== "have-local-offer") return;
    await this.pc.setRemoteDescription(answer);
    this.#learn(answer);
  }

  isFrom({ sdp }: RTCSessionDescriptionInit): boolean {
    // Compares the session id in the SDP's "o=" line. After "o=- 4611 2 ..." a later offer with
    // "o=- 4611 3 ..." gives 4611 again and belongs here; one with 7002 doesn't, and
    // `Participant.takeOffer` then replaces the link. Before the first remote description,
    // whatever comes is accepted.
    const known = sessionOf(this.pc.remoteDescription?.sdp);
    return known === undefined || known === sessionOf(sdp);
  }

  async addCandidate(candidate: RTCIceCandidateInit): Promise<void> {
    callDiagnostics.remote(this.peerId, candidate.candidate ?? "");
    await this.pc.addIceCandidate(candidate);
  }

  async showCamera(track: MediaStreamTrack | null): Promise<void> {
    // A failure to put a track in reaches the caller, while one in clearing the channel is
    // ignored.
    if (track) await this.camera?.sender.replaceTrack(track);
    else await this.camera?.sender.replaceTrack(null).catch(() => {});
  }

  async showScreen(stream: MediaStream | null): Promise<void> {
    // The defaults turn a missing track into null, which empties the channel; a null stream
    // therefore ends both picture and sound.
    const [video = null] = stream?.getVideoTracks() ?? [];
    const [sound = null] = stream?.getAudioTracks() ?? [];
    await this.screenAudio?.sender.replaceTrack(sound).catch(() => {});
    if (sound && this.screenAudio) await applyScreenAudioParams(this.screenAudio.sender);
    if (!this.screen) return;
    if (!video) await this.screen.sender.replaceTrack(null).catch(() => {});
    else {
      await this.screen.sender.replaceTrack(video);
      await applyScreenVideoParams(this.screen.sender);
    }
  }

  close(): void {
    // The handlers go before the connection does, so that nothing late is reported. `Participant`
    // gives the next link the same listeners, which couldn't tell an old link's events from the
    // new one's.
    this.pc.ontrack = null;
    this.pc.onicecandidate = null;
    this.pc.onconnectionstatechange = null;
    this.pc.onsignalingstatechange = null;
    this.pc.close();
    this.onClose();
  }

  #learn({ sdp }: RTCSessionDescriptionInit): void {
    this.canPeerVideo = sdpAcceptsVideo(sdp);
    this.isPeerKnown = true;
  }

  #declare(transceiver: RTCRtpTransceiver, stream: MediaStream | null): void {
    // A transceiver that came with a remote offer starts as "recvonly"; without this the answer
    // would leave this side unable to send on it.
    transceiver.direction = "sendrecv";
    if (stream) transceiver.sender.setStreams?.(stream);
  }

  #take = ({ track, transceiver, streams }: RTCTrackEvent): void => {
    if (isScreenVideoTransceiver(this.pc, transceiver)) {
      this.remoteScreen = new MediaStream([track]);
      this.#takeScreen(track);
    } else if (isScreenAudioTransceiver(this.pc, transceiver)) {
      this.remoteScreenAudio = new MediaStream([track]);
      this.#takeScreen(track);
    } else {
      // A track that was declared in no stream comes with an empty `streams`, and is then added by
      // itself.
      this.remoteStream = withTracks(this.remoteStream, streams[0]?.getTracks() ?? [track]);
      this.events.changed("streams");
    }
  };

  #takeScreen(track: MediaStreamTrack): void {
    // Picture and sound arrive as separate events in either order, so each is added to what is
    // already there.
    this.screenStream = withTracks(this.screenStream, [track]);
    this.events.changed("screens");
  }
}
