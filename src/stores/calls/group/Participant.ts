import { appLog } from "@/platform/log";
import type { OwnMedia } from "../capture/OwnMedia";
import { MediaLink } from "../link/MediaLink";
import { withTracks } from "../link/streams";
import type { IceServer } from "../quality";
import type { SignalData } from "../signals";

/** What the engine knows of one participant. */
export interface PeerMedia {
  video: boolean;
  muted: boolean;
  /** Takes video, as far as a description of theirs says. */
  canVideo: boolean;
  known: boolean;
  connected: boolean;
  screen?: boolean;
  obs?: boolean;
  rxScreen?: boolean;
  rxScreenAudio?: boolean;
  /** A phone app: it opens no screen channel by itself. */
  app?: boolean;
}

const UNKNOWN: PeerMedia = { video: false, muted: false, canVideo: false, known: false, connected: false };

export interface ParticipantEvents {
  send: (type: "webrtc_offer" | "webrtc_answer" | "webrtc_ice_candidate", fields: object) => void;
  /** Streams, flags or the state of the link. */
  changed: (what: "streams" | "screens" | "media") => void;
  connected: () => void;
  failed: () => void;
}

/** One other person in the call, and the link to them. What concerns their link happens one thing after another. */
export class Participant {
  media: PeerMedia = UNKNOWN;
  link: MediaLink;
  /** Picture and sound of their screen, as one. */
  screenStream: MediaStream | null = null;
  #queue: Promise<void> = Promise.resolve();
  #isGone = false;

  constructor(
    readonly id: string,
    private readonly iceServers: IceServer[],
    private readonly own: OwnMedia,
    private readonly events: ParticipantEvents,
    running?: MediaLink,
  ) {
    this.link = running ?? this.#newLink();
    if (running) running.events = this.#listeners(running);
  }

  patch(fields: Partial<PeerMedia>): void {
    this.media = { ...this.media, ...fields };
    this.events.changed("media");
  }

  close(): void {
    this.#isGone = true;
    this.link.close();
  }

  /** The first word between two; also a new one, when the old link has broken. */
  offer = (): Promise<void> =>
    this.#run("offer", async (link) => {
      if (!link.camera) link.openCameraChannel();
      this.events.send("webrtc_offer", { offer: await link.offer() });
    });

  /** They have answered, and the two sides look for a way. */
  get isConnecting(): boolean {
    const { signalingState, connectionState } = this.link.pc;
    return signalingState === "stable" && ["new", "connecting"].includes(connectionState);
  }

  renew(): Promise<void> {
    this.#replaceLink();
    return this.offer();
  }

  takeOffer = (offer: RTCSessionDescriptionInit): Promise<void> =>
    this.#run("answer", async () => {
      // they began anew, perhaps before this side has noticed that the old link is dead
      if (!this.link.isFrom(offer)) this.#replaceLink();
      const { link } = this;
      const answer = await link.answer(offer);
      if (link !== this.link) return;
      this.patch({ canVideo: link.canPeerVideo, known: true });
      if (this.own.screen) await link.showScreen(this.own.screen);
      this.events.send("webrtc_answer", { answer });
    });

  takeAnswer = (answer: RTCSessionDescriptionInit): Promise<void> =>
    this.#run("take answer", async (link) => {
      await link.takeAnswer(answer);
      this.patch({ canVideo: link.canPeerVideo, known: true });
    });

  /** In the queue: they belong to the description before them, which may bring a link of its own. */
  addCandidate = (candidate: RTCIceCandidateInit): Promise<void> =>
    this.#run("candidate", () => this.link.addCandidate(candidate).catch(() => {}));

  /** Their own word on what they give and take. */
  hear(flags: SignalData): void {
    this.patch({
      video: flags.video === true,
      screen: flags.screen === true,
      ...(typeof flags.audio === "boolean" && { muted: !flags.audio }),
      ...(typeof flags.obs === "boolean" && { obs: flags.obs }),
      ...(flags.rx_screen && { rxScreen: true }),
      ...(flags.rx_screen_audio && { rxScreenAudio: true }),
      ...(flags.app && { app: true }),
    });
    this.events.changed("screens");
  }

  /** Screens get their channels once somebody says that they can receive one; of two, one side alone opens them. */
  openScreenChannels = (isOurs: boolean): Promise<void> =>
    this.#run("screen channel", async (link) => {
      const { rxScreen, rxScreenAudio, app } = this.media;
      const isDue = (isOurs || app) && rxScreen && link.camera && !link.screen;
      if (!isDue || link.pc.signalingState !== "stable") return;
      link.openScreenChannels(rxScreenAudio === true);
      if (this.own.screen) await link.showScreen(this.own.screen);
      this.events.send("webrtc_offer", { offer: await link.offer() });
    });

  #run(name: string, act: (link: MediaLink) => Promise<void>): Promise<void> {
    const { link } = this;
    this.#queue = this.#queue.then(async () => {
      const isForAnyLink = name === "answer" || name === "candidate";
      if (this.#isGone || (link !== this.link && !isForAnyLink)) return;
      await act(this.link).catch((error) => {
        if (!this.#isGone) appLog.warn(`[GroupCall] ${name}: ${error}`);
      });
    });
    return this.#queue;
  }

  #replaceLink(): void {
    this.link.close();
    this.link = this.#newLink();
    this.screenStream = null;
    this.patch({ connected: false });
  }

  #newLink(): MediaLink {
    const link: MediaLink = new MediaLink(this.iceServers, this.own, this.id, {
      remote: () => {},
      screen: () => {},
      candidate: () => {},
      state: () => {},
    });
    link.events = this.#listeners(link);
    return link;
  }

  #listeners = (link: MediaLink): MediaLink["events"] => ({
    remote: () => this.events.changed("streams"),
    screen: () => {
      const tracks = [link.remoteScreen, link.remoteScreenAudio].flatMap((each) => each?.getTracks() ?? []);
      this.screenStream = withTracks(this.screenStream, tracks);
      this.events.changed("screens");
    },
    candidate: (candidate) => this.events.send("webrtc_ice_candidate", { candidate: candidate.toJSON() }),
    state: (state) => {
      if (state === "connected") {
        this.patch({ connected: true });
        this.events.connected();
      } else if (state === "failed" || state === "closed") {
        this.patch({ connected: false });
        this.events.failed();
      }
    },
    settled: () => this.events.changed("media"),
  });
}
