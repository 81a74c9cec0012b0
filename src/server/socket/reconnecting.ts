import { after, every } from "@/platform/cleanup";
import { isIos, phonePlugin } from "@/platform/host";
import { NativeWebSocket } from "./native";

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
export type TokenSource = string | (() => Promise<string | null | undefined>);

/** Presence, typing and pings are worth nothing later. */
const NEVER_QUEUED = new Set(["ping", "active", "viewing", "activity", "rov"]);
const QUEUE_CAPACITY = 200;
const QUEUE_MAX_AGE_MS = 20_000;

const DEFAULT_RECONNECT_MS = 3_000;
const DEFAULT_MAX_ATTEMPTS = 5;
const MAX_DELAY_MS = 30_000;
const MAX_DELAY_EXPONENT = 4;

/** A token or a handshake that takes longer won't come: hotel networks, hosts that swallow packets. */
const STUCK_MS = 15_000;
const SEND_RECONNECT_MS = 3_000;
const PING_PERIOD_MS = 30_000;
/** After a change of network a dead connection can look open for many minutes. */
const ANSWER_TIMEOUT_MS = 10_000;

const CONNECTING = 0;
const OPEN = 1;

function createSocket(url: string): WebSocket | NativeWebSocket {
  const plugin = isIos() ? phonePlugin("NativeSocket") : undefined;
  return plugin ? new NativeWebSocket(url, plugin) : new WebSocket(url);
}

function parseFrame(text: unknown): SocketMessage {
  const frame: unknown = JSON.parse(String(text));
  if (typeof frame !== "object" || frame === null || Array.isArray(frame)) throw new Error("not a frame");
  return frame as SocketMessage;
}

/** A socket over one or more hosts that comes back by itself until `disconnect`. */
export class ReconnectingSocket {
  ws: WebSocket | NativeWebSocket | null = null;
  /** When the current connection was created, ms since the epoch. */
  startedAt = 0;
  /** Waiting for the token. */
  connecting = false;
  queue: Array<{ data: string; at: number }> = [];
  openWaiters = new Set<() => void>();
  readonly urls: readonly string[];
  urlIndex = 0;
  readonly options: SocketOptions;
  /** Timed reconnects since the last successful open. */
  reconnectAttempts = 0;
  reconnectTimer: (() => void) | null = null;
  pingInterval: (() => void) | null = null;
  /** Each receives the monotonic time at which the next `pong` came. */
  pongWaiters: Array<(arrivedAt: number) => void> = [];
  isManuallyClosed = false;
  tokenSource: TokenSource | undefined;

  /** Rises with every try, so that a token that comes too late opens nothing. */
  #attempt = 0;
  #waitingSince = 0;
  #stuckTimer: (() => void) | null = null;
  #answerTimer: (() => void) | null = null;

  constructor(urls: string | readonly string[], options: SocketOptions = {}) {
    this.urls = typeof urls === "string" ? [urls] : urls;
    this.options = options;
    if (typeof window === "undefined") return;
    window.addEventListener("online", this.wake);
    document.addEventListener("visibilitychange", this.wake);
  }

  /** The network is back or somebody looks at the page: no reason to wait for the timer. */
  readonly wake = (): void => {
    if (typeof document !== "undefined" && document.visibilityState === "hidden") return;
    // after a sleep the connection may only look open
    if (this.isConnected()) this.#ping();
    else this.reconnectNow();
  };

  readonly reconnectNow = (): void => {
    if (this.isManuallyClosed || this.isConnected()) return;
    this.#cancelReconnect();
    this.connect().catch((error: unknown) => console.warn("WebSocket: no token", error));
  };

  get url(): string {
    return this.urls[this.urlIndex] ?? "";
  }

  /** Resolves when the socket is open, was closed for good or `timeoutMs` have passed: ask `isConnected` then. */
  waitOpen(timeoutMs = 5_000): Promise<void> {
    if (this.isConnected()) return Promise.resolve();
    return new Promise((resolve) => {
      const done = () => {
        stopTimer();
        this.openWaiters.delete(done);
        resolve();
      };
      const stopTimer = after(timeoutMs, done);
      this.openWaiters.add(done);
    });
  }

  /** Grows with the failures in a row; the random part keeps a restarted server from meeting everybody at once. */
  reconnectDelay(): number {
    const base = this.options.reconnectInterval || DEFAULT_RECONNECT_MS;
    const raw = Math.min(MAX_DELAY_MS, base * 2 ** Math.min(this.reconnectAttempts - 1, MAX_DELAY_EXPONENT));
    return Math.round(raw * (0.8 + Math.random() * 0.4));
  }

  /** Opens a connection unless one is open or on its way. Fails only when the token source does. */
  async connect(tokenSource?: TokenSource): Promise<void> {
    if (this.isConnected()) return;
    this.isManuallyClosed = false;
    if (tokenSource !== undefined) this.tokenSource = tokenSource;
    const isPending = this.connecting || this.ws?.readyState === CONNECTING;
    if (isPending && Date.now() - this.#waitingSince < STUCK_MS) return;

    this.#attempt += 1;
    const attempt = this.#attempt;
    const base = this.url;
    let token: string | null | undefined;
    this.connecting = true;
    this.#watchWait();
    try {
      token = typeof this.tokenSource === "function" ? await this.tokenSource() : this.tokenSource;
    } catch (error) {
      if (attempt === this.#attempt) this.#endWait();
      throw error;
    } finally {
      if (attempt === this.#attempt) this.connecting = false;
    }
    if (attempt !== this.#attempt || this.isConnected()) return;

    this.#open(base, token ? `${base}${base.includes("?") ? "&" : "?"}token=${token}` : base);
  }

  #open(base: string, url: string): void {
    this.detach();
    this.startedAt = Date.now();
    let ws: WebSocket | NativeWebSocket;
    try {
      ws = createSocket(url);
    } catch (error) {
      console.error("Error creating WebSocket:", error);
      this.nextUrl();
      return;
    }
    this.ws = ws;
    this.#watchWait();

    let hasOpened = false;
    ws.onopen = () => {
      hasOpened = true;
      console.debug("WebSocket connected:", base);
      this.#endWait();
      this.reconnectAttempts = 0;
      this.flush();
      this.options.onOpen?.();
      for (const release of [...this.openWaiters]) release();
      this.startPing();
    };
    ws.onmessage = (event: { data: unknown }) => {
      this.#stopAnswerTimer();
      try {
        this.#receive(parseFrame(event.data));
      } catch (error) {
        console.error("Error parsing WebSocket message:", error);
      }
    };
    ws.onerror = (event: Event) => {
      console.error("WebSocket error:", event);
      this.options.onError?.(event);
    };
    ws.onclose = () => {
      console.debug("WebSocket closed");
      this.#endWait();
      if (!hasOpened) this.nextUrl();
      this.stopPing();
      this.options.onClose?.();
      this.#scheduleReconnect();
    };
  }

  #receive(frame: SocketMessage): void {
    if (frame.type !== "pong") {
      this.options.onMessage?.(frame);
      return;
    }
    const arrivedAt = performance.now();
    for (const resolve of this.pongWaiters.splice(0)) resolve(arrivedAt);
  }

  #scheduleReconnect(): void {
    const limit = this.options.maxReconnectAttempts || DEFAULT_MAX_ATTEMPTS;
    if (this.isManuallyClosed || this.reconnectAttempts >= limit) return;
    this.reconnectAttempts += 1;
    const delay = this.reconnectDelay();
    console.debug(`Attempting to reconnect (${this.reconnectAttempts}/${limit}) in ${delay} ms`);
    this.#cancelReconnect();
    this.reconnectTimer = after(delay, this.reconnectNow);
  }

  #cancelReconnect(): void {
    this.reconnectTimer?.();
    this.reconnectTimer = null;
  }

  /** Gives the token, and then the handshake, their time. */
  #watchWait(): void {
    this.#endWait();
    this.#waitingSince = Date.now();
    this.#stuckTimer = after(STUCK_MS, () => {
      const isHostSilent = this.ws?.readyState === CONNECTING;
      this.#forgetAttempt();
      this.detach();
      if (isHostSilent) this.nextUrl();
      this.#scheduleReconnect();
    });
  }

  #endWait(): void {
    this.#stuckTimer?.();
    this.#stuckTimer = null;
  }

  #forgetAttempt(): void {
    this.#attempt += 1;
    this.connecting = false;
  }

  nextUrl(): void {
    if (this.urls.length < 2) return;
    this.urlIndex = (this.urlIndex + 1) % this.urls.length;
    console.warn("WebSocket: пробую адрес", this.url); // not shown
  }

  /** Closes for good. */
  disconnect(): void {
    this.isManuallyClosed = true;
    if (typeof window !== "undefined") {
      window.removeEventListener("online", this.wake);
      document.removeEventListener("visibilitychange", this.wake);
    }
    this.#cancelReconnect();
    this.#forgetAttempt();
    this.queue = [];
    for (const release of [...this.openWaiters]) release();
    this.detach();
  }

  /** Forgets the current connection; its late end must schedule nothing. */
  detach(): void {
    const { ws } = this;
    this.ws = null;
    this.#endWait();
    this.stopPing();
    if (!ws) return;
    ws.onopen = null;
    ws.onmessage = null;
    ws.onerror = null;
    ws.onclose = null;
    try {
      ws.close();
    } catch {
      // it was never usable
    }
  }

  /** Sends now, or as soon as the socket is open again if that is within 20 s. */
  send(frame: SocketMessage): void {
    const data = JSON.stringify(frame);
    if (this.isConnected()) {
      this.ws?.send(data);
      return;
    }
    if (NEVER_QUEUED.has(frame.type ?? "")) return;
    this.queue.push({ data, at: Date.now() });
    if (this.queue.length > QUEUE_CAPACITY) this.queue.shift();
    console.warn(`WebSocket is not open — queued ${frame.type ?? "message"}`);
    if (Date.now() - this.startedAt > SEND_RECONNECT_MS) this.reconnectNow();
  }

  flush(): void {
    const oldest = Date.now() - QUEUE_MAX_AGE_MS;
    for (const { data, at } of this.queue.splice(0)) if (at > oldest) this.ws?.send(data);
  }

  /** The round trip of one ping in ms; null when the socket is down or nothing comes back in time. */
  measureRtt(timeoutMs = 4_000): Promise<number | null> {
    if (!this.isConnected()) return Promise.resolve(null);
    return new Promise((resolve) => {
      const sentAt = performance.now();
      const answer = (arrivedAt: number) => {
        stopTimer();
        resolve(arrivedAt - sentAt);
      };
      const stopTimer = after(timeoutMs, () => {
        this.pongWaiters = this.pongWaiters.filter((waiter) => waiter !== answer);
        resolve(null);
      });
      this.pongWaiters.push(answer);
      this.#ping();
    });
  }

  startPing(): void {
    this.stopPing();
    this.pingInterval = every(PING_PERIOD_MS, () => this.#ping());
  }

  stopPing(): void {
    this.pingInterval?.();
    this.pingInterval = null;
    this.#stopAnswerTimer();
  }

  /** Any frame counts as an answer; without one the connection is dead, whatever it says. */
  #ping(): void {
    this.send({ type: "ping" });
    this.#answerTimer ??= after(ANSWER_TIMEOUT_MS, () => {
      console.warn("WebSocket: no answer, connecting anew");
      this.detach();
      this.reconnectNow();
    });
  }

  #stopAnswerTimer(): void {
    this.#answerTimer?.();
    this.#answerTimer = null;
  }

  isConnected(): boolean {
    return this.ws?.readyState === OPEN;
  }
}
