/*
 * Turns the WebRTC statistics of a call's connections into one level for the bars, along with
 * round trip, loss and jitter. `sample` reads the connections side by side through `one`, averages
 * the readings and smooths the estimated score over time. Packet counts only ever grow, so loss
 * comes from the difference to the last reading, which is kept for each connection; how often
 * `sample` is called therefore sets the span that a loss figure covers.
 */
import { type CallQuality, estimateMos, mosLevel } from "./mos";
import { selectedPair } from "./selected-pair";

/**
 * Round trip and jitter in milliseconds, loss in percent.
 */
interface Reading {
  rtt: number;
  loss: number;
  jitter: number;
}

interface Counters {
  lost: number;
  recv: number;
}

/** What counts of the newest sample: a single bad second shouldn't make the bars jump. */
const NEWEST_SHARE = 0.4;

const average = (values: readonly number[]): number =>
  values.reduce((sum, value) => sum + value, 0) / values.length;
/**
 * Zero for an empty list or one without numbers, as browsers may leave fields out.
 */
const largest = (values: readonly unknown[]): number =>
  Math.max(0, ...values.filter((value) => typeof value === "number"));

/** Judges a call by the statistics of its connections. */
export class CallQualityMeter {
  readonly #prev = new WeakMap<RTCPeerConnection, Counters>();
  readonly #seen = new WeakSet<RTCPeerConnection>();
  #mos: number | null = null;

  /** Null when nothing can be said. */
  async sample(connections: readonly RTCPeerConnection[]): Promise<CallQuality | null> {
    if (connections.length === 0) return null;
    // A new connection starts the smoothing afresh, so the score of an earlier one doesn't weigh
    // on it.
    if (connections.some((connection) => !this.#seen.has(connection))) this.#mos = null;
    for (const connection of connections) this.#seen.add(connection);
    const isDown = ({ iceConnectionState, connectionState }: RTCPeerConnection) =>
      iceConnectionState === "disconnected" || connectionState === "failed";
    // One broken connection puts the whole call at zero. The counters aren't read meanwhile, so
    // the first loss after it covers the gap too.
    if (connections.some(isDown)) {
      this.#mos = null;
      return { level: 0 };
    }
    const read = await Promise.all(connections.map((each) => this.one(each).catch(() => null)));
    const readings = read.filter((each) => each !== null);
    if (readings.length === 0) return null;
    const [rtt, loss, jitter] = (["rtt", "loss", "jitter"] as const).map((field) =>
      average(readings.map((reading) => reading[field])),
    ) as [number, number, number];
    const mos = estimateMos(rtt, jitter, loss);
    // With 4.0 kept and 2.0 measured it becomes 0.6 * 4.0 + 0.4 * 2.0 = 3.2. Only the level is
    // smoothed; the other figures are of this sample.
    this.#mos = this.#mos === null ? mos : (1 - NEWEST_SHARE) * this.#mos + NEWEST_SHARE * mos;
    return {
      level: mosLevel(this.#mos),
      rtt: Math.round(rtt),
      loss: Math.round(loss * 10) / 10,
      jitter: Math.round(jitter),
    };
  }

  /** One connection now; null without a known round trip. */
  async one(connection: RTCPeerConnection): Promise<Reading | null> {
    const stats = await connection.getStats();
    const audio = (type: string) =>
      [...stats.values()].filter((entry) => entry.type === type && entry.kind === "audio");
    const inbound = audio("inbound-rtp");
    const remote = audio("remote-inbound-rtp");
    const seconds = selectedPair(stats)?.currentRoundTripTime ?? remote[0]?.roundTripTime;
    if (typeof seconds !== "number") return null;

    const sum = (field: string) =>
      inbound.reduce((total, entry) => total + Math.max(0, Number(entry[field]) || 0), 0);
    const now = { lost: sum("packetsLost"), recv: sum("packetsReceived") };
    // The first reading is compared with itself and gives no inbound loss. Later, from 10 lost and
    // 990 received to 15 and 1085, it is 5 of 100, so 5 percent.
    const before = this.#prev.get(connection) ?? now;
    this.#prev.set(connection, now);
    const lost = now.lost - before.lost;
    const all = lost + now.recv - before.recv;
    return {
      rtt: seconds * 1000,
      loss: Math.max(
        all > 0 ? (lost / all) * 100 : 0,
        largest(remote.map((entry) => entry.fractionLost)) * 100,
      ),
      jitter: largest(inbound.map((entry) => entry.jitter)) * 1000,
    };
  }
}
