import { after } from "@/platform/cleanup";
import { translate } from "@/platform/i18n";
import { appLog } from "@/platform/log";
import { getMicSettings, onMicSettings, saveMicSettings } from "@/stores/recorder";
import { screenShareSupported, storedDeviceId } from "../capture";
import { CallIsOver, OwnMedia } from "../capture/OwnMedia";
import { MediaLink } from "../link/MediaLink";
import { patience } from "../patience";
import { type CallQuality, CallQualityMeter, type IceServer } from "../quality";
import {
  type IncomingCallInfo,
  makeCallId,
  type SignalData,
  type SignalSink,
  type SignalType,
} from "../signals";
import { LinkWatch } from "./LinkWatch";
import { type CallState, hearSignal, NO_CALL, type Order, type PairCall, ringing } from "./rules";

export interface CallServiceOptions {
  wsService: SignalSink;
  userId: string;
  /** Refilled in place when better ones are known. */
  iceServers: IceServer[];
  onStateChange: (state: CallState) => void;
  onIncomingCall: (info: IncomingCallInfo) => void;
  onRemoteStream: (stream: MediaStream) => void;
  onCallEnded: (reason: string) => void;
  /** A text for people. */
  onError: (text: string) => void;
  onMedia: (media: CallMedia) => void;
}

/** What the call's screen shows of a call of two. */
export interface CallMedia {
  localVideo: MediaStream | null;
  remoteVideo: boolean;
  peerCanVideo: boolean;
  peerKnown: boolean;
  canFlip: boolean;
  front: boolean;
  noiseSuppression: boolean;
  localOn: boolean;
  canNoise: true;
  peerObs: boolean;
  screenOn: boolean;
  canScreen: boolean;
  /** The peer can't receive one. */
  screenUnavailable: boolean;
  remoteScreen: MediaStream | null;
  remoteScreenAudio: MediaStream | null;
  screenAudioOn: boolean;
  micMissing: boolean;
  micMissingReason?: string;
  peerNoMic: boolean;
}

/** A running call on its way into the group engine: nothing of it stops. */
export interface DetachedCall {
  callId: string;
  chatId: string;
  peerId: string;
  connection: MediaLink;
  media: OwnMedia;
  /** The peer's camera is on. */
  remoteVideo: boolean;
  /** Who gives the call to broadcast software. */
  broadcasting: { own: boolean; peer: boolean };
}

const NO_MICROPHONE = "Не удалось получить доступ к микрофону";

/**
 * Calls of two. What a signal means is decided in `rules`; here it is carried out. Every call has devices of its own,
 * so that nothing which arrives late can reach the next one.
 */
export class CallService {
  #call: PairCall = NO_CALL;
  #media: OwnMedia;
  #connection: MediaLink | null = null;
  #peer: SignalData = {};
  #isBroadcasting = false;
  readonly #quality = new CallQualityMeter();
  readonly #link: LinkWatch;
  readonly #stopFollowing: () => void;
  #stopRinging = () => {};
  /** One description after another: the network may bring the same one twice. */
  #descriptions: Promise<void> = Promise.resolve();

  constructor(private readonly options: CallServiceOptions) {
    this.#media = this.#newMedia();
    this.#link = new LinkWatch({
      connection: () => this.#connection?.pc ?? null,
      mayRestart: () => this.#call.isCaller,
      restart: () => void this.#restartIce(),
      lost: () => this.#finish("failed"),
    });
    this.#stopFollowing = onMicSettings(() => {
      void this.#media.applyMicSettings().catch(() => {});
      this.#emitMedia();
    });
  }

  getState = (): CallState => this.#call.state;
  getCurrentCallId = (): string | null => this.#call.callId;
  getPeerId = (): string | null => this.#call.peerId;
  getLocalStream = (): MediaStream | null => this.#media.voice;
  getScreenStream = (): MediaStream | null => this.#media.screen;
  isMuted = (): boolean => this.#media.isMuted();
  toggleMute = (): boolean => this.#media.toggleMute();

  getMedia(): CallMedia {
    const media = this.#media;
    const connection = this.#connection;
    const isShowing = this.#peer.screen === true;
    const isSupported = screenShareSupported();
    return {
      localVideo: media.camera,
      remoteVideo: this.#peer.video === true,
      peerCanVideo: connection?.canPeerVideo ?? false,
      peerKnown: connection?.isPeerKnown ?? false,
      canFlip: media.canFlip,
      front: media.front,
      noiseSuppression: getMicSettings().noiseSuppression,
      localOn: media.camera !== null,
      canNoise: true,
      peerObs: this.#peer.obs === true,
      screenOn: media.screen !== null,
      canScreen: isSupported && Boolean(connection?.screen),
      screenUnavailable: isSupported && Boolean(connection?.isPeerKnown) && !connection?.screen,
      remoteScreen: (isShowing && connection?.remoteScreen) || null,
      remoteScreenAudio: (isShowing && connection?.remoteScreenAudio) || null,
      screenAudioOn: Boolean(media.screen?.getAudioTracks().length && connection?.screenAudio),
      micMissing: media.micMissing,
      micMissingReason: media.micMissingReason,
      peerNoMic: this.#peer.nomic === true,
    };
  }

  // --- beginning and ending

  async startOutgoingCall(peerId: string, chatId: string): Promise<void> {
    if (this.#call.state !== "idle" || !peerId) return;
    // the question for the microphone can stand for minutes: nobody rings before it is answered
    if (!(await this.#prepare("idle"))) return;
    this.#setCall({ state: "outgoing", callId: makeCallId(), chatId, peerId, isCaller: true });
    this.#send("call_invite", { call_type: "audio" });
  }

  /** Announced by the server's notification or the phone's own screen. */
  notifyIncomingCall(info: IncomingCallInfo): void {
    if (this.#call.callId === info.callId) return;
    const known = {
      ...info,
      fromUsername: info.fromUsername || translate("Неизвестный"),
      callType: info.callType || "audio",
    };
    this.giveUpAttempt();
    this.#setCall(ringing(known));
    this.options.onIncomingCall(known);
  }

  async acceptIncomingCall(callId: string, fromUserId: string): Promise<void> {
    const call = this.#call;
    if (call.state !== "incoming" || call.callId !== callId || call.peerId !== fromUserId) return;
    // a second press, and one that waits for the microphone, find the call taken
    this.#setCall({ ...call, state: "connecting" });
    if (!(await this.#prepare("connecting"))) return;
    this.#link.begin();
    this.#send("call_accept", { device_id: storedDeviceId(), screen: true, screen_audio: true });
  }

  rejectIncomingCall(callId: string, fromUserId: string): void {
    if (this.#call.callId !== callId || this.#call.peerId !== fromUserId) return;
    this.#send("call_reject", { device_id: storedDeviceId() });
    this.#finish("rejected");
  }

  endCall(status = "ended", notify = true): void {
    if (notify && this.#call.callId) this.#send("call_end", { status });
    this.#finish(status);
  }

  dispose(): void {
    this.#stopFollowing();
    this.endCall("ended", false);
  }

  /** The server then makes it a group's call. */
  addParticipants(userIds: readonly string[]): void {
    const { callId, chatId } = this.#call;
    if (!callId) return;
    const data = { chat_id: chatId, call_id: callId, user_ids: userIds };
    this.options.wsService.send({ type: "call_add", data });
  }

  /** Hands the running call over and is free; nobody hears of an end. Null without a connection. */
  detach(): DetachedCall | null {
    const { callId, chatId, peerId } = this.#call;
    const connection = this.#connection;
    const media = this.#media;
    if (!connection || !callId || !peerId) return null;
    const remoteVideo = this.#peer.video === true;
    const broadcasting = { own: this.#isBroadcasting, peer: this.#peer.obs === true };
    media.closeScreen();
    void connection.showScreen(null);
    this.#link.reset();
    this.#connection = null;
    this.#forget();
    this.#setCall(NO_CALL);
    return { callId, chatId, peerId, connection, media, remoteVideo, broadcasting };
  }

  // --- what the server passes on

  /** Never fails: what can't be carried out is logged, and ends the call where it must. */
  handleSignal(type: SignalType, data: SignalData): void {
    const own = { userId: this.options.userId, unknownName: translate("Неизвестный") };
    const [call, ...orders] = hearSignal(this.#call, { type, data }, own);
    if (call.state === "incoming" && this.#call.state === "idle") this.giveUpAttempt();
    if (call !== this.#call) this.#setCall(call);
    for (const order of orders) void this.#carryOut(order);
  }

  async #carryOut(order: Order): Promise<void> {
    const connection = this.#connection;
    switch (order.do) {
      case "ring":
        return this.options.onIncomingCall(order.info);
      case "send":
        return this.options.wsService.send({ type: order.type, data: order.data });
      case "finish":
        return this.#finish(order.reason);
      case "connect":
        return this.#offer(order);
      case "answer":
        return this.#answer(order.offer);
      case "take-answer":
        return this.#setUp("handleAnswer", "Не удалось установить ответ звонка", async () => {
          if (!connection) return;
          await connection.takeAnswer(order.answer);
          this.#yieldCamera(connection);
        });
      case "add-candidate":
        return connection?.addCandidate(order.candidate).catch((error) => {
          if (this.#connection !== connection) return;
          appLog.error(`❌ [CallService.handleIceCandidate] Ошибка: ${error}`);
          this.options.onError(translate("Не удалось добавить ICE-кандидат"));
        });
      case "show-peer":
        this.#peer = order.flags;
        this.#emitMedia();
    }
  }

  #offer(takes: { screen: boolean; screenAudio: boolean }): Promise<void> {
    this.#link.begin();
    return this.#setUp("createAndSendOffer", "Не удалось обработать входящий звонок", async () => {
      const connection = this.#connect();
      connection.openCameraChannel();
      if (takes.screen) connection.openScreenChannels(takes.screenAudio);
      const offer = await connection.offer();
      if (this.#connection === connection) this.#send("webrtc_offer", { offer });
    });
  }

  #answer(offer: RTCSessionDescriptionInit): Promise<void> {
    return this.#setUp("handleOffer", "Не удалось обработать входящий звонок", async () => {
      const connection = this.#connection ?? this.#connect();
      const answer = await connection.answer(offer);
      this.#yieldCamera(connection);
      if (this.#connection === connection) this.#send("webrtc_answer", { answer });
    });
  }

  /** Nobody at the other end could see it. */
  #yieldCamera(connection: MediaLink): void {
    if (connection.canPeerVideo || !this.#media.camera) return;
    void connection.showCamera(null).catch(() => {});
    this.#media.closeCamera();
  }

  /** A call that can't be set up ends, on both sides. */
  #setUp(name: string, text: string, act: () => Promise<void>): Promise<void> {
    const media = this.#media;
    this.#descriptions = this.#descriptions.then(() => this.#trySetUp(media, name, text, act));
    return this.#descriptions;
  }

  async #trySetUp(media: OwnMedia, name: string, text: string, act: () => Promise<void>): Promise<void> {
    if (media.isOver || media !== this.#media) return;
    try {
      await act();
      if (!media.isOver) this.#emitMedia();
    } catch (error) {
      if (media.isOver || media !== this.#media) return;
      appLog.error(`❌ [CallService.${name}] Ошибка: ${error}`);
      this.options.onError(translate(text));
      this.endCall("failed");
    }
  }

  async #restartIce(): Promise<void> {
    const connection = this.#connection;
    if (!connection) return;
    try {
      connection.pc.restartIce?.();
      const offer = await connection.offer({ iceRestart: true });
      if (this.#connection === connection) this.#send("webrtc_offer", { offer });
    } catch (error) {
      appLog.error(`❌ [CallService] ICE-рестарт не удался: ${error}`);
    }
  }

  #connect(): MediaLink {
    const { peerId } = this.#call;
    const connection = new MediaLink(this.options.iceServers, this.#media, peerId ?? "", {
      remote: (stream) => this.options.onRemoteStream(stream),
      screen: () => this.#emitMedia(),
      candidate: (candidate) => this.#send("webrtc_ice_candidate", { candidate: candidate.toJSON() }),
      state: (state) => this.#follow(state),
    });
    this.#connection = connection;
    return connection;
  }

  #follow(state: RTCPeerConnectionState): void {
    if (state === "connected") {
      this.#link.up();
      this.#setCall({ ...this.#call, state: "active" });
      this.sendMedia();
    } else if (state === "closed") {
      appLog.error("❌ [CallService] Соединение закрыто");
      this.#finish("failed");
    } else if (state === "failed" || state === "disconnected") this.#link.down(state);
  }

  // --- own media

  /** Tells the peer what this side gives: also whenever the socket opens anew, so that the server knows who is there. */
  sendMedia(): void {
    const { camera, screen, micMissing } = this.#media;
    if (!this.#call.callId) return;
    this.#send("webrtc_media", {
      video: camera !== null,
      obs: this.#isBroadcasting,
      screen: screen !== null,
      nomic: micMissing,
    });
  }

  async setVideo(isOn: boolean): Promise<void> {
    const media = this.#media;
    if (this.#call.state === "idle") return; // the press came as the call ended
    if (isOn) {
      await media.openCamera();
      if (media !== this.#media) return; // it has become a group's call
      await this.#connection?.showCamera(media.cameraTrack());
    } else {
      await this.#connection?.showCamera(null).catch(() => {});
      media.closeCamera();
    }
    this.#tellMedia();
  }

  async flipCamera(): Promise<void> {
    if (!this.#connection?.camera) return;
    await this.#media.flipCamera(this.#connection.showCamera);
    this.#emitMedia();
  }

  async setScreen(isOn: boolean): Promise<void> {
    const media = this.#media;
    const connection = this.#connection;
    if (isOn === (media.screen !== null) || !connection?.screen) return;
    if (isOn) await media.openScreen(() => void this.setScreen(false));
    if (media !== this.#media) {
      // it has become a group's call, which shows no screen of before
      media.closeScreen();
      return;
    }
    await connection.showScreen(isOn ? media.screen : null);
    if (!isOn) media.closeScreen();
    this.#tellMedia();
  }

  setBroadcasting(isOn: boolean): void {
    if (isOn === this.#isBroadcasting) return;
    this.#isBroadcasting = isOn;
    this.sendMedia();
  }

  async setNoiseSuppression(noiseSuppression: boolean): Promise<void> {
    saveMicSettings({ noiseSuppression });
    await this.#media.applyMicSettings();
    this.#emitMedia();
  }

  setAutotune = (isOn: boolean): Promise<void> => this.#media.setAutotune(isOn);

  sampleQuality = async (): Promise<CallQuality | null> =>
    this.#call.state === "active" && this.#connection ? this.#quality.sample([this.#connection.pc]) : null;

  #tellMedia(): void {
    this.sendMedia();
    this.#emitMedia();
  }

  #emitMedia = (): void => this.options.onMedia(this.getMedia());

  // --- the call itself

  #newMedia = (): OwnMedia =>
    new OwnMedia({
      connections: () => (this.#connection ? [this.#connection.pc] : []),
      changed: () => this.#emitMedia(),
    });

  /** Opens the microphone; false when the call is another one, or over, by the time it is there. */
  async #prepare(expected: CallState): Promise<boolean> {
    const media = this.#media;
    if (this.#isPreparing === media) return false;
    this.#isPreparing = media;
    try {
      await media.openVoice();
      return media === this.#media && this.#call.state === expected;
    } catch (error) {
      if (error instanceof CallIsOver || media !== this.#media) return false;
      appLog.error(`❌ [CallService] Ошибка при звонке: ${error}`);
      this.options.onError(translate(NO_MICROPHONE));
      if (expected === "connecting") this.#send("call_end", { status: "failed" });
      this.#finish("failed");
      return false;
    } finally {
      if (this.#isPreparing === media) this.#isPreparing = null;
    }
  }

  /** Whose microphone is being opened: a second press waits for nothing of its own. */
  #isPreparing: OwnMedia | null = null;

  /** An own call waits for the microphone, and nobody has heard of it yet. */
  isAttempting = (): boolean => this.#isPreparing !== null && this.#call.state === "idle";

  /** Somebody calls while the own call still waits for the microphone: theirs rings, and the own one isn't made. */
  giveUpAttempt(): void {
    if (!this.isAttempting()) return;
    this.#isPreparing = null;
    this.#media.end();
    this.#forget();
  }

  #send(type: SignalType, fields: Record<string, unknown>): void {
    const { chatId, callId, peerId } = this.#call;
    this.options.wsService.send({
      type,
      data: { chat_id: chatId, call_id: callId, to_user_id: peerId, ...fields },
    });
  }

  #setCall(call: PairCall): void {
    if (call.state !== this.#call.state) this.#watchRinging(call.state);
    this.#call = call;
    this.options.onStateChange(call.state);
  }

  #watchRinging(state: CallState): void {
    this.#stopRinging();
    const isRinging = state === "incoming" || state === "outgoing";
    this.#stopRinging = isRinging
      ? after(patience.ringMs, () => this.endCall("missed", state === "outgoing"))
      : () => {};
  }

  #forget(): void {
    this.#media = this.#newMedia();
    this.#peer = {};
    this.#isBroadcasting = false;
  }

  #finish(reason: string): void {
    const wasIdle = this.#call === NO_CALL;
    this.#link.reset();
    this.#connection?.close();
    this.#connection = null;
    this.#media.end();
    this.#forget();
    if (wasIdle) return;
    this.#setCall(NO_CALL);
    this.#emitMedia();
    this.options.onCallEnded(reason);
  }
}
