import { after } from "@/platform/cleanup";
import { isIos, phonePlugin } from "@/platform/host";
import { Heartbeat } from "./heartbeat";
import { NativeWebSocket } from "./native";
import { FrameQueue } from "./queue";

/** One frame; everything but its type is unknown until looked at. */
export interface SocketMessage {
  type?: string;
  data?: unknown;
  [field: string]: unknown;
}

export interface SocketOptions {
  /** Base of the growing delay between reconnects, ms. */
  reconnectInterval?: number;
  /** How many timed reconnects follow one another without success. */
  maxReconnectAttempts?: number;
  onOpen?: () => void;
  /** Gets every frame but `pong`. */
  onMessage?: (frame: SocketMessage) => void;
  onError?: (event: Event) => void;
  onClose?: () => void;
}

/** The bearer token, or where to get it. */
type TokenSource = string | (() => Promise<string | null | undefined>);

const DEFAULT_RECONNECT_MS = 3_000;
const DEFAULT_MAX_ATTEMPTS = 5;
const MAX_DELAY_MS = 30_000;
const MAX_DELAY_EXPONENT = 4;

/** A token or a handshake that takes longer won't come: hotel networks, hosts that swallow packets. */
const STUCK_MS = 15_000;
const SEND_RECONNECT_MS = 3_000;
/** After a sleep the connection may only look open, and somebody waits for the news. */
const WAKING_TIMEOUT_MS = 4_000;

const CONNECTING = 0;
const OPEN = 1;

function createSocket(url: string): WebSocket | NativeWebSocket {
  const plugin = isIos() ? phonePlugin("NativeSocket") : undefined;
  return plugin ? new NativeWebSocket(url, plugin) : new WebSocket(url);
}

/** Grows with the failures in a row; the random part keeps a restarted server from meeting everybody at once. */
export function reconnectDelay(attempt: number, baseMs = DEFAULT_RECONNECT_MS): number {
  const raw = Math.min(MAX_DELAY_MS, baseMs * 2 ** Math.min(attempt - 1, MAX_DELAY_EXPONENT));
  return Math.round(raw * (0.8 + Math.random() * 0.4));
}

function parseFrame(text: unknown): SocketMessage {
  const frame: unknown = JSON.parse(String(text));
  if (typeof frame !== "object" || frame === null || Array.isArray(frame)) throw new Error("not a frame");
  return frame as SocketMessage;
}

/** A socket over one or more hosts that comes back by itself until `disconnect`. */
export class ReconnectingSocket {
  readonly #urls: readonly string[];
  readonly #options: SocketOptions;
  readonly #queue = new FrameQueue();
  readonly #heartbeat = new Heartbeat({
    sendPing: () => this.send({ type: "ping" }),
    onSilence: () => {
      console.warn("WebSocket: no answer, connecting anew");
      this.#detach();
      this.reconnectNow();
    },
  });
  readonly #openWaiters = new Set<() => void>();

  #ws: WebSocket | NativeWebSocket | null = null;
  /** When the current connection was created, ms since the epoch. */
  #startedAt = 0;
  #urlIndex = 0;
  #tokenSource: TokenSource | undefined;
  /** Waiting for the token. */
  #connecting = false;
  #isManuallyClosed = false;
  /** Timed reconnects since the last successful open. */
  #reconnectAttempts = 0;
  #reconnectTimer: (() => void) | null = null;
  /** Rises with every try, so that a token that comes too late opens nothing. */
  #attempt = 0;
  #waitingSince = 0;
  #stuckTimer: (() => void) | null = null;

  constructor(urls: string | readonly string[], options: SocketOptions = {}) {
    this.#urls = typeof urls === "string" ? [urls] : urls;
    this.#options = options;
    if (typeof window === "undefined") return;
    window.addEventListener("online", this.wake);
    document.addEventListener("visibilitychange", this.wake);
  }

  /** The network is back or somebody looks at the page: no reason to wait for the timer. */
  readonly wake = (): void => {
    if (typeof document !== "undefined" && document.visibilityState === "hidden") return;
    if (this.isConnected()) this.#heartbeat.ping(WAKING_TIMEOUT_MS);
    else this.reconnectNow();
  };

  readonly reconnectNow = (): void => {
    if (this.#isManuallyClosed || this.isConnected()) return;
    this.#cancelReconnect();
    this.connect().catch((error: unknown) => console.warn("WebSocket: no token", error));
  };

  get #url(): string {
    return this.#urls[this.#urlIndex] ?? "";
  }

  /** Resolves when the socket is open, was closed for good or `timeoutMs` have passed: ask `isConnected` then. */
  waitOpen(timeoutMs = 5_000): Promise<void> {
    if (this.isConnected()) return Promise.resolve();
    return new Promise((resolve) => {
      const done = () => {
        stopTimer();
        this.#openWaiters.delete(done);
        resolve();
      };
      const stopTimer = after(timeoutMs, done);
      this.#openWaiters.add(done);
    });
  }

  /** Opens a connection unless one is open or on its way. Fails only when the token source does. */
  async connect(tokenSource?: TokenSource): Promise<void> {
    if (this.isConnected()) return;
    this.#isManuallyClosed = false;
    if (tokenSource !== undefined) this.#tokenSource = tokenSource;
    const isPending = this.#connecting || this.#ws?.readyState === CONNECTING;
    if (isPending && Date.now() - this.#waitingSince < STUCK_MS) return;

    this.#attempt += 1;
    const attempt = this.#attempt;
    const base = this.#url;
    let token: string | null | undefined;
    this.#connecting = true;
    this.#watchWait();
    try {
      token = typeof this.#tokenSource === "function" ? await this.#tokenSource() : this.#tokenSource;
    } catch (error) {
      if (attempt === this.#attempt) this.#endWait();
      throw error;
    } finally {
      if (attempt === this.#attempt) this.#connecting = false;
    }
    if (attempt !== this.#attempt || this.isConnected()) return;

    this.#open(base, token ? `${base}${base.includes("?") ? "&" : "?"}token=${token}` : base);
  }

  #open(base: string, url: string): void {
    this.#detach();
    this.#startedAt = Date.now();
    let ws: WebSocket | NativeWebSocket;
    try {
      ws = createSocket(url);
    } catch (error) {
      console.error("Error creating WebSocket:", error);
      this.#nextUrl();
      return;
    }
    this.#ws = ws;
    this.#watchWait();

    let hasOpened = false;
    ws.onopen = () => {
      hasOpened = true;
      console.debug("WebSocket connected:", base);
      this.#endWait();
      this.#reconnectAttempts = 0;
      this.#queue.flush((data) => ws.send(data));
      this.#options.onOpen?.();
      for (const release of [...this.#openWaiters]) release();
      this.#heartbeat.startPing();
    };
    ws.onmessage = (event: { data: unknown }) => {
      this.#heartbeat.hear();
      try {
        this.#receive(parseFrame(event.data));
      } catch (error) {
        console.error("Error parsing WebSocket message:", error);
      }
    };
    ws.onerror = (event: Event) => {
      console.error("WebSocket error:", event);
      this.#options.onError?.(event);
    };
    ws.onclose = () => {
      console.debug("WebSocket closed");
      this.#endWait();
      if (!hasOpened) this.#nextUrl();
      this.#heartbeat.stopPing();
      this.#options.onClose?.();
      this.#scheduleReconnect();
    };
  }

  #receive(frame: SocketMessage): void {
    if (frame.type === "pong") this.#heartbeat.hearPong();
    else this.#options.onMessage?.(frame);
  }

  #scheduleReconnect(): void {
    const limit = this.#options.maxReconnectAttempts || DEFAULT_MAX_ATTEMPTS;
    if (this.#isManuallyClosed || this.#reconnectAttempts >= limit) return;
    this.#reconnectAttempts += 1;
    const delay = reconnectDelay(this.#reconnectAttempts, this.#options.reconnectInterval || undefined);
    console.debug(`Attempting to reconnect (${this.#reconnectAttempts}/${limit}) in ${delay} ms`);
    this.#cancelReconnect();
    this.#reconnectTimer = after(delay, this.reconnectNow);
  }

  #cancelReconnect(): void {
    this.#reconnectTimer?.();
    this.#reconnectTimer = null;
  }

  /** Gives up a token or a handshake that takes longer than `STUCK_MS`. */
  #watchWait(): void {
    this.#endWait();
    this.#waitingSince = Date.now();
    this.#stuckTimer = after(STUCK_MS, () => {
      const isHostSilent = this.#ws?.readyState === CONNECTING;
      this.#forgetAttempt();
      this.#detach();
      if (isHostSilent) this.#nextUrl();
      this.#scheduleReconnect();
    });
  }

  #endWait(): void {
    this.#stuckTimer?.();
    this.#stuckTimer = null;
  }

  #forgetAttempt(): void {
    this.#attempt += 1;
    this.#connecting = false;
  }

  #nextUrl(): void {
    if (this.#urls.length < 2) return;
    this.#urlIndex = (this.#urlIndex + 1) % this.#urls.length;
    console.warn("WebSocket: пробую адрес", this.#url); // not shown
  }

  /** Closes for good. */
  disconnect(): void {
    this.#isManuallyClosed = true;
    if (typeof window !== "undefined") {
      window.removeEventListener("online", this.wake);
      document.removeEventListener("visibilitychange", this.wake);
    }
    this.#cancelReconnect();
    this.#forgetAttempt();
    this.#queue.clear();
    for (const release of [...this.#openWaiters]) release();
    this.#detach();
  }

  /** Forgets the current connection; its late end must schedule nothing. */
  #detach(): void {
    const ws = this.#ws;
    this.#ws = null;
    this.#endWait();
    this.#heartbeat.stopPing();
    if (!ws) return;
    ws.onopen = null;
    ws.onmessage = null;
    ws.onerror = null;
    ws.onclose = null;
    try {
      ws.close();
    } catch {
      // a socket that can't be closed was never open
    }
  }

  /** Sends now, or as soon as the socket is open again if that is within 20 s. */
  send(frame: SocketMessage): void {
    const data = JSON.stringify(frame);
    if (this.isConnected()) {
      this.#ws?.send(data);
      return;
    }
    if (!this.#queue.add(frame.type, data)) return;
    console.warn(`WebSocket is not open — queued ${frame.type ?? "message"}`);
    if (Date.now() - this.#startedAt > SEND_RECONNECT_MS) this.reconnectNow();
  }

  /** The round trip of one ping in ms; null when the socket is down or nothing comes back in time. */
  async measureRtt(timeoutMs = 4_000): Promise<number | null> {
    return this.isConnected() ? this.#heartbeat.measure(timeoutMs) : null;
  }

  isConnected(): boolean {
    return this.#ws?.readyState === OPEN;
  }
}
