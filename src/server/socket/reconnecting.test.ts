/*
 * Drives a ReconnectingSocket through its public methods while the test plays the server, the
 * network and the clock. Before each test playPage stubs the page and the platform's socket, and
 * Math.random is pinned so that reconnect delays are exact. A test then opens, feeds or drops the
 * newest fake connection, moves the fake time and counts the connections made. Heartbeat and queue
 * are the real ones, so their time limits show up here as sums of milliseconds.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { ReconnectingSocket, reconnectDelay, type SocketOptions } from "./reconnecting";
import { FakeWebSocket, playPage } from "./stand-in";

const HOSTS = ["wss://one", "wss://two"];
let page: ReturnType<typeof playPage>;

beforeEach(() => {
  page = playPage();
  // The factor becomes 0.8 + 0.5 * 0.4 = 1, so the second failure waits exactly 6,000 ms.
  vi.spyOn(Math, "random").mockReturnValue(0.5); // no jitter
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

async function openSocket(options?: SocketOptions, urls: string | string[] = HOSTS) {
  // The limit lies far above the default of 5, which would end the six failures in a row below too
  // early.
  const socket = new ReconnectingSocket(urls, { maxReconnectAttempts: 100, ...options });
  await socket.connect("key");
  FakeWebSocket.last.open();
  return socket;
}

/** A token that arrives when the test says so. */
function laterToken() {
  // The promise runs its callback at once, so this placeholder is already replaced when the
  // function returns.
  let resolve: (token: string) => void = () => {};
  const promise = new Promise<string>((settle) => {
    resolve = settle;
  });
  return { promise, resolve };
}

const made = () => FakeWebSocket.made.length;
const sentTypes = () => FakeWebSocket.last.sent.map((frame) => frame.type);

describe("connecting", () => {
  // A base that has a query gets the token after "&", and an empty token adds nothing to the
  // address.
  it.each([
    ["wss://one", "key", "wss://one?token=key"],
    ["wss://one?v=2", "key", "wss://one?v=2&token=key"],
    ["wss://one", "", "wss://one"],
  ])("to %s with the token %j asks for %s", async (base, token, expected) => {
    await new ReconnectingSocket(base).connect(async () => token);
    expect(FakeWebSocket.last.url).toBe(expected);
  });

  // Each repeated call meets another guard: the token is pending, then the handshake, then the
  // socket is open. The 10 s stay below the 15 s after which a wait counts as stuck.
  it("happens once, however often it is asked for", async () => {
    const socket = new ReconnectingSocket(HOSTS);
    const token = laterToken();
    void socket.connect(() => token.promise);
    void socket.connect();
    token.resolve("key");
    await vi.advanceTimersByTimeAsync(10_000);
    await socket.connect();
    FakeWebSocket.last.open();
    await socket.connect();
    expect(made()).toBe(1);
  });

  it("ends when the socket is closed while the token is on its way", async () => {
    const socket = new ReconnectingSocket(HOSTS);
    const token = laterToken();
    const connecting = socket.connect(() => token.promise);
    // Raises the attempt number, so connect finds its own number outdated once the token arrives
    // and returns before it makes a socket.
    socket.disconnect();
    token.resolve("key");
    await connecting;
    await vi.advanceTimersByTimeAsync(60_000);
    expect(made()).toBe(0);
  });

  it("asks anew for a token that doesn't come within 15 s, and ignores it later", async () => {
    const late = laterToken();
    const source = vi.fn().mockReturnValueOnce(late.promise).mockResolvedValue("fresh");
    void new ReconnectingSocket(HOSTS).connect(source);
    await vi.advanceTimersByTimeAsync(14_999);
    expect(source).toHaveBeenCalledTimes(1);
    // 14,999 + 3,001 = 18,000 ms: the token is given up at 15 s and the first reconnect follows 3
    // s later. The host stays the same, since no handshake was under way.
    await vi.advanceTimersByTimeAsync(3_001);
    late.resolve("late");
    await vi.advanceTimersByTimeAsync(0);
    expect(FakeWebSocket.made.map((ws) => ws.url)).toEqual(["wss://one?token=fresh"]);
  });

  it("leaves a host that swallows the handshake", async () => {
    await new ReconnectingSocket(HOSTS).connect("key");
    const silent = FakeWebSocket.last;
    // 15 s until the handshake is given up plus 3 s of reconnect delay.
    await vi.advanceTimersByTimeAsync(18_000);
    expect(silent.readyState).toBe(3);
    expect(FakeWebSocket.last.url).toBe("wss://two?token=key");
  });
});

describe("reconnecting", () => {
  it("waits longer after each failure and starts afresh after a success", async () => {
    await openSocket({}, "wss://one");
    const delays: number[] = [];
    FakeWebSocket.last.drop();
    for (let i = 0; i < 6; i++) {
      const since = Date.now();
      const before = made();
      // Steps of 500 ms divide all the expected delays evenly, so each one is measured exactly.
      while (made() === before) await vi.advanceTimersByTimeAsync(500);
      delays.push((Date.now() - since) / 1000);
      // Only the last round succeeds, which sets the failure count back to 0: the next wait is 3 s
      // again instead of 30 s. That makes 1 + 6 + 1 = 8 connections.
      if (i === 5) FakeWebSocket.last.open();
      FakeWebSocket.last.drop();
    }
    expect(delays).toEqual([3, 6, 12, 24, 30, 30]);
    await vi.advanceTimersByTimeAsync(3_000);
    expect(made()).toBe(8);
  });

  it("spreads the delay by a fifth either way", () => {
    // The ninth attempt would wait 3,000 * 16 = 48,000 ms and is capped at 30,000, before the
    // random factor of 0.8 to almost 1.2 applies. The spread can therefore exceed the cap.
    vi.mocked(Math.random).mockReturnValueOnce(0).mockReturnValueOnce(0.999999);
    expect([reconnectDelay(9), reconnectDelay(9)]).toEqual([24_000, 36_000]);
  });

  it("stops after the allowed number of failures until somebody needs the socket", async () => {
    await openSocket({ maxReconnectAttempts: 2 });
    // The first round already uses up both reconnects: one at 3 s, whose handshake is given up at
    // 18 s, and one at 24 s, given up at 39 s. The later drops hit a socket whose handlers are
    // gone and change nothing.
    for (let i = 0; i < 3; i++) {
      FakeWebSocket.last.drop();
      await vi.advanceTimersByTimeAsync(60_000);
    }
    expect(made()).toBe(3);
    window.dispatchEvent(new Event("online"));
    await vi.advanceTimersByTimeAsync(0);
    expect(made()).toBe(4);
  });

  it("moves to the next host only when the last one never answered", async () => {
    await openSocket();
    FakeWebSocket.last.drop();
    await vi.advanceTimersByTimeAsync(3_000);
    FakeWebSocket.last.drop();
    await vi.advanceTimersByTimeAsync(6_000);
    FakeWebSocket.last.drop();
    await vi.advanceTimersByTimeAsync(12_000);
    // The first drop follows an open, so "one" is tried again. The next two hit connections that
    // never opened, and each moves the index on, wrapping round after "two".
    expect(FakeWebSocket.made.map((ws) => ws.url.slice(6, 9))).toEqual(["one", "one", "two", "one"]);
  });

  it("survives an address that can't be opened at all", async () => {
    const socket = new ReconnectingSocket(["bad:", "wss://two"]);
    await socket.connect("key");
    socket.send({ type: "call" });
    // The failed constructor has already moved the index to the second host. A send starts a new
    // try only when more than 3,000 ms have passed since the last one, hence the extra
    // millisecond.
    await vi.advanceTimersByTimeAsync(3_001);
    socket.send({ type: "call" });
    await vi.advanceTimersByTimeAsync(0);
    expect(FakeWebSocket.last.url).toBe("wss://two?token=key");
  });

  it("happens at once when somebody looks at the page again, and not before", async () => {
    await openSocket();
    page.setVisible(false);
    FakeWebSocket.last.drop();
    // Being online again doesn't count while the page is hidden; the wake handler returns early.
    window.dispatchEvent(new Event("online"));
    await vi.advanceTimersByTimeAsync(0);
    expect(made()).toBe(1);
    page.setVisible(true);
    await vi.advanceTimersByTimeAsync(0);
    expect(made()).toBe(2);
  });

  it("ends for good with disconnect, which leaves no timer", async () => {
    const socket = await openSocket();
    FakeWebSocket.last.drop();
    const waiting = socket.waitOpen();
    socket.disconnect();
    await waiting;
    page.setVisible(true);
    window.dispatchEvent(new Event("online"));
    // Covers the reconnect timer, the heartbeat and the timeout of waitOpen, which disconnect
    // releases instead of leaving it to run out.
    expect(vi.getTimerCount()).toBe(0);
    expect(made()).toBe(1);
  });
});

describe("a connection that only looks open", () => {
  it("is replaced when nothing comes within 10 s of a ping", async () => {
    await openSocket();
    const frozen = FakeWebSocket.last;
    // The ping goes out after 30 s and silence is declared 10 s later, at 40,000 ms. The old
    // socket loses its handlers first, so its close can't schedule a second reconnect.
    await vi.advanceTimersByTimeAsync(39_999);
    expect(made()).toBe(1);
    await vi.advanceTimersByTimeAsync(1);
    expect([made(), frozen.readyState, frozen.onclose]).toEqual([2, 3, null]);
  });

  it("is found out soon when somebody looks at the page again", async () => {
    await openSocket();
    page.setVisible(false);
    await vi.advanceTimersByTimeAsync(1_000);
    page.setVisible(true);
    // Waking sends a ping with a limit of 4 s instead of 10 s, long before the regular one is due.
    await vi.advanceTimersByTimeAsync(4_000);
    expect(made()).toBe(2);
  });

  it("is kept when any frame comes", async () => {
    await openSocket();
    for (let i = 0; i < 4; i++) {
      await vi.advanceTimersByTimeAsync(30_000);
      // Ordinary frames and pongs alternate, as either must count as a sign of life. The last wait
      // ends at 149 s, just before a fifth ping.
      FakeWebSocket.last.receive(i % 2 ? { type: "pong" } : { type: "typing" });
    }
    await vi.advanceTimersByTimeAsync(29_000);
    expect(made()).toBe(1);
    expect(sentTypes()).toEqual(["ping", "ping", "ping", "ping"]);
  });
});

describe("frames sent while down", () => {
  it("arrive in order with the next open, once", async () => {
    const socket = await openSocket();
    FakeWebSocket.last.drop();
    // 201 frames go into a queue that keeps 200, so the oldest, n = 0, falls out.
    for (let n = 0; n <= 200; n++) socket.send({ type: "call", n });
    await vi.advanceTimersByTimeAsync(3_000);
    FakeWebSocket.last.open();
    const sent = FakeWebSocket.last.sent.map((frame) => frame.n);
    expect([sent.length, sent[0], sent.at(-1)]).toEqual([200, 1, 200]);
    FakeWebSocket.last.drop();
    await vi.advanceTimersByTimeAsync(3_000);
    FakeWebSocket.last.open();
    expect(FakeWebSocket.last.sent).toEqual([]);
  });

  it("are dropped after 20 s", async () => {
    const socket = new ReconnectingSocket(HOSTS);
    socket.send({ type: "old" });
    await vi.advanceTimersByTimeAsync(1);
    socket.send({ type: "young" });
    // At the open the first frame is 20,000 ms old and the second 19,999, so a frame of exactly 20
    // s is already too old.
    await vi.advanceTimersByTimeAsync(19_999);
    await socket.connect("key");
    FakeWebSocket.last.open();
    expect(sentTypes()).toEqual(["young"]);
  });

  it("bring the connection back at once, unless they are worth nothing later", async () => {
    const socket = await openSocket();
    // Puts the last try more than 3 s back; otherwise a send would only queue its frame and leave
    // the reconnect to the timer.
    await vi.advanceTimersByTimeAsync(4_000);
    FakeWebSocket.last.drop();
    socket.send({ type: "viewing" });
    await vi.advanceTimersByTimeAsync(0);
    expect(made()).toBe(1);
    socket.send({ type: "call" });
    await vi.advanceTimersByTimeAsync(0);
    expect(made()).toBe(2);
    FakeWebSocket.last.open();
    expect(sentTypes()).toEqual(["call"]);
  });
});

describe("frames received", () => {
  it("reach the listener whole, but for pongs and rubbish", async () => {
    const onMessage = vi.fn();
    await openSocket({ onMessage });
    // The first three fail in parsing or as something other than a plain object. The error is
    // caught for each frame, so those behind still arrive.
    for (const frame of ["{", "null", "[]", { type: "pong" }, { type: "new", data: { id: 1 } }]) {
      FakeWebSocket.last.receive(frame);
    }
    expect(onMessage.mock.calls).toEqual([[{ type: "new", data: { id: 1 } }]]);
  });
});

describe("asking about the connection", () => {
  it("measures the round trip, or gives up", async () => {
    const socket = await openSocket();
    const measured = socket.measureRtt();
    await vi.advanceTimersByTimeAsync(120);
    FakeWebSocket.last.receive({ type: "pong" });
    expect(await measured).toBe(120);
    const lost = socket.measureRtt();
    // The default limit of measureRtt. On a closed socket it gives null without waiting.
    await vi.advanceTimersByTimeAsync(4_000);
    expect(await lost).toBe(null);
    FakeWebSocket.last.drop();
    expect(await socket.measureRtt()).toBe(null);
  });

  it("waits for the next open, but not for ever", async () => {
    const socket = new ReconnectingSocket(HOSTS);
    const done = vi.fn();
    void socket.waitOpen().then(done);
    await vi.advanceTimersByTimeAsync(4_999);
    expect(done).not.toHaveBeenCalled();
    await vi.advanceTimersByTimeAsync(1);
    expect(done).toHaveBeenCalledOnce();
    // The clock stands still from here on, so only the open can settle this promise.
    const opened = socket.waitOpen(60_000);
    await socket.connect("key");
    FakeWebSocket.last.open();
    await opened;
  });
});
