/*
 * Replaces the clock, window, document and WebSocket with ones that a test controls. Each fake
 * connection enters itself in a static list shared by the whole class, and playPage empties that
 * list, so call it before each test makes connections. The client sets the handlers; open, receive
 * and drop then call them in place of a server.
 */
import { vi } from "vitest";

/** Plays the platform's socket: a test opens, answers and breaks the connections that the client makes. */
export class FakeWebSocket {
  static made: FakeWebSocket[] = [];
  static get last(): FakeWebSocket {
    return FakeWebSocket.made.at(-1)!;
  }

  readyState = 0;
  onopen: (() => void) | null = null;
  onmessage: ((event: { data: string }) => void) | null = null;
  onerror: (() => void) | null = null;
  onclose: (() => void) | null = null;
  sent: Array<Record<string, unknown>> = [];

  constructor(readonly url: string) {
    // Throws before the entry in the list, so a bad address doesn't count as made.
    if (url.startsWith("bad:")) throw new SyntaxError("not an address");
    FakeWebSocket.made.push(this);
  }

  send(text: string): void {
    this.sent.push(JSON.parse(text));
  }
  /**
   * Calls no onclose, unlike drop: only the test decides when the client hears of an end.
   */
  close(): void {
    this.readyState = 3;
  }

  open(): void {
    this.readyState = 1;
    this.onopen?.();
  }
  receive(frame: unknown): void {
    // Strings pass unchanged, which lets a test deliver broken JSON.
    this.onmessage?.({ data: typeof frame === "string" ? frame : JSON.stringify(frame) });
  }
  drop(): void {
    this.readyState = 3;
    this.onclose?.();
  }
}

/** A visible page whose clock the test moves. */
export function playPage(): { setVisible: (visible: boolean) => void } {
  vi.useFakeTimers();
  FakeWebSocket.made = [];
  const page = Object.assign(new EventTarget(), { visibilityState: "visible", getElementById: () => null });
  vi.stubGlobal("window", new EventTarget());
  vi.stubGlobal("document", page);
  vi.stubGlobal("WebSocket", FakeWebSocket);
  // the client reports every drop there
  for (const level of ["debug", "warn", "error"] as const)
    vi.spyOn(console, level).mockImplementation(() => {});
  return {
    setVisible(visible) {
      page.visibilityState = visible ? "visible" : "hidden";
      page.dispatchEvent(new Event("visibilitychange"));
    },
  };
}
