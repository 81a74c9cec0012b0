import { after, Cleanup } from "@/platform/cleanup";
import { storedDeviceId } from "@/platform/device";
import { CallEngine, type EngineOptions } from "../link/CallEngine";
import type { CallDevices, CallLink } from "../link/CallLink";
import type { RunningCall } from "../pair";
import { patience } from "../patience";
import { type IncomingCallInfo, makeCallId, type SignalData, type SignalType } from "../signals";
import type { AudioLevels } from "./levels";
import { Participant, type PeerMedia } from "./Participant";
import {
  type GroupOrder,
  type GroupState,
  type GroupTalk,
  hearGroupSignal,
  isLeftAlone,
  NO_TALK,
  speaksFirst,
} from "./rules";

export interface GroupOptions<Media> extends EngineOptions<Media> {
  onStateChange: (state: GroupState) => void;
  onIncoming: (info: IncomingCallInfo) => void;
  /** Everybody else who takes part. */
  onPeers: (userIds: string[]) => void;
}

/** When a broken link is made anew, as long as its person is still in the call. */
const RENEW_AFTER_MS = [1000, 5000, 15_000];

/**
 * Calls of many, which the page carries, or the phone's plugin: everybody has a link to everybody, and of two people
 * the one with the lower id makes the offer. What a signal means is decided in `rules`.
 */
export abstract class GroupEngine<
  Devices extends CallDevices<Link>,
  Link extends CallLink,
  Media,
> extends CallEngine<Devices, Media> {
  protected readonly people = new Map<string, Participant<Link>>();
  #talk: GroupTalk = NO_TALK;
  readonly #renewals = new Map<string, Cleanup>();
  #stopRinging = () => {};
  /** Ends a call in which there has been no link to anybody for too long. */
  #waiting: Cleanup | null = null;

  constructor(protected override readonly options: GroupOptions<Media>) {
    super(options);
  }

  /** Somebody's voice, camera or screen has changed. */
  protected hearLinks(_what: "streams" | "screens"): void {}
  abstract getAudioLevels(): Promise<AudioLevels>;

  getState = (): GroupState => this.#talk.state;
  getCallId = (): string | null => this.#talk.callId;
  getPeers = (): string[] => [...this.people.keys()];

  protected peerMedia = (): Record<string, PeerMedia> =>
    Object.fromEntries([...this.people.values()].map((person) => [person.id, person.media]));

  // --- beginning and ending

  async start(chatId: string): Promise<void> {
    if (this.#talk.state !== "idle" || !(await this.prepare())) return;
    this.#setTalk({ ...NO_TALK, state: "outgoing", callId: makeCallId(), chatId });
    this.#sendFirst("call_invite", { call_type: "audio" });
  }

  notifyIncoming(info: IncomingCallInfo): void {
    if (this.#talk.state !== "idle") return;
    this.giveUpAttempt();
    this.#setTalk({ ...NO_TALK, state: "incoming", callId: info.callId, chatId: info.chatId });
    this.options.onIncoming(info);
  }

  /** Somebody else calls: an own call that still waits for the microphone isn't made. */
  giveUpAttempt(): void {
    if (this.isAttempting()) this.#cleanUp();
  }

  async accept(): Promise<void> {
    if (this.#talk.state !== "incoming" || this.isPreparing()) return;
    // starts the ringing's time anew: the question for the microphone may stand for long
    this.#setTalk(this.#talk);
    if (!(await this.prepare())) return;
    // with `hadCompany` an empty list of people ends the call: it was over before it was taken
    this.#setTalk({ ...this.#talk, state: "active", hadCompany: true });
    this.#sendFirst("call_accept", { device_id: storedDeviceId() });
  }

  reject(): void {
    if (!this.#talk.callId) return;
    this.#send("call_reject", { device_id: storedDeviceId() });
    this.#cleanUp();
  }

  /**
   * Taken on another device, or it has rung for long enough. Not while the microphone is opened for a call that was
   * just taken here: the server then says whether that is over.
   */
  dismissIncoming(): void {
    if (!this.isPreparing()) this.#endRinging();
  }

  #endRinging(): void {
    if (this.#talk.state === "incoming") this.#cleanUp();
  }

  leave(): void {
    if (this.#talk.callId) this.#send("call_end");
    this.#cleanUp();
  }

  /** Ends a ring without declining it: the user's other devices go on ringing. */
  dispose(): void {
    this.#endRinging();
    this.leave();
  }

  /** Goes on with a call of two as it is: nobody hears a gap. */
  adopt({ callId, chatId, peerId, link, devices, peer }: RunningCall<Devices, Link>): void {
    this.use(devices);
    this.#talk = { ...NO_TALK, state: "active", callId, chatId, hadCompany: true };
    this.#add(peerId, link).patch({
      video: peer.video === true,
      screen: peer.screen === true,
      obs: peer.obs === true,
      canVideo: link.canPeerVideo,
      known: link.isPeerKnown,
      connected: true,
    });
    this.#setTalk(this.#talk);
    this.#tellPeers();
    this.hearLinks("streams");
    // the other side doesn't know yet what this engine can receive, nor whether this side is muted
    this.#sendMediaTo(peerId);
  }

  addParticipants(userIds: readonly string[]): void {
    if (this.#talk.callId && userIds.length > 0) this.#send("call_add", { user_ids: userIds });
  }

  // --- what the server passes on

  handleSignal(type: SignalType, data: SignalData): void {
    const view = { userId: this.options.userId, linked: this.getPeers() };
    const [talk, ...orders] = hearGroupSignal(this.#talk, { type, data }, view);
    if (talk === this.#talk && orders.length === 0) return;
    if (talk === NO_TALK) {
      this.#cleanUp();
      return;
    }
    const before = this.#talk;
    this.#talk = talk;
    for (const order of orders) this.#carryOut(order);
    if (talk === before) return;
    if (talk.state !== before.state) this.#setTalk(talk);
    this.#tellPeers();
    this.#endIfLeftAlone();
  }

  #carryOut(order: GroupOrder): void {
    const { id } = order;
    switch (order.do) {
      case "offer":
        void this.#person(id).offer();
        break;
      case "drop":
        this.#drop(id);
        break;
      case "answer":
        void this.#person(id).takeOffer(order.offer);
        break;
      case "take-answer":
        void this.people.get(id)?.takeAnswer(order.answer);
        break;
      case "add-candidate":
        void this.people.get(id)?.addCandidate(order.candidate);
        break;
      case "show-peer":
        this.#hearMedia(this.people.get(id)!, order.flags);
    }
  }

  #hearMedia(person: Participant<Link>, flags: SignalData): void {
    const isFirst = flags.rx_screen === true && !person.media.rxScreen;
    person.hear(flags);
    if (!isFirst) return;
    // said again: the other side may have come to its group engine after our first message, and missed it
    this.#sendMediaTo(person.id);
    void person.openScreenChannels(this.#speaksFirstTo(person.id));
  }

  #endIfLeftAlone(): void {
    if (isLeftAlone(this.#talk, this.getPeers())) this.leave();
  }

  /** The server's word that all have left may be lost: a call without any link ends after a while. */
  #watchCompany(): void {
    const people = [...this.people.values()];
    if (this.#talk.state !== "active" || people.some(({ link }) => link.state === "connected")) {
      this.#waiting?.run();
      this.#waiting = null;
    } else if (!this.#waiting) {
      this.doubtSocket();
      const waiting = new Cleanup();
      this.#waiting = waiting;
      waiting.add(after(patience.aloneMs, () => this.leave()));
      const { wsService } = this.options;
      void wsService.waitOpen(patience.cutOffMs).then(() => {
        if (this.#waiting === waiting && !wsService.isConnected()) this.leave();
      });
    }
  }

  #speaksFirstTo = (id: string): boolean => speaksFirst(this.options.userId, id);

  // --- people

  #person = (id: string): Participant<Link> => this.people.get(id) ?? this.#add(id);

  #add(id: string, running?: Link): Participant<Link> {
    const person: Participant<Link> = new Participant<Link>(
      id,
      (events) => this.devices.link(id, events),
      {
        say: (word, fields) => this.#send(word, { to_user_id: id, ...fields }),
        changed: (what) => {
          if (this.people.get(id) !== person) return;
          if (what === "streams" || what === "screens") {
            this.hearLinks(what);
            return;
          }
          this.#watchCompany();
          if (what === "media") this.emitMedia();
          if (person.media.rxScreen) void person.openScreenChannels(this.#speaksFirstTo(id));
        },
        connected: () => {
          this.#stopRenewing(id);
          this.#sendMediaTo(id);
        },
        failed: () => this.#renew(person),
        stuck: () => {
          if (this.#speaksFirstTo(id)) void person.renew();
        },
      },
      running,
    );
    this.people.set(id, person);
    this.#tellPeers();
    return person;
  }

  #renew(person: Participant<Link>): void {
    const { id } = person;
    if (!this.#talk.roster.includes(id)) {
      // the server no longer names them: they have left, and the link needn't be made anew
      this.#drop(id);
      this.#tellPeers();
      this.#endIfLeftAlone();
      return;
    }
    this.hearLinks("streams");
    this.#watchCompany();
    if (this.#renewals.has(id) || !this.#speaksFirstTo(id)) return;
    const tries = new Cleanup();
    this.#renewals.set(id, tries);
    const renew = () => {
      // the offer before may have been lost; an answered one is still connecting and gets its time
      if (!person.link.isConnecting) void person.renew();
    };
    for (const wait of RENEW_AFTER_MS) tries.add(after(wait, renew));
    tries.add(after(RENEW_AFTER_MS.at(-1)!, () => this.#renewals.delete(id)));
  }

  #stopRenewing(id: string): void {
    this.#renewals.get(id)?.run();
    this.#renewals.delete(id);
  }

  #drop(id: string): void {
    const person = this.people.get(id);
    if (!person) return;
    this.people.delete(id);
    this.#stopRenewing(id);
    person.close();
    this.#watchCompany();
    this.hearLinks("screens");
    this.hearLinks("streams");
    this.emitMedia();
  }

  // --- what is told

  toggleMute(): boolean {
    const isMuted = this.devices.toggleMute();
    this.sendMedia();
    return isMuted;
  }

  sendMedia(): void {
    const peers = this.getPeers();
    // also without peers: the server gives away the place of a client that says nothing
    for (const id of peers.length > 0 ? peers : [undefined]) this.#sendMediaTo(id);
  }

  /** Tells only the server that this client is still in the call. */
  keepPlace = (): void => this.#sendMediaTo();

  #sendMediaTo(id?: string): void {
    if (!this.#talk.callId) return;
    this.#send("webrtc_media", { to_user_id: id, audio: !this.isMuted(), ...this.ownFlags() });
  }

  /** Also those whom the server doesn't name any more but who still have a link: they hear everything. */
  #tellPeers = (): void => this.options.onPeers([...new Set([...this.#talk.roster, ...this.people.keys()])]);

  #send(type: SignalType, fields: Record<string, unknown> = {}): void {
    const { chatId, callId } = this.#talk;
    this.options.wsService.send({ type, data: { chat_id: chatId, call_id: callId, ...fields } });
  }

  /** The server answers with the list of people, which changes the talk. */
  #sendFirst(type: SignalType, fields: Record<string, unknown>): void {
    const talk = this.#talk;
    void this.sendFirst(
      () => this.#send(type, fields),
      () => this.#talk === talk,
    );
  }

  // --- the call itself

  protected fail(): void {
    this.leave();
  }

  #setTalk(talk: GroupTalk): void {
    this.#talk = talk;
    this.#stopRinging();
    const { state } = talk;
    const giveUp = () => (state === "incoming" ? this.#endRinging() : this.leave());
    const isRinging = state === "incoming" || state === "outgoing";
    this.#stopRinging = isRinging ? after(patience.ringMs, giveUp) : () => {};
    this.#watchCompany();
    this.options.onStateChange(talk.state);
  }

  #cleanUp(): void {
    const people = [...this.people.values()];
    const { devices } = this;
    this.people.clear();
    this.#talk = NO_TALK;
    for (const person of people) {
      this.#stopRenewing(person.id);
      person.close();
    }
    devices.end();
    this.use(this.newDevices());
    this.hearLinks("streams");
    this.hearLinks("screens");
    this.#tellPeers();
    this.emitMedia();
    this.#setTalk(NO_TALK);
  }
}
