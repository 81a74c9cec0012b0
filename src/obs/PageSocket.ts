const PING_MS = 25_000;
const RETRY_MS = 3000;

export type Frame = { type?: string } & Record<string, unknown>;

/** The page's connection to the server, for as long as the key in its link is valid. */
export class PageSocket {
  #socket: WebSocket | null = null;
  #isOver = false;

  constructor(
    private readonly address: string,
    private readonly events: { opened(): void; closed(): void; frame(frame: Frame): void },
  ) {
    setInterval(() => this.send({ type: "ping" }), PING_MS);
  }

  get isOpen(): boolean {
    return this.#socket?.readyState === WebSocket.OPEN;
  }

  connect(): void {
    try {
      this.#socket = new WebSocket(this.address);
    } catch {
      // the browser refuses the address
      this.#retry();
      return;
    }
    this.#socket.onopen = () => this.events.opened();
    this.#socket.onclose = () => this.#retry();
    this.#socket.onmessage = ({ data }) => {
      const frame = read(data);
      if (frame) this.events.frame(frame);
    };
  }

  send(frame: Frame): void {
    if (this.isOpen) this.#socket?.send(JSON.stringify(frame));
  }

  /** The key is no longer valid: ends the connection for good. */
  end(): void {
    this.#isOver = true;
    this.#socket?.close();
  }

  #retry(): void {
    if (this.#isOver) return;
    this.events.closed();
    setTimeout(() => this.connect(), RETRY_MS);
  }
}

function read(text: unknown): Frame | null {
  try {
    const frame: unknown = JSON.parse(String(text));
    return typeof frame === "object" ? (frame as Frame | null) : null;
  } catch {
    return null;
  }
}
