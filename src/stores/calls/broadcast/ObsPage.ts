import { appLog } from "@/platform/log";
import {
  type ObsSource,
  type ObsWishes,
  rosterOf,
  sourcesFor,
  type WantedSender,
  wantedSenders,
} from "./sending";
import type { ObsRosterEntry, ObsSignal } from "./signals";

/** Full quality from the start: the page mostly runs on this computer, and its picture is encoded once more. */
const BEST: Partial<Record<WantedSender["kind"], RTCRtpEncodingParameters>> = {
  camera: { maxBitrate: 4_000_000, maxFramerate: 30 },
  screen: { maxBitrate: 8_000_000, maxFramerate: 30 },
};

interface ObsPageOwner {
  send(signal: ObsSignal): void;
  /** The media stream with this key, the same for all pages. */
  stream(key: string): MediaStream;
  sources(): ObsSource[];
  /** Its connection has failed. */
  failed(): void;
}

type Exchange = "none" | "offering" | "answering";

/** The connection to one page in broadcast software; each time the page says hello it gets a new one. */
export class ObsPage {
  readonly #connection: RTCPeerConnection;
  readonly #senders = new Map<string, RTCRtpSender>();
  #exchange: Exchange = "none";
  /** Something changed while an offer was under way: another one follows. */
  #again = false;
  /** The last offer or its answer failed: the page still lacks tracks that `#give` no longer reports as new. */
  #hasFailed = false;
  #roster: ObsRosterEntry[] = [];
  /** The roster that the page was last told, as JSON. */
  #toldRoster = "";
  /** Candidates that came before the answer. */
  #early: RTCIceCandidateInit[] = [];
  #isClosed = false;

  /** `from` names this connection: what the page still says to an earlier one doesn't concern it. */
  constructor(
    readonly id: string,
    readonly from: string,
    private readonly wishes: ObsWishes,
    private readonly owner: ObsPageOwner,
    iceServers: RTCIceServer[],
  ) {
    this.#connection = new RTCPeerConnection({ iceServers });
    this.#connection.onicecandidate = ({ candidate }) => {
      if (candidate) this.#send("ice", { candidate: candidate.toJSON() });
    };
    this.#connection.onconnectionstatechange = () => {
      const { connectionState } = this.#connection;
      appLog.info(`obs page ${id.slice(0, 6)} ${connectionState}`);
      if (connectionState === "failed") owner.failed();
    };
  }

  close(): void {
    this.#isClosed = true;
    this.#connection.onicecandidate = null;
    this.#connection.onconnectionstatechange = null;
    this.#connection.close();
  }

  /** Brings the page up to date with the call; `isNew` asks for an offer in any case. */
  sync(isNew = false): void {
    const sources = sourcesFor(this.owner.sources(), this.wishes);
    const isChanged = this.#give(wantedSenders(sources, this.wishes));
    this.#roster = rosterOf(sources, (key) => this.owner.stream(key).id);
    const roster = JSON.stringify(this.#roster);
    const isTold = roster === this.#toldRoster;
    this.#toldRoster = roster;
    if (isNew || isChanged || this.#hasFailed) void this.#offer();
    else if (!isTold) this.#send("roster", { roster: this.#roster });
  }

  async takeAnswer(sdp: string): Promise<void> {
    if (this.#exchange !== "offering") return;
    this.#exchange = "answering";
    try {
      await this.#connection.setRemoteDescription({ type: "answer", sdp });
      for (const candidate of this.#early.splice(0)) {
        await this.#connection.addIceCandidate(candidate).catch(() => {});
      }
    } catch (error) {
      this.#fail("answer", error);
    }
    this.#exchange = "none";
    if (this.#again && !this.#isClosed) this.sync(true);
  }

  addCandidate(candidate: RTCIceCandidateInit): void {
    if (this.#connection.remoteDescription) void this.#connection.addIceCandidate(candidate).catch(() => {});
    else this.#early.push(candidate);
  }

  #send(kind: ObsSignal["kind"], fields: Partial<ObsSignal> = {}): void {
    if (!this.#isClosed) this.owner.send({ kind, page: this.id, from: this.from, ...fields });
  }

  /** Puts the tracks into the connection's senders; true when the page needs a new offer for that. */
  #give(wanted: readonly WantedSender[]): boolean {
    let isChanged = false;
    for (const { key, streamKey, kind, track } of wanted) {
      if (kind === "screen") track.contentHint = "detail";
      const sender = this.#senders.get(key);
      if (sender) replace(sender, track);
      else {
        this.#senders.set(key, this.#add(kind, track, this.owner.stream(streamKey)));
        isChanged = true;
      }
    }
    const keys = new Set(wanted.map(({ key }) => key));
    for (const [key, sender] of this.#senders) {
      if (keys.has(key)) continue;
      // a camera or screen that ends keeps its sender: switching it on again then needs no new offer
      if (key.includes("#")) {
        replace(sender, null);
        continue;
      }
      try {
        this.#connection.removeTrack(sender);
      } catch {}
      this.#senders.delete(key);
      isChanged = true;
    }
    return isChanged;
  }

  #add(kind: WantedSender["kind"], track: MediaStreamTrack, stream: MediaStream): RTCRtpSender {
    const encoding = BEST[kind];
    if (!encoding) return this.#connection.addTrack(track, stream);
    const streams = [stream];
    return this.#connection.addTransceiver(track, {
      direction: "sendonly",
      streams,
      sendEncodings: [encoding],
    }).sender;
  }

  async #offer(): Promise<void> {
    this.#again = this.#exchange !== "none";
    if (this.#again) return;
    this.#exchange = "offering";
    this.#hasFailed = false;
    try {
      await this.#connection.setLocalDescription(await this.#connection.createOffer());
      // sent before anything else: the page takes no candidates before the offer
      this.#send("offer", { sdp: this.#connection.localDescription?.sdp, roster: this.#roster });
    } catch (error) {
      this.#exchange = "none";
      this.#fail("offer", error);
    }
  }

  /** Tried again with the next change, not at once: a page that always fails would be asked without end. */
  #fail(what: string, error: unknown): void {
    if (this.#isClosed) return;
    this.#hasFailed = true;
    appLog.warn(`obs ${what}: ${error instanceof Error ? error.message : error}`);
  }
}

function replace(sender: RTCRtpSender, track: MediaStreamTrack | null): void {
  if (sender.track !== track) void sender.replaceTrack(track).catch(() => {});
}
