import { randomUUID } from "node:crypto";
import type { IncomingMessage } from "node:http";
import type { Duplex } from "node:stream";
import { type RawData, type WebSocket, WebSocketServer } from "ws";
import { parseFrame } from "./live";

const PATH = /^\/ws\/obs\/(\?|$)/;
const RECEIVED_KEPT = 500;

type Fields = Record<string, unknown>;

/** A page that has shown its key; `id` is what it calls itself, also after a break. */
interface Page {
  id: string;
  userId: string;
}

interface ObsPagesOptions {
  /** The user whose calls this key opens. */
  ownerOf: (key: string) => string | undefined;
  iceServers: readonly object[];
  /** Passes a signal on to all clients of the user. */
  tellUser: (userId: string, signal: Fields) => void;
  /** How long a page may be away before the user's clients are told that it is gone. */
  goneMs: () => number;
}

export interface PageFrame {
  user: string;
  page: string;
  frame: Fields;
}

/** The pages that show calls in broadcast software: whoever has the user's key may open one, without an account. */
export class ObsPages {
  readonly #server = new WebSocketServer({ noServer: true });
  /** Every open socket; null until it has shown a key. */
  readonly #pages = new Map<WebSocket, Page | null>();
  readonly #leaving = new Set<NodeJS.Timeout>();
  readonly received: PageFrame[] = [];

  constructor(private readonly options: ObsPagesOptions) {}

  /** Takes the request when it is for such a page. */
  upgrade(request: IncomingMessage, socket: Duplex, head: Buffer): boolean {
    if (!PATH.test(request.url ?? "")) return false;
    this.#server.handleUpgrade(request, socket, head, (accepted) => this.#accept(accepted));
    return true;
  }

  /** A signal of one of the user's clients. */
  tell(userId: string, signal: unknown): void {
    for (const socket of this.#of(userId)) send(socket, { type: "signal", data: signal });
  }

  /** Closes the user's pages: their key is no longer valid. */
  revoke(userId: string): void {
    for (const socket of this.#of(userId)) {
      this.#pages.delete(socket);
      send(socket, { type: "revoked" });
      socket.close();
    }
  }

  /** Breaks the pages' connections, as a lost network does. */
  cut(userId?: string): void {
    for (const socket of this.#of(userId)) socket.terminate();
  }

  reset(): void {
    for (const socket of this.#pages.keys()) socket.terminate();
    this.#pages.clear();
    for (const timer of this.#leaving) clearTimeout(timer);
    this.#leaving.clear();
    this.received.length = 0;
  }

  close(): void {
    this.reset();
    this.#server.close();
  }

  #of(userId?: string): WebSocket[] {
    return [...this.#pages].flatMap(([socket, page]) =>
      userId === undefined || page?.userId === userId ? [socket] : [],
    );
  }

  #accept(socket: WebSocket): void {
    this.#pages.set(socket, null);
    socket.on("message", (text) => this.#hear(socket, text));
    // a broken connection reports an error and then its end: the end is enough
    socket.on("error", () => {});
    socket.on("close", () => this.#lose(socket));
  }

  #hear(socket: WebSocket, text: RawData): void {
    const frame = parseFrame(text);
    const page = this.#pages.get(socket);
    if (!frame || page === undefined) return;
    if (page === null) {
      this.#signIn(socket, frame);
      return;
    }
    this.received.push({ user: page.userId, page: page.id, frame });
    if (this.received.length > RECEIVED_KEPT) this.received.shift();
    const signal = frame.type === "signal" && frame.data;
    // a page may only speak in its own name
    if (signal && (signal as Fields).page === page.id) this.options.tellUser(page.userId, signal as Fields);
  }

  #signIn(socket: WebSocket, { type, key, page }: Fields): void {
    const userId = type === "auth" && typeof key === "string" ? this.options.ownerOf(key) : undefined;
    if (!userId) {
      send(socket, { type: "auth_error" });
      socket.close();
      return;
    }
    this.#pages.set(socket, { userId, id: typeof page === "string" && page ? page : randomUUID() });
    send(socket, { type: "auth_ok", ice_servers: this.options.iceServers });
  }

  /** Waits before it says "bye": a short break does no harm, since the media go on without the socket. */
  #lose(socket: WebSocket): void {
    const page = this.#pages.get(socket);
    this.#pages.delete(socket);
    if (!page) return;
    const timer = setTimeout(() => {
      this.#leaving.delete(timer);
      const isBack = [...this.#pages.values()].some((other) => other?.id === page.id);
      if (!isBack) this.options.tellUser(page.userId, { kind: "bye", page: page.id });
    }, this.options.goneMs());
    this.#leaving.add(timer);
  }
}

const send = (socket: WebSocket, frame: Fields): void => socket.send(JSON.stringify(frame));
