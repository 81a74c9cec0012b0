import { after, Cleanup } from "@/platform/cleanup";
import { translate } from "@/platform/i18n";
import { appLog } from "@/platform/log";
import { onMicSettings } from "@/stores/recorder";
import { autotuneOutput } from "../autotune";
import { screenShareSupported, storedDeviceId } from "../capture";
import { CallIsOver, OwnMedia } from "../capture/OwnMedia";
import type { CallState, DetachedCall } from "../pair";
import { patience } from "../patience";
import { type CallQuality, CallQualityMeter, type IceServer } from "../quality";
import {
  type IncomingCallInfo,
  makeCallId,
  type SignalData,
  type SignalSink,
  type SignalType,
} from "../signals";
import { type AudioLevels, readLevels } from "./levels";
import { Participant, type PeerMedia } from "./Participant";

export type GroupState = Exclude<CallState, "connecting">;

export interface PeerStream {
  peerId: string;
  stream: MediaStream;
}

/** What the call's screen shows of a group's call. */
export interface GroupCallMedia {
  localVideo: MediaStream | null;
  localOn: boolean;
  front: boolean;
  canFlip: boolean;
  peers: Record<string, PeerMedia>;
  screenOn: boolean;
  screenAudioOn: boolean;
  canScreen: boolean;
  /** Nobody here can receive one. */
  screenUnavailable: boolean;
  micMissing: boolean;
  micMissingReason?: string;
}

export interface GroupCallOptions {
  wsService: SignalSink;
  userId: string;
  /** Refilled in place when better ones are known. */
  iceServers: IceServer[];
  onStateChange: (state: GroupState) => void;
  onIncoming: (info: IncomingCallInfo) => void;
  /** Everybody else who takes part. */
  onPeers: (userIds: string[]) => void;
  onStreams: (streams: PeerStream[]) => void;
  onScreens: (streams: PeerStream[]) => void;
  onMedia: (media: GroupCallMedia) => void;
  onError: (text: string) => void;
}

/** So long after a link has broken it is made anew, while its person is still there. */
const RENEW_AFTER_MS = [1000, 5000, 15_000];

/** Calls of many: everybody has a link to everybody, and of two the lower id speaks first. */
export class GroupCall {
  #state: GroupState = "idle";
  #callId: string | null = null;
  #chatId: string | null = null;
  /** Everybody else, as the server last said. */
  #roster: readonly string[] = [];
  readonly #people = new Map<string, Participant>();
  readonly #renewals = new Map<string, Cleanup>();
  #media: OwnMedia;
  /** Somebody else has been in the call. */
  #hadCompany = false;
  #isPreparing = false;
  #isBroadcasting = false;
  #stopRinging = () => {};
  /** Runs while there is no link to anybody. */
  #stopWaiting: (() => void) | null = null;
  readonly #quality = new CallQualityMeter();
  readonly #stopFollowing: () => void;

  constructor(private readonly options: GroupCallOptions) {
    this.#media = this.#newMedia();
    this.#stopFollowing = onMicSettings(() => void this.#media.applyMicSettings().catch(() => {}));
  }

  getState = (): GroupState => this.#state;
  getCallId = (): string | null => this.#callId;
  getPeers = (): string[] => [...this.#people.keys()];
  getLocalStream = (): MediaStream | null => this.#media.voice;
  getScreenStream = (): MediaStream | null => this.#media.screen;
  isMuted = (): boolean => this.#media.isMuted();

  getMedia(): GroupCallMedia {
    const media = this.#media;
    const people = [...this.#people.values()];
    const isSupported = screenShareSupported();
    const canAnybodySee = people.some((person) => person.media.rxScreen);
    return {
      localVideo: media.camera,
      localOn: media.camera !== null,
      front: media.front,
      canFlip: media.canFlip,
      peers: Object.fromEntries(people.map((person) => [person.id, person.media])),
      screenOn: media.screen !== null,
      screenAudioOn:
        Boolean(media.screen?.getAudioTracks().length) && people.some(({ link }) => link.screenAudio),
      canScreen: isSupported && canAnybodySee,
      screenUnavailable:
        isSupported &&
        people.length > 0 &&
        !canAnybodySee &&
        people.every((person) => person.media.connected),
      micMissing: media.micMissing,
      micMissingReason: media.micMissingReason,
    };
  }

  // --- beginning and ending

  async start(chatId: string): Promise<void> {
    if (this.#state !== "idle" || !(await this.#prepare("idle"))) return;
    this.#callId = makeCallId();
    this.#chatId = chatId;
    this.#setState("outgoing");
    this.#send("call_invite", { call_type: "audio" });
  }

  notifyIncoming(info: IncomingCallInfo): void {
    if (this.#state !== "idle") return;
    this.giveUpAttempt();
    this.#callId = info.callId;
    this.#chatId = info.chatId;
    this.#setState("incoming");
    this.options.onIncoming(info);
  }

  /** An own call waits for the microphone, and nobody has heard of it yet. */
  isAttempting = (): boolean => this.#isPreparing && this.#state === "idle";

  /** Somebody calls meanwhile: the own call isn't made. */
  giveUpAttempt(): void {
    if (this.isAttempting()) this.#cleanUp();
  }

  async accept(): Promise<void> {
    if (this.#state !== "incoming" || !(await this.#prepare("incoming"))) return;
    // a list without anybody then says that the call was over
    this.#hadCompany = true;
    this.#setState("active");
    this.#send("call_accept", { device_id: storedDeviceId() });
  }

  reject(): void {
    if (!this.#callId) return;
    this.#send("call_reject", { device_id: storedDeviceId() });
    this.#cleanUp();
  }

  /** Taken on another device. */
  dismissIncoming(): void {
    if (this.#state === "incoming") this.#cleanUp();
  }

  leave(): void {
    if (this.#callId) this.#send("call_end");
    this.#cleanUp();
  }

  dispose(): void {
    this.#stopFollowing();
    this.leave();
  }

  /** Goes on with a call of two as it is: nobody hears a gap. */
  adopt({ callId, chatId, peerId, connection, media, remoteVideo, broadcasting }: DetachedCall): void {
    this.#isBroadcasting = broadcasting.own;
    this.#callId = callId;
    this.#chatId = chatId;
    this.#media = media;
    media.user = this.#mediaUser;
    const person = this.#add(peerId, connection);
    person.patch({
      video: remoteVideo,
      canVideo: connection.canPeerVideo,
      known: connection.isPeerKnown,
      connected: true,
      obs: broadcasting.peer,
    });
    this.#setState("active");
    this.#tellPeers();
    this.#emitStreams();
    // they don't know yet what this engine can receive, and who is muted here
    this.#sendMediaTo(peerId);
  }

  addParticipants(userIds: readonly string[]): void {
    if (this.#callId && userIds.length > 0) this.#send("call_add", { user_ids: userIds });
  }

  // --- what the server passes on

  handleSignal(type: SignalType, data: SignalData): void {
    if (!this.#callId || (data.call_id && data.call_id !== this.#callId)) return;
    if (this.#state === "incoming" && type.startsWith("webrtc_")) return;
    if (type === "call_peers") this.#meet(data.peers ?? []);
    const sender = data.from_user_id;
    if (!sender || sender === this.options.userId) return;
    switch (type) {
      case "webrtc_offer":
        // a newcomer's first word can overtake the server's
        if (data.offer) void this.#person(sender).takeOffer(data.offer);
        if (this.#state === "outgoing") this.#setState("active");
        break;
      case "webrtc_answer":
        if (data.answer) void this.#people.get(sender)?.takeAnswer(data.answer);
        break;
      case "webrtc_ice_candidate":
        if (data.candidate) this.#people.get(sender)?.addCandidate(data.candidate);
        break;
      case "webrtc_media":
        this.#hearMedia(sender, data);
        break;
      case "call_end":
      case "call_reject":
        this.#roster = this.#roster.filter((id) => id !== sender);
        this.#drop(sender);
        this.#tellPeers();
        this.#endIfLeftAlone();
    }
  }

  #meet(peers: readonly string[]): void {
    this.#roster = peers.filter((id) => id !== this.options.userId);
    for (const id of this.getPeers()) if (!this.#roster.includes(id)) this.#drop(id);
    if (this.#state === "outgoing" && this.#roster.length > 0) this.#setState("active");
    for (const id of this.#roster) {
      if (!this.#people.has(id) && this.#speaksFirstTo(id)) void this.#person(id).offer();
    }
    this.#tellPeers();
    this.#endIfLeftAlone();
  }

  /** Nobody can come back into a call by themselves. */
  #endIfLeftAlone(): void {
    const isAlone = this.#roster.length === 0 && this.#people.size === 0;
    if (isAlone && this.#hadCompany && this.#state === "active") this.leave();
  }

  /** The server's word that all have left may be lost: a call without any link ends after a while. */
  #watchCompany(): void {
    const people = [...this.#people.values()];
    if (this.#state === "active" && !people.some(({ media }) => media.connected)) {
      this.#stopWaiting ??= after(patience.aloneMs, () => this.leave());
      return;
    }
    this.#stopWaiting?.();
    this.#stopWaiting = null;
  }

  #hearMedia(sender: string, flags: SignalData): void {
    const person = this.#people.get(sender);
    if (!person) return;
    const isFirst = flags.rx_screen === true && !person.media.rxScreen;
    person.hear(flags);
    if (!isFirst) return;
    // they may have come to this engine later than this side's own word
    this.#sendMediaTo(sender);
    void person.openScreenChannels(this.#speaksFirstTo(sender));
  }

  /** By the characters' order: "10" comes before "9". */
  #speaksFirstTo = (id: string): boolean => this.options.userId < id;

  // --- people

  #person = (id: string): Participant => this.#people.get(id) ?? this.#add(id);

  #add(id: string, running?: DetachedCall["connection"]): Participant {
    const person: Participant = new Participant(
      id,
      this.options.iceServers,
      this.#media,
      {
        send: (type, fields) => this.#send(type, { to_user_id: id, ...fields }),
        changed: (what) => {
          if (this.#people.get(id) !== person) return;
          if (what === "streams") this.#emitStreams();
          else if (what === "screens") this.#emitScreens();
          else {
            this.#emitMedia();
            if (person.media.rxScreen) void person.openScreenChannels(this.#speaksFirstTo(id));
          }
        },
        connected: () => {
          this.#stopRenewing(id);
          this.#watchCompany();
          this.#sendMediaTo(id);
        },
        failed: () => this.#renew(person),
      },
      running,
    );
    this.#people.set(id, person);
    this.#hadCompany = true;
    this.#tellPeers();
    return person;
  }

  #renew(person: Participant): void {
    const { id } = person;
    if (!this.#roster.includes(id)) {
      // their last word came after they had left
      this.#drop(id);
      this.#tellPeers();
      this.#endIfLeftAlone();
      return;
    }
    this.#emitStreams();
    this.#watchCompany();
    if (this.#renewals.has(id) || !this.#speaksFirstTo(id)) return;
    const tries = new Cleanup();
    this.#renewals.set(id, tries);
    const renew = () => {
      // an offer may be lost as well, and an answered one gets its time
      if (!person.isConnecting) void person.renew();
    };
    for (const wait of RENEW_AFTER_MS) tries.add(after(wait, renew));
    tries.add(after(RENEW_AFTER_MS.at(-1)!, () => this.#renewals.delete(id)));
  }

  #stopRenewing(id: string): void {
    this.#renewals.get(id)?.run();
    this.#renewals.delete(id);
  }

  #drop(id: string): void {
    const person = this.#people.get(id);
    if (!person) return;
    this.#people.delete(id);
    this.#stopRenewing(id);
    person.close();
    this.#watchCompany();
    this.#emitScreens();
    this.#emitStreams();
    this.#emitMedia();
  }

  // --- own media

  toggleMute(): boolean {
    const isMuted = this.#media.toggleMute();
    this.broadcastMedia();
    return isMuted;
  }

  async setVideo(isOn: boolean): Promise<void> {
    const media = this.#media;
    if (this.#state === "idle") return; // the press came as the call ended
    if (isOn) await media.openCamera();
    else media.closeCamera();
    await this.#showCamera(media.cameraTrack());
    this.#tellMedia();
  }

  async flipCamera(): Promise<void> {
    await this.#media.flipCamera(this.#showCamera);
    this.#emitMedia();
  }

  async setScreen(isOn: boolean): Promise<void> {
    const media = this.#media;
    if (this.#state === "idle" || isOn === (media.screen !== null)) return;
    if (isOn) await media.openScreen(() => void this.setScreen(false));
    else media.closeScreen();
    await this.#forAll(({ link }) => link.showScreen(media.screen));
    this.#tellMedia();
  }

  setBroadcasting(isOn: boolean): void {
    if (isOn === this.#isBroadcasting) return;
    this.#isBroadcasting = isOn;
    this.broadcastMedia();
  }

  setAutotune = (isOn: boolean): Promise<void> => this.#media.setAutotune(isOn);

  sampleQuality = async (): Promise<CallQuality | null> => {
    if (this.#state !== "active") return null;
    const isUp = ({ connectionState, iceConnectionState }: RTCPeerConnection) =>
      connectionState === "connected" || iceConnectionState === "disconnected";
    return this.#quality.sample(this.#connections().filter(isUp));
  };

  getAudioLevels = (): Promise<AudioLevels> => {
    const [track] = this.#media.voice?.getAudioTracks() ?? [];
    return readLevels([...this.#people.values()], track && !this.isMuted() ? autotuneOutput(track) : null);
  };

  /** Also whenever the socket opens anew, so that the server knows who is still there. */
  broadcastMedia(): void {
    for (const id of this.getPeers()) this.#sendMediaTo(id);
  }

  #sendMediaTo(id: string): void {
    const { camera, screen } = this.#media;
    if (!this.#callId) return;
    this.#send("webrtc_media", {
      to_user_id: id,
      video: camera !== null,
      audio: !this.isMuted(),
      obs: this.#isBroadcasting,
      screen: screen !== null,
      rx_screen: true,
      rx_screen_audio: true,
    });
  }

  #tellMedia(): void {
    this.broadcastMedia();
    this.#emitMedia();
  }

  #showCamera = (track: MediaStreamTrack | null): Promise<void> =>
    this.#forAll(({ link }) => link.showCamera(track));

  async #forAll(act: (person: Participant) => Promise<unknown>): Promise<void> {
    await Promise.all([...this.#people.values()].map((person) => act(person).catch(() => {})));
  }

  #connections = (): RTCPeerConnection[] => [...this.#people.values()].map(({ link }) => link.pc);

  readonly #mediaUser = { connections: () => this.#connections(), changed: () => this.#emitMedia() };

  #newMedia = (): OwnMedia => new OwnMedia(this.#mediaUser);

  /** Opens the microphone; false when the call is another one, or over, by the time it is there. */
  async #prepare(expected: GroupState): Promise<boolean> {
    const media = this.#media;
    if (this.#isPreparing) return false;
    this.#isPreparing = true;
    try {
      await media.openVoice();
      return media === this.#media && this.#state === expected;
    } catch (error) {
      if (error instanceof CallIsOver || media !== this.#media) return false;
      appLog.error(`❌ [GroupCall] Ошибка при звонке: ${error}`);
      this.options.onError(translate("Не удалось получить доступ к микрофону"));
      this.leave();
      return false;
    } finally {
      if (media === this.#media) this.#isPreparing = false;
    }
  }

  // --- telling

  #send(type: SignalType, fields: Record<string, unknown> = {}): void {
    this.options.wsService.send({
      type,
      data: { chat_id: this.#chatId, call_id: this.#callId, ...fields },
    });
  }

  #setState(state: GroupState): void {
    this.#state = state;
    this.#stopRinging();
    this.#stopRinging =
      state === "incoming" ? after(patience.ringMs, () => this.dismissIncoming()) : () => {};
    this.#watchCompany();
    this.options.onStateChange(state);
  }

  /** Whoever has a link is shown, too: they hear everything. */
  #tellPeers = (): void => this.options.onPeers([...new Set([...this.#roster, ...this.#people.keys()])]);

  #emitMedia = (): void => this.options.onMedia(this.getMedia());

  #emitStreams(): void {
    const people = [...this.#people.values()];
    this.options.onStreams(
      people.flatMap(({ id, link }) =>
        link.remoteStream ? [{ peerId: id, stream: link.remoteStream }] : [],
      ),
    );
  }

  #emitScreens(): void {
    const people = [...this.#people.values()].filter(({ media }) => media.screen);
    this.options.onScreens(
      people.flatMap(({ id, screenStream }) => (screenStream ? [{ peerId: id, stream: screenStream }] : [])),
    );
  }

  #cleanUp(): void {
    const people = [...this.#people.values()];
    this.#people.clear();
    this.#roster = [];
    for (const person of people) {
      this.#stopRenewing(person.id);
      person.close();
    }
    this.#media.end();
    this.#media = this.#newMedia();
    this.#hadCompany = false;
    this.#isPreparing = false;
    this.#isBroadcasting = false;
    this.#callId = null;
    this.#chatId = null;
    this.#emitStreams();
    this.#emitScreens();
    this.#tellPeers();
    this.#emitMedia();
    this.#setState("idle");
  }
}
