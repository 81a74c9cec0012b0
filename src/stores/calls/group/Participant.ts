import { after } from "@/platform/cleanup";
import { appLog } from "@/platform/log";
import type { CallLink, LinkEvents } from "../link/CallLink";
import { UntilAnswered } from "../link/UntilAnswered";
import { patience } from "../patience";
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

interface ParticipantEvents extends Pick<LinkEvents, "say"> {
  /** Streams, flags, or the link itself, of which nothing is shown. */
  changed: (what: "streams" | "screens" | "media" | "link") => void;
  connected: () => void;
  failed: () => void;
  /** The link neither connects nor fails: its first signals got lost. */
  stuck: () => void;
}

/** One other person in the call, and the link to them. What concerns their link happens one thing after another. */
export class Participant<Link extends CallLink> {
  media: PeerMedia = UNKNOWN;
  link: Link;
  #queue: Promise<void> = Promise.resolve();
  #isGone = false;
  #stopWaiting = () => {};
  readonly #words: UntilAnswered;

  constructor(
    readonly id: string,
    private readonly newLink: (events: LinkEvents) => Link,
    private readonly events: ParticipantEvents,
    running?: Link,
  ) {
    this.#words = new UntilAnswered(events.say);
    this.link = running ?? newLink(this.#listeners);
    if (running) running.events = this.#listeners;
    else this.#awaitLink();
  }

  #awaitLink(): void {
    this.#stopWaiting();
    this.#stopWaiting = after(patience.linkMs, this.events.stuck);
  }

  patch(fields: Partial<PeerMedia>): void {
    this.media = { ...this.media, ...fields };
    this.events.changed("media");
  }

  close(): void {
    this.#isGone = true;
    this.#stopWaiting();
    this.#words.end();
    this.link.close();
  }

  /** Makes an offer: the first one, or a new one when the old link has broken. */
  offer = (): Promise<void> => this.#run("offer", (link) => link.offer());

  renew(): Promise<void> {
    this.#replaceLink();
    return this.offer();
  }

  takeOffer = (offer: RTCSessionDescriptionInit): Promise<void> =>
    this.#run("answer", async () => {
      // an offer of a new connection: the other side may have noticed earlier that the old link is dead
      if (!this.link.isFrom(offer)) this.#replaceLink();
      const { link } = this;
      await link.answer(offer);
      if (link === this.link) this.#learn();
    });

  takeAnswer = (answer: RTCSessionDescriptionInit): Promise<void> => {
    this.#words.end();
    return this.#run("take answer", async (link) => {
      await link.takeAnswer(answer);
      this.#learn();
    });
  };

  #learn = (): void => this.patch({ canVideo: this.link.canPeerVideo, known: true });

  /** In the queue behind the description that they belong to, which may bring a new link. */
  addCandidate = (candidate: RTCIceCandidateInit): Promise<void> =>
    this.#run("candidate", () => this.link.addCandidate(candidate).catch(() => {}));

  /** What the other side says that it sends and can receive. */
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

  /** Opens the channels for screens once the other side can receive one; only one of the two does. */
  openScreenChannels = (isOurs: boolean): Promise<void> =>
    // not shown
    this.#run("канал демонстрации не завёлся", async (link) => {
      const { rxScreen, rxScreenAudio, app } = this.media;
      if (rxScreen && (isOurs || app)) await link.openScreen?.(rxScreenAudio === true);
    });

  #run(name: string, act: (link: Link) => Promise<void>): Promise<void> {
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
    this.#words.end();
    this.link.close();
    this.link = this.newLink(this.#listeners);
    this.#awaitLink();
    this.patch({ connected: false });
  }

  /** A closed link says nothing more. */
  readonly #listeners: LinkEvents = {
    say: (word, fields) => this.#words.say(word, fields),
    changed: (what) => this.events.changed(what === "channels" ? "link" : what),
    state: (state) => {
      if (state === "connected") {
        this.#stopWaiting();
        this.patch({ connected: true });
        this.events.connected();
      } else if (state === "failed" || state === "closed") {
        this.patch({ connected: false });
        this.events.failed();
      } else this.events.changed("link");
    },
  };
}
