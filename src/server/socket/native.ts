/*
 * Offers the page a WebSocket-like object while the phone app's plugin holds the connection. One
 * set of plugin listeners serves all objects: each event carries an id, by which `sockets` finds
 * its receiver. An object enters that map before it connects and leaves it in `#finish`, where
 * every way of ending meets. Its state only moves forward, so late or repeated reports have no
 * effect.
 */
import { messageOf } from "@/platform/errors";
import type { PhonePlugins } from "@/platform/host";

type Plugin = PhonePlugins["NativeSocket"];
type PluginEvent = "open" | "message" | "error" | "close";

/**
 * The numbers of the standard `WebSocket.readyState`; `close` also relies on their order.
 */
const CONNECTING = 0;
const OPEN = 1;
const CLOSING = 2;
const CLOSED = 3;

/**
 * Events for an id that is no longer here are dropped.
 */
const sockets = new Map<string, NativeWebSocket>();
let counter = 0;
let installation: Promise<void> | null = null;

/** All or none: a second try must not leave a listener twice, or every message would come twice. */
async function install(plugin: Plugin): Promise<void> {
  const events: PluginEvent[] = ["open", "message", "error", "close"];
  // `allSettled` waits for every registration, so that after a failure the handles of those that
  // worked are known and can be removed.
  const results = await Promise.allSettled(
    events.map((name) => plugin.addListener(name, (event) => sockets.get(event.id)?.receive(name, event))),
  );
  const failure = results.find((result) => result.status === "rejected");
  if (!failure) return;
  for (const result of results) if (result.status === "fulfilled") void result.value.remove();
  throw failure.reason;
}

function listenOnce(plugin: Plugin): Promise<void> {
  // Sockets opened meanwhile share this promise. A failure clears it, so the next socket tries
  // again instead of inheriting the error.
  installation ??= install(plugin).catch((error: unknown) => {
    installation = null;
    throw error;
  });
  return installation;
}

/** A connection that the iOS app holds for the page, with the surface of the platform's own. */
export class NativeWebSocket {
  readyState: number = CONNECTING;
  onopen: ((event: Event) => void) | null = null;
  onmessage: ((event: { data: string }) => void) | null = null;
  onerror: ((event: Event & { message?: string }) => void) | null = null;
  onclose: ((event: Event) => void) | null = null;
  readonly id: string;

  constructor(
    url: string,
    private readonly plugin: Plugin,
  ) {
    counter += 1;
    // The counter tells apart sockets made in the same millisecond.
    this.id = `${Date.now().toString(36)}-${counter}`;
    sockets.set(this.id, this);
    void this.#start(url);
  }

  async #start(url: string): Promise<void> {
    try {
      // Listening comes first: an "open" reported earlier would be lost and the socket would stay
      // connecting.
      await listenOnce(this.plugin);
      // `close` may have been called during the wait.
      if (this.readyState !== CONNECTING) {
        this.#finish();
        return;
      }
      await this.plugin.connect({
        id: this.id,
        url,
        origin: location.origin,
        userAgent: navigator.userAgent,
      });
    } catch (error) {
      this.receive("error", { message: messageOf(error) });
      this.#finish();
    }
  }

  /**
   * Dropped without an error unless open; a caller that needs the frame later has to keep it.
   */
  send(data: string): void {
    if (this.readyState === OPEN) this.plugin.send({ id: this.id, data }).catch(() => {});
  }

  close(): void {
    if (this.readyState >= CLOSING) return;
    this.readyState = CLOSING;
    // Normally the plugin's "close" event finishes the socket; only a refused request does it
    // here.
    this.plugin.close({ id: this.id }).catch(() => this.#finish());
  }

  /** What the plugin reports of this connection. */
  receive(name: PluginEvent, event: { data?: string; message?: string }): void {
    // An "open" that arrives after `close` must not revive the socket.
    if (name === "open" && this.readyState === CONNECTING) {
      this.readyState = OPEN;
      this.onopen?.(new Event("open"));
    }
    if (name === "message" && this.readyState === OPEN) this.onmessage?.({ data: event.data ?? "" });
    if (name === "error" && this.readyState !== CLOSED) {
      this.onerror?.(Object.assign(new Event("error"), { message: event.message ?? "" }));
    }
    if (name === "close") this.#finish();
  }

  /**
   * State and map are settled before `onclose` runs, so a handler that calls `close` again or
   * opens a new socket finds this one done.
   */
  #finish(): void {
    if (this.readyState === CLOSED) return;
    this.readyState = CLOSED;
    sockets.delete(this.id);
    this.onclose?.(new Event("close"));
  }
}
