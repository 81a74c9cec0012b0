/*
 * Checks `NativeWebSocket` against a fake plugin whose events the tests send by hand. `start`
 * opens a connection and logs what its handlers hear, `settle` lets the asynchronous set-up
 * finish, and `tell` then plays the plugin's reports. Sockets started in one test share the
 * module's listeners; the next test begins with none.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";

type Listener = (event: { id: string; data?: string; message?: string }) => void;

/** The phone app's side of the connections. */
function playPlugin() {
  const listeners = new Map<string, Listener[]>();
  return {
    listeners,
    addListener: vi.fn(async (name: string, listener: Listener) => {
      listeners.set(name, [...(listeners.get(name) ?? []), listener]);
      return {
        remove: () =>
          void listeners.set(
            name,
            (listeners.get(name) ?? []).filter((l) => l !== listener),
          ),
      };
    }),
    connect: vi.fn(async (_: { id: string; url: string; origin: string; userAgent: string }) => {}),
    send: vi.fn(async (_: { id: string; data: string }) => {}),
    close: vi.fn(async (_: { id: string }) => {}),
    // Reaches every listener of that name, whichever connection the event is for: sorting by id is
    // left to the code under test.
    tell(name: string, event: Parameters<Listener>[0]) {
      for (const listener of listeners.get(name) ?? []) listener(event);
    },
  };
}

let plugin: ReturnType<typeof playPlugin>;

async function start() {
  const { NativeWebSocket } = await import("./native");
  // The handlers can be set after construction, because connecting waits for the listeners first.
  const socket = new NativeWebSocket("wss://one", plugin);
  const log: string[] = [];
  socket.onopen = () => log.push("open");
  socket.onmessage = ({ data }) => log.push(data);
  socket.onerror = ({ message }) => log.push(`error ${message}`);
  socket.onclose = () => log.push("close");
  return { socket, log, id: socket.id };
}

/**
 * An immediate runs after the pending promise callbacks, so the whole chain from listening to
 * connecting is through by then.
 */
const settle = () => new Promise((resolve) => setImmediate(resolve));

beforeEach(() => {
  vi.resetModules();
  vi.stubGlobal("location", { origin: "app://velk" });
  vi.stubGlobal("navigator", { userAgent: "Phone" });
  plugin = playPlugin();
});
afterEach(() => vi.unstubAllGlobals());

it("carries frames both ways, each to its own connection", async () => {
  const first = await start();
  const second = await start();
  await settle();
  // Four event names, registered once for both sockets, not eight.
  expect(plugin.addListener).toHaveBeenCalledTimes(4);
  expect(plugin.connect.mock.calls[0]).toEqual([
    { id: first.id, url: "wss://one", origin: "app://velk", userAgent: "Phone" },
  ]);

  // Before "open" frames are dropped in both directions, not kept.
  first.socket.send("too early");
  plugin.tell("message", { id: first.id, data: "too early" });
  plugin.tell("open", { id: first.id });
  plugin.tell("message", { id: first.id, data: "hello" });
  first.socket.send("hi");
  plugin.tell("error", { id: first.id });
  plugin.tell("close", { id: first.id });
  // The second report changes nothing: `onclose` is called once.
  plugin.tell("close", { id: first.id });
  expect(first.log).toEqual(["open", "hello", "error ", "close"]);
  expect(plugin.send.mock.calls).toEqual([[{ id: first.id, data: "hi" }]]);
  expect(second.log).toEqual([]);
});

it("never connects when closed before the plugin was ready", async () => {
  const { socket, log } = await start();
  // The listeners aren't ready yet; `#start` notices the close after its wait and ends without
  // connecting.
  socket.close();
  await settle();
  expect([log, socket.readyState, plugin.connect.mock.calls]).toEqual([["close"], 3, []]);
});

it("ends closed when the plugin can't connect or close", async () => {
  plugin.connect.mockRejectedValueOnce(new Error("no route"));
  const failed = await start();
  await settle();
  expect(failed.log).toEqual(["error no route", "close"]);

  // With the request to close refused, no "close" event will come, so the socket has to end by
  // itself.
  plugin.close.mockRejectedValueOnce(new Error("gone"));
  const open = await start();
  await settle();
  plugin.tell("open", { id: open.id });
  open.socket.close();
  await settle();
  expect(open.log).toEqual(["open", "close"]);
});

it("hears every message once, also when listening worked only at the second try", async () => {
  // One of four registrations fails. The other three must be removed, or "hello" would be logged
  // twice after the second try.
  plugin.addListener.mockRejectedValueOnce(new Error("not ready"));
  const failed = await start();
  await settle();
  expect(failed.log).toEqual(["error not ready", "close"]);
  const { id, log } = await start();
  await settle();
  plugin.tell("open", { id });
  plugin.tell("message", { id, data: "hello" });
  expect(log).toEqual(["open", "hello"]);
});
