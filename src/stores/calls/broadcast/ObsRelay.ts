import { ObsPage } from "./ObsPage";
import type { ObsSource, ObsWishes } from "./sending";
import type { ObsSignal } from "./signals";

interface ObsRelayOwner {
  send(signal: ObsSignal): void;
  /** Everybody in the call, as of now. */
  sources(): ObsSource[];
  iceServers(): RTCIceServer[];
  /** How many pages are open, connected or not. */
  onPages(count: number): void;
}

/** Gives a call's voices and pictures to the user's pages in broadcast software, straight from this client. */
export class ObsRelay {
  readonly #id = Math.random().toString(36).slice(2, 10);
  #isActive = false;
  #connections = 0;
  readonly #pages = new Map<string, ObsPage>();
  /** One for each person and each shared screen: calls make new ones with every track, which pages would take for new people. */
  readonly #streams = new Map<string, MediaStream>();

  constructor(private readonly owner: ObsRelayOwner) {}

  get active(): boolean {
    return this.#isActive;
  }

  start(): void {
    if (this.#isActive) return;
    this.#isActive = true;
    this.owner.send({ kind: "ping", from: this.#id });
  }

  stop(): void {
    if (!this.#isActive) return;
    this.#isActive = false;
    for (const { id, from } of this.#pages.values()) this.owner.send({ kind: "stop", page: id, from });
    for (const page of this.#pages.values()) page.close();
    this.#pages.clear();
    this.#streams.clear();
    this.owner.onPages(0);
  }

  /** Call it whenever something in the call has changed. */
  sync(): void {
    for (const page of this.#pages.values()) page.sync();
  }

  /** A signal from a page. Anybody with the link can send one, so every field is unknown. */
  handle(signal: Partial<Record<keyof ObsSignal, unknown>> | null): void {
    if (!this.#isActive || typeof signal?.page !== "string") return;
    const page = this.#pages.get(signal.page);
    if (signal.to && signal.to !== page?.from) return;
    const { kind, sdp, candidate } = signal;
    if (kind === "hello") this.#open(signal.page, signal);
    else if (kind === "answer" && typeof sdp === "string") void page?.takeAnswer(sdp);
    else if (kind === "ice" && candidate) page?.addCandidate(candidate);
    else if (kind === "bye") this.#close(signal.page);
  }

  #open(id: string, { want, video, audio, screen_audio }: Partial<Record<keyof ObsSignal, unknown>>): void {
    this.#pages.get(id)?.close();
    this.#connections += 1;
    const wishes: ObsWishes = {
      want: typeof want === "string" && want ? want : null,
      video: video === "cam" || video === "screen" ? video : null,
      audio: audio !== false,
      screenAudio: screen_audio === true,
    };
    const page = new ObsPage(
      id,
      // a name for each connection: two hellos close together would else mix up their answers
      `${this.#id}.${this.#connections}`,
      wishes,
      {
        send: (signal) => this.owner.send(signal),
        sources: () => this.owner.sources(),
        stream: (key) => this.#stream(key),
        failed: () => this.#close(id),
      },
      this.owner.iceServers(),
    );
    this.#pages.set(id, page);
    this.owner.onPages(this.#pages.size);
    page.sync(true);
  }

  #close(id: string): void {
    this.#pages.get(id)?.close();
    if (this.#pages.delete(id)) this.owner.onPages(this.#pages.size);
  }

  #stream(key: string): MediaStream {
    const stream = this.#streams.get(key) ?? new MediaStream();
    this.#streams.set(key, stream);
    return stream;
  }
}
