import type { ObsRosterEntry, ObsSignal } from "@/stores/calls";
import { boostOpus, boostVideo, carriesMedia } from "./sdp";

/** Time before a failed connection, or a "hello" without an answer, is tried again. */
const RETRY_MS = 3000;
/**
 * Each "hello" waits twice as long as the one before. After the last one the client has to begin: it does when it is
 * back online.
 */
const MOST_HELLOS = 5;

interface ReceiverEvents {
  send(signal: ObsSignal): void;
  /** A stream has arrived, or another track of a known one. */
  attach(stream: MediaStream): void;
  /** The connection is closed, and all its streams with it. */
  dropped(): void;
  /** Something that the page shows may have changed. */
  changed(): void;
}

/** The page's end of the connection to the client that broadcasts. */
export class Receiver {
  iceServers: RTCIceServer[] = [];
  roster: readonly ObsRosterEntry[] = [];
  /** Who sent the last offer: signals of others are ignored. */
  #owner: string | null = null;
  #connection: RTCPeerConnection | null = null;
  /** Candidates that came before the offer was applied. */
  #early: RTCIceCandidateInit[] = [];
  #isSilent = false;
  #retry: ReturnType<typeof setTimeout> | undefined;

  constructor(
    private readonly page: string,
    private readonly wishes: Partial<ObsSignal>,
    private readonly events: ReceiverEvents,
  ) {}

  get hasOwner(): boolean {
    return this.#owner !== null;
  }

  get state(): RTCPeerConnectionState | null {
    return this.#connection?.connectionState ?? null;
  }

  /** Nobody in the call sends what this page shows: there is no sound to wait for. */
  get isSilent(): boolean {
    return this.#isSilent;
  }

  /** Asks for a new connection; again if nobody answers, since the client may be away from the server just now. */
  hello(times = MOST_HELLOS, waitMs = RETRY_MS): void {
    clearTimeout(this.#retry);
    this.events.send({ kind: "hello", page: this.page, ...this.wishes });
    if (times > 1) this.#retry = setTimeout(() => this.hello(times - 1, waitMs * 2), waitMs);
  }

  /** Forgets the client and all that came from it. */
  forget(): void {
    clearTimeout(this.#retry);
    this.#closePc();
    this.#owner = null;
    this.roster = [];
    this.events.changed();
  }

  onSignal(signal: Partial<ObsSignal> | null | undefined): void {
    if (signal?.kind === "ping") this.hello();
    if (signal?.page !== this.page) return;
    if (signal.kind === "offer") {
      void this.#answer(signal);
      return;
    }
    if (signal.from !== this.#owner) return;
    if (signal.kind === "stop") this.forget();
    else if (signal.kind === "ice" && signal.candidate) this.#add(signal.candidate);
    else if (signal.kind === "roster") {
      this.roster = signal.roster ?? [];
      this.events.changed();
    }
  }

  #closePc(): void {
    const connection = this.#connection;
    this.#connection = null;
    this.#early = [];
    this.#isSilent = false;
    if (!connection) return;
    connection.onicecandidate = null;
    connection.ontrack = null;
    connection.onconnectionstatechange = null;
    connection.close();
    this.events.dropped();
  }

  #connect(owner: string): RTCPeerConnection {
    const connection = new RTCPeerConnection({ iceServers: this.iceServers });
    connection.onicecandidate = ({ candidate }) => {
      if (candidate) {
        this.events.send({ kind: "ice", page: this.page, to: owner, candidate: candidate.toJSON() });
      }
    };
    connection.ontrack = ({ streams: [stream] }) => stream && this.events.attach(stream);
    connection.onconnectionstatechange = () => {
      if (connection.connectionState === "failed") this.#helloSoon();
      this.events.changed();
    };
    return connection;
  }

  /** After a failure the client forgets this page, and makes no new offer until it gets a "hello". */
  #helloSoon(): void {
    clearTimeout(this.#retry);
    this.#retry = setTimeout(() => this.hello(), RETRY_MS);
  }

  async #answer({ from = "", sdp = "", roster = [] }: Partial<ObsSignal>): Promise<void> {
    clearTimeout(this.#retry);
    if (from !== this.#owner) this.#closePc();
    this.#owner = from;
    this.roster = roster;
    const connection = this.#connection ?? this.#connect(from);
    this.#connection = connection;
    this.events.changed();
    try {
      await connection.setRemoteDescription({ type: "offer", sdp });
      const answer = await connection.createAnswer();
      const raised = boostOpus(answer.sdp ?? "");
      await connection.setLocalDescription({
        type: "answer",
        sdp: this.wishes.video ? boostVideo(raised) : raised,
      });
      if (connection !== this.#connection) return;
      this.#isSilent = !carriesMedia(sdp);
      this.events.send({ kind: "answer", page: this.page, to: from, sdp: connection.localDescription?.sdp });
      for (const candidate of this.#early.splice(0)) this.#add(candidate);
    } catch (error) {
      if (connection !== this.#connection) return;
      console.debug("obs offer", error);
      this.#helloSoon();
    }
    this.events.changed();
  }

  #add(candidate: RTCIceCandidateInit): void {
    if (this.#connection?.remoteDescription) this.#connection.addIceCandidate(candidate).catch(() => {});
    else this.#early.push(candidate);
  }
}
