import { after } from "@/platform/cleanup";
import { storedDeviceId } from "@/platform/device";
import { translate } from "@/platform/i18n";
import { appLog } from "@/platform/log";
import { CallEngine, type EngineOptions } from "../link/CallEngine";
import type { CallDevices, CallLink } from "../link/CallLink";
import { UntilAnswered } from "../link/UntilAnswered";
import { patience } from "../patience";
import { type IncomingCallInfo, makeCallId, type SignalData, type SignalType } from "../signals";
import { LinkWatch } from "./LinkWatch";
import { type CallState, hearSignal, NO_CALL, type Order, type PairCall, ringing } from "./rules";

export interface PairOptions<Media> extends EngineOptions<Media> {
  onStateChange: (state: CallState) => void;
  onIncomingCall: (info: IncomingCallInfo) => void;
  onCallEnded: (reason: string) => void;
}

/** A running call on its way into the group engine: nothing of it stops. */
export interface RunningCall<Devices, Link> {
  callId: string;
  chatId: string;
  peerId: string;
  link: Link;
  devices: Devices;
  /** What the peer last said of their camera and their screen. */
  peer: SignalData;
}

/** Writes each step of a call to the browser's console. */
const tellStep = (sign: string, text: string): void => console.debug(`${sign} [CallService] ${text}`);

/**
 * Calls of two, which the page carries, or the phone's plugin. What a signal means is decided in `rules`, and carried
 * out here.
 */
export abstract class PairEngine<
  Devices extends CallDevices<Link>,
  Link extends CallLink,
  Media,
> extends CallEngine<Devices, Media> {
  protected link: Link | null = null;
  /** What the peer gives, in their own words. */
  protected peer: SignalData = {};
  protected readonly watch: LinkWatch;
  #call: PairCall = NO_CALL;
  #stopRinging = () => {};
  /** One description after another: the network may bring the same one twice. */
  #descriptions: Promise<void> = Promise.resolve();
  readonly #words = new UntilAnswered((word, fields) => this.send(word, fields));

  constructor(protected override readonly options: PairOptions<Media>) {
    super(options);
    this.watch = new LinkWatch({
      state: () => this.link?.state,
      isConnecting: () => this.link?.isConnecting === true,
      mayRestart: () => this.#call.isCaller,
      restart: () => void this.restart(),
      lost: () => this.finish("failed"),
    });
  }

  /** The link has broken, perhaps for a moment. */
  protected abstract lose(state: "disconnected" | "failed" | "closed"): void;
  /** Looks for another network path between the two, where the platform can. */
  protected async restart(): Promise<void> {}
  /** Something new came through the link. */
  protected hearLink(_what: "streams" | "screens" | "channels"): void {}

  getState = (): CallState => this.#call.state;
  getCurrentCallId = (): string | null => this.#call.callId;
  getPeerId = (): string | null => this.#call.peerId;
  toggleMute = (): boolean => this.devices.toggleMute();
  /** Also while the microphone is being opened for a call just taken: the caller hasn't heard of it yet. */
  isRinging = (): boolean =>
    this.#call.state === "incoming" || (this.#call.state === "connecting" && this.isPreparing());

  // --- beginning and ending

  async startOutgoingCall(peerId: string, chatId: string): Promise<void> {
    if (this.#call.state !== "idle" || !peerId) return;
    // the question for the microphone can stand for minutes: nobody rings before it is answered
    if (!(await this.prepare())) return;
    this.#setCall({ state: "outgoing", callId: makeCallId(), chatId, peerId, isCaller: true });
    const call = this.#call;
    const invite = () => this.send("call_invite", { call_type: "audio" });
    void this.sendFirst(invite, () => this.#call === call);
  }

  /** Announced by the server or the phone's own screen. */
  notifyIncomingCall(info: IncomingCallInfo): void {
    if (!info.callId || this.#call.callId === info.callId) return;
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
    if (!callId || !fromUserId) appLog.error("❌ [CallService.acceptIncomingCall] Неверные параметры"); // not shown
    if (call.state !== "incoming" || call.callId !== callId || call.peerId !== fromUserId) return;
    // set before the microphone opens: a second press must not take the call again
    this.#setCall({ ...call, state: "connecting" });
    if (!(await this.prepare())) return;
    this.watch.begin();
    const { screen, screenAudio } = this.devices.receives;
    this.#words.say("call_accept", {
      device_id: storedDeviceId(),
      ...(screen && { screen: true }),
      ...(screen && screenAudio && { screen_audio: true }),
    });
  }

  rejectIncomingCall(callId: string, fromUserId: string): void {
    if (this.#call.callId === callId && this.#call.peerId === fromUserId) this.endCall("rejected");
  }

  /** Declines a call that still rings. */
  endCall(status = "ended", notify = true): void {
    if (notify && this.#call.callId) {
      if (this.isRinging()) this.send("call_reject", { device_id: storedDeviceId() });
      else this.send("call_end", { status });
    }
    this.finish(status);
  }

  dispose(): void {
    this.endCall("ended", false);
  }

  /** Calls more people in: the server then makes it a group's call. */
  addParticipants(userIds: readonly string[]): void {
    const { callId, chatId } = this.#call;
    if (!callId) return;
    const data = { chat_id: chatId, call_id: callId, user_ids: userIds };
    this.options.wsService.send({ type: "call_add", data });
  }

  /** Hands the running call over and is free; nobody hears of an end. Null without a connection. */
  detach(): RunningCall<Devices, Link> | null {
    const { callId, chatId, peerId } = this.#call;
    const { link, devices, peer } = this;
    if (!link || !callId || !peerId) return null;
    this.#letGo();
    this.#setCall(NO_CALL);
    return { callId, chatId, peerId, link, devices, peer };
  }

  // --- what the server passes on

  /** Never fails: what can't be carried out is logged, and ends the call where it must. */
  handleSignal(type: SignalType, data: SignalData): void {
    const [call, ...orders] = hearSignal(this.#call, { type, data }, this.options.userId);
    if (orders.length > 0) tellStep("📥", type);
    else tellStep("⏭️", `${type}: nothing to do while ${call.state}`);
    if (call !== this.#call) this.#setCall(call);
    for (const order of orders) void this.#carryOut(order);
  }

  async #carryOut(order: Order): Promise<void> {
    switch (order.do) {
      case "finish":
        return this.finish(order.reason);
      case "connect": {
        const { receives } = this.devices;
        const screen = order.screen && receives.screen;
        const screenAudio = screen && order.screenAudio && receives.screenAudio;
        this.watch.begin();
        return this.#setUp("createAndSendOffer", "Не удалось установить ответ звонка", (link) =>
          link.offer({ screen, screenAudio }),
        );
      }
      case "answer":
        this.#words.end();
        return this.#setUp("handleOffer", "Не удалось обработать входящий звонок", (link) =>
          link.answer(order.offer),
        );
      case "take-answer":
        if (!this.link) return;
        this.#words.end();
        return this.#setUp("handleAnswer", "Не удалось установить ответ звонка", (link) =>
          link.takeAnswer(order.answer),
        );
      case "add-candidate":
        return this.#addCandidate(order.candidate);
      case "show-peer":
        this.peer = order.flags;
        this.emitMedia();
    }
  }

  async #addCandidate(candidate: RTCIceCandidateInit): Promise<void> {
    const { link } = this;
    await link?.addCandidate(candidate).catch((error) => {
      if (this.link !== link) return;
      appLog.error(`❌ [CallService.handleIceCandidate] Ошибка: ${error}`);
      this.options.onError(translate("Не удалось добавить ICE-кандидат"));
    });
  }

  /** A call that can't be set up ends, on both sides. */
  #setUp(name: string, text: string, act: (link: Link) => Promise<void>): Promise<void> {
    const { devices } = this;
    const isWanted = () => !devices.isOver && devices === this.devices;
    const run = async () => {
      if (!isWanted()) return;
      try {
        await act(this.link ?? this.#connect(name));
        if (!isWanted()) return;
        if (this.link?.isPeerKnown && !this.link.canPeerVideo && devices.isCameraOn) devices.closeCamera();
        this.emitMedia();
      } catch (error) {
        if (!isWanted()) return;
        appLog.error(`❌ [CallService.${name}] Ошибка: ${error}`);
        this.options.onError(translate(text));
        this.endCall("failed");
      }
    };
    this.#descriptions = this.#descriptions.then(run);
    return this.#descriptions;
  }

  #connect(name: string): Link {
    try {
      this.link = this.devices.link(this.#call.peerId ?? "", {
        say: this.#words.say,
        changed: (what) => {
          tellStep("🎧", what);
          this.hearLink(what);
        },
        state: (state) => this.#follow(state),
      });
      tellStep("🔗", "new connection");
      return this.link;
    } catch (error) {
      // one address among the ICE servers that the browser can't use makes the constructor fail
      appLog.error(`❌ [CallService.${name}] Не удалось создать PeerConnection`); // not shown
      throw error;
    }
  }

  #follow(state: RTCPeerConnectionState): void {
    if (state === "connected") {
      this.watch.end();
      this.#setCall({ ...this.#call, state: "active" });
      this.sendMedia();
    } else if (state === "failed" || state === "disconnected" || state === "closed") {
      this.doubtSocket();
      this.lose(state);
    }
  }

  // --- what is told

  sendMedia(): void {
    if (this.#call.callId) this.send("webrtc_media", this.ownFlags());
  }

  protected send(type: SignalType, fields: Record<string, unknown>): void {
    const { chatId, callId, peerId } = this.#call;
    tellStep("📤", type);
    this.options.wsService.send({
      type,
      data: { chat_id: chatId, call_id: callId, to_user_id: peerId, ...fields },
    });
  }

  // --- the call itself

  /** The caller isn't told: another device of the user may still answer. */
  protected fail(): void {
    this.finish("failed");
  }

  /** Somebody else calls: an own call that still waits for the microphone isn't made, and theirs rings. */
  giveUpAttempt(): void {
    if (!this.isAttempting()) return;
    this.devices.end();
    this.#letGo();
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

  /** New devices and empty fields: nothing that arrives late may reach the next call. */
  #letGo(): void {
    this.watch.end();
    this.#words.end();
    this.link = null;
    this.use(this.newDevices());
    this.peer = {};
  }

  protected finish(reason: string): void {
    const wasIdle = this.#call === NO_CALL;
    const { link, devices } = this;
    this.#letGo();
    link?.close();
    devices.end();
    if (wasIdle) return;
    this.#setCall(NO_CALL);
    this.emitMedia();
    this.options.onCallEnded(reason);
  }
}
