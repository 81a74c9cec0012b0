import { type ChildProcess, spawn } from "node:child_process";
import type { Readable, Writable } from "node:stream";

type Params = Record<string, unknown>;
type Answer = { resolve(result: Params): void; reject(error: Error): void };
/**
 * Gets the events of all pages, and with an empty session those of the browser itself; "closed" when the browser is
 * gone.
 */
export type OnEvent = (method: string, params: never, sessionId: string) => void;

interface Message {
  id?: number;
  method?: string;
  params?: Params;
  sessionId?: string;
  result?: Params;
  error?: { message: string };
}

/** Speaks to a browser through two pipes: each message is JSON that ends with a zero byte. */
export class DevTools {
  readonly process: ChildProcess;
  readonly #out: Writable;
  readonly #onEvent: OnEvent;
  readonly #waiting = new Map<number, Answer>();
  #count = 0;
  #isClosed = false;

  constructor(program: string, args: readonly string[], onEvent: OnEvent) {
    this.#onEvent = onEvent;
    this.process = spawn(program, ["--remote-debugging-pipe", ...args], {
      stdio: ["ignore", "ignore", "ignore", "pipe", "pipe"],
    });
    this.#out = this.process.stdio[3] as Writable;
    const input = this.process.stdio[4] as Readable;
    this.#out.on("error", () => {}); // the end of the process says it too
    this.process.on("error", () => this.#close());
    input.on("close", () => this.#close());

    let rest = "";
    input.setEncoding("utf8").on("data", (chunk: string) => {
      const messages = (rest + chunk).split("\0");
      rest = messages.pop() ?? "";
      for (const message of messages) this.#receive(JSON.parse(message));
    });
  }

  #receive({ id, method, params = {}, sessionId = "", result = {}, error }: Message): void {
    if (method) this.#onEvent(method, params as never, sessionId);
    const answer = id === undefined ? undefined : this.#waiting.get(id);
    if (id === undefined || !answer) return;
    this.#waiting.delete(id);
    if (error) answer.reject(new Error(error.message));
    else answer.resolve(result);
  }

  #close(): void {
    if (this.#isClosed) return;
    this.#isClosed = true;
    for (const { reject } of this.#waiting.values()) reject(new Error("the browser has closed"));
    this.#waiting.clear();
    this.#onEvent("closed", {} as never, "");
  }

  /** Fails when the browser refuses, and when it closes meanwhile. */
  send<Result = Params>(method: string, params: Params = {}, sessionId?: string): Promise<Result> {
    if (this.#isClosed) return Promise.reject(new Error("the browser has closed"));
    const id = ++this.#count;
    this.#out.write(`${JSON.stringify({ id, method, params, sessionId })}\0`);
    return new Promise((resolve, reject) => {
      this.#waiting.set(id, { resolve: resolve as Answer["resolve"], reject });
    });
  }
}
