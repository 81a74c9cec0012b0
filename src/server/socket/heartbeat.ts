import { after, every } from "@/platform/cleanup";

const PING_PERIOD_MS = 30_000;
/** After a change of network a dead connection can look open for many minutes. */
const ANSWER_TIMEOUT_MS = 10_000;

interface HeartbeatOptions {
  sendPing: () => void;
  /** Nothing came in time after a ping: the connection is dead, whatever it says. */
  onSilence: () => void;
}

/** Pings an open connection, finds out that it is dead and measures how long an answer takes. */
export class Heartbeat {
  #pingInterval: (() => void) | null = null;
  #answerTimer: (() => void) | null = null;
  /** Each receives the monotonic time at which the next `pong` came. */
  readonly #pongWaiters = new Set<(arrivedAt: number) => void>();

  constructor(private readonly options: HeartbeatOptions) {}

  startPing(): void {
    this.stopPing();
    this.#pingInterval = every(PING_PERIOD_MS, () => this.ping());
  }

  stopPing(): void {
    this.#pingInterval?.();
    this.#pingInterval = null;
    this.hear();
  }

  ping(timeoutMs = ANSWER_TIMEOUT_MS): void {
    this.options.sendPing();
    this.#answerTimer ??= after(timeoutMs, this.options.onSilence);
  }

  /** Any frame counts as an answer. */
  hear(): void {
    this.#answerTimer?.();
    this.#answerTimer = null;
  }

  hearPong(): void {
    const arrivedAt = performance.now();
    for (const answer of [...this.#pongWaiters]) answer(arrivedAt);
  }

  /** The round trip of one ping in ms; null when nothing comes back in time. */
  measure(timeoutMs: number): Promise<number | null> {
    return new Promise((resolve) => {
      const sentAt = performance.now();
      const end = (result: number | null) => {
        stopTimer();
        this.#pongWaiters.delete(answer);
        resolve(result);
      };
      const answer = (arrivedAt: number) => end(arrivedAt - sentAt);
      const stopTimer = after(timeoutMs, () => end(null));
      this.#pongWaiters.add(answer);
      this.ping();
    });
  }
}
