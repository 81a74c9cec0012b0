import { randomUUID } from "node:crypto";
import type { IncomingMessage } from "node:http";
import type { Duplex } from "node:stream";
import { type RawData, type WebSocket, WebSocketServer } from "ws";
import type { Caller } from "./context";
import type { Sessions, TokenVerdict } from "./sessions";

/** Hidden pages get their 30 s timer only once a minute: be patient with a silent client. */
const SILENCE_LIMIT_MS = 150_000;
const SILENCE_CHECK_MS = 15_000;
const RECEIVED_KEPT = 2_000;

type Frame = Record<string, unknown>;

/** Hears what a client sends; `socket` tells one page of a person from the others. */
export type FrameHandler = (sender: Caller, frame: Frame, socket: string) => void;

interface Connection {
  id: string;
  socket: WebSocket;
  caller: Caller;
  /** The page of this socket is on screen. */
  active: boolean;
  viewing: { chat: string; until: number } | null;
  /** Open, but nothing goes in or out: what a dead network looks like. */
  frozen: boolean;
  openedAt: number;
  heardAt: number;
}

/** Somebody who is connected, as the service's figures show them. */
interface Presence {
  userId: string;
  active: boolean;
  sockets: number;
  devices: number;
  /** Since when, ms. */
  since: number;
}

export interface ReceivedFrame {
  at: string;
  user: string;
  device: string;
  frame: Frame;
}

export interface ConnectionView {
  device: string;
  active: boolean;
  viewing: string | null;
  frozen: boolean;
}

interface LiveOptions {
  sessions: Sessions;
  now: () => string;
  presence: (userId: string, online: boolean) => void;
  /** A socket has come or gone. */
  socket: (caller: Caller, socket: string, isOpen: boolean) => void;
}

/** Every open socket, who is online, and frames both ways. */
export class Live {
  readonly #server = new WebSocketServer({ noServer: true });
  readonly #connections = new Set<Connection>();
  readonly #handlers = new Map<string, FrameHandler[]>();
  readonly #silence: NodeJS.Timeout;
  readonly received: ReceivedFrame[] = [];
  /** While true, handshakes of these users (or of everybody) fail. */
  readonly refused = new Set<string>();

  constructor(private readonly options: LiveOptions) {
    this.#silence = setInterval(() => this.#dropSilent(), SILENCE_CHECK_MS);
    this.#silence.unref();
  }

  /**
   * Answers a request for `/ws/user/<user id>/?token=`. A refusal comes at the handshake: an accepted
   * connection would reset the time that the client waits before its next try.
   */
  upgrade(request: IncomingMessage, socket: Duplex, head: Buffer): void {
    const [path = "", query] = (request.url ?? "").split("?");
    const userId = /^\/ws\/user\/([^/]+)\/$/.exec(path)?.[1] ?? "";
    const verdict = this.options.sessions.check(new URLSearchParams(query).get("token") ?? "", "access");
    const refusal = this.#refusalOf(userId, verdict);
    if (refusal !== null || "detail" in verdict) {
      socket.on("error", () => {}); // the page may be gone by now
      socket.end(`HTTP/1.1 ${refusal}\r\nConnection: close\r\nContent-Length: 0\r\n\r\n`, () =>
        socket.destroy(),
      );
      return;
    }
    const { user, device, id } = verdict.session;
    this.#server.handleUpgrade(request, socket, head, (accepted) =>
      this.#accept(accepted, { userId: user, deviceId: device, sessionId: id }),
    );
  }

  isOnline(userId: string): boolean {
    return this.#of(userId).some((connection) => connection.active);
  }

  onFrame(type: string, handler: FrameHandler): void {
    this.#handlers.set(type, [...(this.#handlers.get(type) ?? []), handler]);
  }

  send(userIds: Iterable<string>, frame: Frame): void {
    const users = new Set(userIds);
    this.sendWhere(({ userId }) => users.has(userId), frame);
  }

  /** To some of the sockets only: one page, or phones. */
  sendWhere(isMeant: (caller: Caller, socket: string) => boolean, frame: Frame): void {
    const text = JSON.stringify(frame);
    for (const { id, caller, frozen, socket } of this.#connections) {
      if (!frozen && isMeant(caller, id)) socket.send(text);
    }
  }

  /** Tells every device of the user which of them have to go: this one, or all but one. */
  tellRevoked(userId: string, whom: { device_id: string } | { all_except: string }): void {
    this.send([userId], { type: "notification", data: { type: "session_revoked", ...whom } });
  }

  closeSessions(sessionIds: ReadonlySet<string>): void {
    for (const { caller, socket } of this.#connections) {
      if (sessionIds.has(caller.sessionId)) socket.close(4001, "session ended");
    }
  }

  /** Breaks the user's connections, or everybody's, as a lost network does. */
  cut(userId?: string): void {
    for (const { socket } of this.#of(userId)) socket.terminate();
  }

  freeze(userId: string | undefined, frozen: boolean): void {
    for (const connection of this.#of(userId)) connection.frozen = frozen;
  }

  connections(userId: string): ConnectionView[] {
    return this.#of(userId).map(({ caller, active, viewing, frozen }) => ({
      device: caller.deviceId,
      active,
      viewing: viewing && viewing.until > Date.now() ? viewing.chat : null,
      frozen,
    }));
  }

  /** Everybody with a connection, bots too. */
  present(): Presence[] {
    const userIds = new Set([...this.#connections].map(({ caller }) => caller.userId));
    return [...userIds].map((userId) => {
      const own = this.#of(userId);
      return {
        userId,
        active: own.some(({ active }) => active),
        sockets: own.length,
        devices: new Set(own.map(({ caller }) => caller.deviceId)).size,
        since: Math.min(...own.map(({ openedAt }) => openedAt)),
      };
    });
  }

  /** Breaks every connection and forgets what was heard and refused. */
  reset(): void {
    this.cut();
    this.refused.clear();
    this.received.length = 0;
  }

  close(): void {
    clearInterval(this.#silence);
    this.cut();
    this.#server.close();
  }

  #refusalOf(userId: string, verdict: TokenVerdict): string | null {
    if (userId === "") return "404 Not Found";
    if (this.refused.has("*") || this.refused.has(userId)) return "503 Service Unavailable";
    if ("detail" in verdict) return "401 Unauthorized";
    return verdict.session.user === userId ? null : "403 Forbidden";
  }

  #of(userId?: string): Connection[] {
    return [...this.#connections].filter(({ caller }) => !userId || caller.userId === userId);
  }

  #accept(socket: WebSocket, caller: Caller): void {
    const connection: Connection = {
      id: randomUUID(),
      socket,
      caller,
      active: false,
      viewing: null,
      frozen: false,
      openedAt: Date.now(),
      heardAt: Date.now(),
    };
    this.#connections.add(connection);
    socket.on("message", (text) => this.#hear(connection, text));
    // a broken connection reports an error and then its end: the end is enough
    socket.on("error", () => {});
    socket.on("close", () => {
      this.#watchPresence(caller.userId, () => this.#connections.delete(connection));
      this.options.socket(caller, connection.id, false);
    });
    this.options.socket(caller, connection.id, true);
  }

  #hear(connection: Connection, text: RawData): void {
    if (connection.frozen) return;
    connection.heardAt = Date.now();
    const frame = parseFrame(text);
    if (!frame) return;
    const { caller } = connection;
    this.received.push({ at: this.options.now(), user: caller.userId, device: caller.deviceId, frame });
    if (this.received.length > RECEIVED_KEPT) this.received.shift();

    const type = String(frame.type);
    if (type === "ping") connection.socket.send('{"type":"pong"}');
    if (type === "active") {
      this.#watchPresence(caller.userId, () => {
        connection.active = frame.active === true;
      });
    }
    if (type === "viewing") {
      connection.viewing =
        typeof frame.chat === "string"
          ? { chat: frame.chat, until: Date.now() + Number(frame.ttl ?? 15) * 1000 }
          : null;
    }
    for (const handler of this.#handlers.get(type) ?? []) {
      try {
        handler(caller, frame, connection.id);
      } catch (error) {
        console.error(`service: frame "${type}" failed`, error);
      }
    }
  }

  #watchPresence(userId: string, change: () => void): void {
    const before = this.isOnline(userId);
    change();
    const after = this.isOnline(userId);
    if (after !== before) this.options.presence(userId, after);
  }

  #dropSilent(): void {
    const limit = Date.now() - SILENCE_LIMIT_MS;
    for (const { heardAt, socket } of this.#connections) if (heardAt < limit) socket.terminate();
  }
}

export function parseFrame(text: RawData): Frame | null {
  try {
    const frame: unknown = JSON.parse(String(text));
    return frame !== null && typeof frame === "object" && !Array.isArray(frame) ? (frame as Frame) : null;
  } catch {
    return null;
  }
}
