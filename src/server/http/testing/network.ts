import { vi } from "vitest";

/** A request as the network sees it. */
export interface SentRequest {
  method: string;
  origin: string;
  path: string;
  headers: Headers;
  body: unknown;
  /** Its place among the requests to the same path, from 1. */
  count: number;
}

/**
 * What the network does with a request: an answer, a broken connection, or nothing at all. "working": a form has arrived
 * whole, and nothing is heard of it.
 */
export type Answer =
  { status?: number; json?: unknown; text?: string; afterMs?: number } | "cut" | "silence" | "working";

const cutConnection = () => new TypeError("Failed to fetch");

/** Stands in for the network: `fetch` and `XMLHttpRequest` both end here. */
export class Network {
  readonly requests: SentRequest[] = [];

  constructor(public answer: (request: SentRequest) => Answer) {
    const network = this;
    vi.stubGlobal("fetch", (url: string, options: RequestInit = {}) => network.#fetch(url, options));
    vi.stubGlobal(
      "XMLHttpRequest",
      class extends FakeXhr {
        override network = network;
      },
    );
  }

  /** "POST cdn1 /api/messages/" for each request, without the health probes unless asked for. */
  log(pattern = /^(?!.*\/health$)/): string[] {
    return this.requests
      .map(({ method, origin, path }) => `${method} ${new URL(origin).hostname.split(".")[0]} ${path}`)
      .filter((line) => pattern.test(line));
  }

  receive(url: string, method: string, headers: HeadersInit | undefined, body: unknown): Answer {
    const { origin, pathname: path } = new URL(url);
    const count = this.requests.filter((request) => request.path === path).length + 1;
    const request = { method, origin, path, headers: new Headers(headers), body, count };
    this.requests.push(request);
    return this.answer(request);
  }

  #fetch(url: string, { method = "GET", headers, body, signal }: RequestInit): Promise<Response> {
    return new Promise((resolve, reject) => {
      if (signal?.aborted) return reject(signal.reason);
      signal?.addEventListener("abort", () => reject(signal.reason));
      const answer = this.receive(url, method, headers, body);
      if (answer === "silence" || answer === "working") return;
      if (answer === "cut") return reject(cutConnection());
      const { status = 200, json = {}, text = JSON.stringify(json), afterMs = 0 } = answer;
      const reply = new Response(status === 204 || status === 304 ? null : text, { status });
      if (afterMs > 0) setTimeout(() => resolve(reply), afterMs);
      else resolve(reply);
    });
  }
}

class FakeXhr {
  network!: Network;
  upload: { onprogress?: (event: object) => void } = {};
  onload?: () => void;
  onerror?: () => void;
  onabort?: () => void;
  onloadend?: () => void;
  status = 0;
  responseText = "";
  #method = "";
  #url = "";
  #headers = new Headers();
  #isOver = false;

  open(method: string, url: string): void {
    this.#method = method;
    this.#url = url;
  }

  setRequestHeader(name: string, value: string): void {
    this.#headers.set(name, value);
  }

  send(body: unknown): void {
    const answer = this.network.receive(this.#url, this.#method, this.#headers, body);
    this.upload.onprogress?.({ lengthComputable: true, loaded: 1, total: 2 });
    if (answer === "silence") return;
    if (answer === "working") {
      this.upload.onprogress?.({ lengthComputable: true, loaded: 2, total: 2 });
      return;
    }
    queueMicrotask(() => {
      if (this.#isOver) return;
      if (answer === "cut") return this.#end(this.onerror);
      this.upload.onprogress?.({ lengthComputable: true, loaded: 2, total: 2 });
      this.status = answer.status ?? 200;
      this.responseText = answer.text ?? JSON.stringify(answer.json ?? {});
      this.#end(this.onload);
    });
  }

  abort(): void {
    if (!this.#isOver) this.#end(this.onabort);
  }

  #end(tell?: () => void): void {
    this.#isOver = true;
    tell?.();
    this.onloadend?.();
  }
}

/** The tokens' storage, empty or filled. */
export function fakeStorage(entries: Record<string, string> = {}): Map<string, string> {
  const stored = new Map(Object.entries(entries));
  vi.stubGlobal("localStorage", {
    getItem: (name: string) => stored.get(name) ?? null,
    setItem: (name: string, value: string) => void stored.set(name, value),
    removeItem: (name: string) => void stored.delete(name),
  });
  return stored;
}

/** An access token that ends in so many seconds. */
export function makeToken(lifeSeconds: number, name = "token"): string {
  const payload = { exp: Math.floor(Date.now() / 1000) + lifeSeconds, name };
  return ["e30", Buffer.from(JSON.stringify(payload)).toString("base64url"), "signature"].join(".");
}

/** The transport as it is after a page load: its origin, its shared reads and its queue are its own. */
export async function loadTransport(): Promise<typeof import("../index")> {
  vi.resetModules();
  return import("../index");
}
