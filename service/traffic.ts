import type { Socket } from "node:net";
import { text as textOf } from "node:stream/consumers";
import { RESPONSE_ALREADY_SENT } from "@hono/node-server/utils/response";
import type { Context, MiddlewareHandler } from "hono";
import type { ContentfulStatusCode } from "hono/utils/http-status";
import type { Env } from "./context";

const REQUESTS_KEPT = 2_000;
const LARGEST_READ_BYTES = 32 * 1024 ** 2;

/** One request that the service received. */
export interface LoggedRequest {
  at: string;
  /** Which of the five ports: mirrors 0 to 2, primary 3, backup 4. */
  host: number;
  method: string;
  /** Without "/api". */
  path: string;
  query: Record<string, string>;
  headers: Record<string, string>;
  user: string | null;
  /** JSON as it came; a form as its fields, files by name and size. */
  body: unknown;
  /** 0 when the connection was cut. */
  status: number;
  durationMs: number;
}

/** What to do with a coming request. */
export interface Intervention {
  /** Only at this port. */
  host?: number;
  /** How many requests it concerns; one unless said otherwise. */
  times?: number;
  /** Keeps the answer back for so long. */
  delayMs?: number;
  /** Answers this in place of the real answer; nothing is stored. */
  status?: number;
  body?: unknown;
  headers?: Record<string, string>;
  /**
   * Breaks the connection, before anything is stored or after. Browsers repeat by themselves what was cut without a
   * word of an answer; not so when that breaks off in the middle.
   */
  cut?: "before" | "after" | "midway";
  /** Leaves out what lets pages of other origins read the answer. */
  withoutPermission?: boolean;
  /** Waits for `release`: with the answer, or before anything is stored. */
  hold?: "answer" | "request";
}

interface Planned extends Intervention {
  request: string;
  left: number;
}

/** How one of the five ports behaves. */
export interface HostState {
  /** Breaks every connection. */
  dead: boolean;
  delayMs: number;
  /** Answers 403 to everything, as a blocked mirror does. */
  forbidden: boolean;
}

/** Sees every request before the service does: keeps the log, and plays what networks and servers do wrong. */
export class Traffic {
  readonly requests: LoggedRequest[] = [];
  readonly hosts: HostState[];
  #planned: Planned[] = [];
  #held: Array<{ request: string; go: () => void }> = [];
  #waiting: Array<{ request: string; tell: () => void }> = [];
  readonly #sockets = new Map<Socket, number>();

  constructor(
    hosts: number,
    private readonly now: () => string,
  ) {
    this.hosts = Array.from({ length: hosts }, () => ({ dead: false, delayMs: 0, forbidden: false }));
  }

  /**
   * `request` is a method and a path without "/api", such as "POST /messages/"; "*" stands for one piece of
   * the path, "* /…" for every method.
   */
  plan(request: string, intervention: Intervention): void {
    this.#planned.push({ ...intervention, request, left: intervention.times ?? 1 });
  }

  /** Lets go what is held for this request, and forgets what was still planned for it. */
  release(request?: string): void {
    const isMeant = (entry: { request: string }) => !request || entry.request === request;
    this.#planned = this.#planned.filter((planned) => !isMeant(planned));
    const free = this.#held.filter(isMeant);
    this.#held = this.#held.filter((held) => !isMeant(held));
    for (const { go } of free) go();
  }

  whenHeld(request: string): Promise<void> {
    if (this.#held.some((held) => held.request === request)) return Promise.resolve();
    return new Promise((tell) => this.#waiting.push({ request, tell }));
  }

  /** The log, oldest first; of one kind of request when it is named. */
  find(request?: string): LoggedRequest[] {
    return this.requests.filter(({ method, path }) => !request || isRequest(request, method, path));
  }

  /** Remembers an open connection, so that a port can die with what it carries. */
  watch(host: number, socket: Socket): void {
    if (this.hosts[host]?.dead) socket.destroy();
    this.#sockets.set(socket, host);
    socket.on("close", () => this.#sockets.delete(socket));
  }

  cutHost(dead: number): void {
    for (const [socket, host] of this.#sockets) if (host === dead) socket.destroy();
  }

  reset(): void {
    this.release();
    this.requests.length = 0;
    for (const host of this.hosts) Object.assign(host, { dead: false, delayMs: 0, forbidden: false });
  }

  readonly handle: MiddlewareHandler<Env> = async (c, next): Promise<void> => {
    const start = Date.now();
    const entry: LoggedRequest = {
      at: this.now(),
      host: c.env.host,
      method: c.req.method,
      path: c.req.path.replace(/^\/api(?=\/)/, ""),
      query: c.req.query(),
      headers: c.req.header(),
      user: c.get("caller")?.userId ?? null,
      body: await readBody(c),
      status: 0,
      durationMs: 0,
    };
    this.requests.push(entry);
    if (this.requests.length > REQUESTS_KEPT) this.requests.shift();
    const answer = await this.#answer(c, next, entry);
    if (answer) {
      c.res = undefined; // else the headers of the real answer are laid over this one
      c.res = answer;
    }
    entry.status = answer === RESPONSE_ALREADY_SENT ? 0 : c.res.status;
    entry.durationMs = Date.now() - start;
  };

  async #answer(c: Context<Env>, next: () => Promise<void>, entry: LoggedRequest): Promise<Response | null> {
    const host = this.hosts[entry.host];
    if (host?.delayMs) await wait(host.delayMs);
    if (host?.forbidden && entry.method !== "OPTIONS") return c.json({ detail: "Forbidden" }, 403);
    const plan = entry.method === "OPTIONS" ? undefined : this.#take(entry);
    if (!plan) {
      await next();
      return null;
    }
    if (plan.hold === "request") await this.#hold(plan.request);
    if (plan.cut === "before") return cut(c);
    if (plan.withoutPermission) c.set("isClosedToPages", true);
    if (plan.status === undefined) await next();
    if (plan.delayMs) await wait(plan.delayMs);
    if (plan.hold === "answer") await this.#hold(plan.request);
    if (plan.cut === "after") return cut(c);
    if (plan.cut === "midway") return cut(c, "HTTP/1.1 201 Created\r\nContent-Length: 99\r\n\r\n{");
    return plan.status === undefined
      ? null
      : c.json(plan.body ?? {}, plan.status as ContentfulStatusCode, plan.headers);
  }

  #take({ host, method, path }: LoggedRequest): Planned | undefined {
    const plan = this.#planned.find(
      (planned) =>
        (planned.host === undefined || planned.host === host) && isRequest(planned.request, method, path),
    );
    if (plan && --plan.left <= 0) this.#planned = this.#planned.filter((other) => other !== plan);
    return plan;
  }

  #hold(request: string): Promise<void> {
    for (const waiting of this.#waiting) if (waiting.request === request) waiting.tell();
    this.#waiting = this.#waiting.filter((waiting) => waiting.request !== request);
    return new Promise((go) => this.#held.push({ request, go }));
  }
}

function isRequest(wanted: string, method: string, path: string): boolean {
  const [wantedMethod = "", wantedPath = ""] = wanted.split(" ");
  if (wantedMethod !== "*" && wantedMethod !== method) return false;
  const pieces = path.split("/");
  const wantedPieces = wantedPath.split("/");
  return (
    pieces.length === wantedPieces.length &&
    wantedPieces.every((piece, i) => (piece === "*" ? pieces[i] !== "" : piece === pieces[i]))
  );
}

function cut(c: Context<Env>, said = ""): Response {
  const { socket } = c.env.incoming;
  if (said) socket.write(said, () => socket.destroy());
  else socket.destroy();
  return RESPONSE_ALREADY_SENT;
}

function wait(ms: number): Promise<void> {
  return new Promise((resolve) => setTimeout(resolve, ms));
}

/** Reading it here costs nothing later: the request keeps what was read. */
async function readBody(c: Context<Env>): Promise<unknown> {
  const type = c.req.header("Content-Type") ?? "";
  // a file that will be refused for its size must not be read first
  if (Number(c.req.header("Content-Length") ?? 0) > LARGEST_READ_BYTES) return null;
  try {
    if (type.includes("application/json")) {
      // straight from Node's own stream: as a web stream it takes as long as all the rest of sending a message
      const text = textOf(c.env.incoming);
      Object.assign(c.req.bodyCache, { text });
      return JSON.parse((await text) || "null");
    }
    if (type.includes("multipart/form-data")) {
      const fields: Record<string, unknown> = {};
      for (const [name, value] of await c.req.formData()) {
        fields[name] = typeof value === "string" ? value : { name: value.name, size: value.size };
      }
      return fields;
    }
  } catch {
    // a body that can't be read is the resource's business
  }
  return null;
}
