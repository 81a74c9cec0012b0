/*
 * Checks the layer that keeps one socket for the signed-in user and passes its frames and changes
 * on. The current socket, the subscribers and the watchers live in module state that outlasts a
 * test, so each test ends with a disconnect and takes back its own subscriptions. Frames enter
 * through the fake connection and pass the session check before they reach the subscribers.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { raise } from "@/platform/events";
import { connectUserSocket, disconnectUserSocket, getUserSocket, subscribeSocket, watchUserSocket } from ".";
import { endsSessionOf } from "./revocation";
import { FakeWebSocket, playPage } from "./stand-in";

let page: ReturnType<typeof playPage>;

beforeEach(() => {
  page = playPage();
});
afterEach(() => {
  // Comes first, while the stubbed window and document are still there to have the listeners
  // removed.
  disconnectUserSocket();
  vi.useRealTimers();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

async function open(userId = "u1") {
  const socket = connectUserSocket(userId);
  // The token comes from an async function, so the fake connection exists only after pending
  // promises have run.
  await vi.advanceTimersByTimeAsync(0);
  FakeWebSocket.last.open();
  return socket;
}

it("there is one socket a user, and watchers see every change", async () => {
  const seen: unknown[] = [];
  const stop = watchUserSocket((_, userId) => seen.push(userId));
  // A watcher is told at once on subscribing, so this one throws right here and is then taken off
  // by the trailing call.
  watchUserSocket(() => {
    throw new Error("a broken watcher");
  })();
  const first = await open();
  expect(connectUserSocket("u1")).toBe(first);
  const second = connectUserSocket("u2");
  expect([getUserSocket() === second, first.isConnected()]).toEqual([true, false]);
  disconnectUserSocket();
  stop();
  connectUserSocket("u3");
  // The first null is the state at subscribing. Changing from u1 to u2 reports null in between,
  // asking again for u1 reports nothing, and u3 comes after the stop.
  expect(seen).toEqual([null, "u1", null, "u2", null]);
});

it("says on every open, and whenever it changes, whether the page is on screen", async () => {
  const opened = vi.fn();
  window.addEventListener("velk:socket-open", opened);
  await open();
  expect(opened).toHaveBeenCalledOnce();
  page.setVisible(false);
  const { sent } = FakeWebSocket.last;
  expect(sent.map(({ type, active }) => [type, active])).toEqual([
    ["active", true],
    ["active", false],
  ]);
  expect(sent[0]?.device).toBeTruthy();
});

it("brings frames to every subscriber, also behind a broken one, across sockets", async () => {
  const frames: unknown[] = [];
  const stopBroken = subscribeSocket(() => {
    throw new Error("a broken handler");
  });
  const stop = subscribeSocket((frame) => frames.push(frame.type));
  await open("u1");
  FakeWebSocket.last.receive({ type: "one" });
  // A new user means a new socket, but the subscribers belong to the module and stay.
  await open("u2");
  FakeWebSocket.last.receive({ type: "two" });
  stop();
  FakeWebSocket.last.receive({ type: "three" });
  stopBroken();
  expect(frames).toEqual(["one", "two"]);
});

it.each(["call_signal", "obs_signal"])("takes nothing in a %s for a word of the server", async (type) => {
  const frames: unknown[] = [];
  const stop = subscribeSocket(({ data }) => frames.push(data));
  const socket = await open();
  FakeWebSocket.last.receive({ type, data: { type: "session_revoked", all_except: "", kind: "hello" } });
  // With its type left in, this data would end the session, as it spares only another device. The
  // type is deleted before the check, and subscribers get the rest.
  FakeWebSocket.last.receive({
    type,
    data: { type: "session_revoked", all_except: "theirs", kind: "hello" },
  });
  stop();
  expect([frames, getUserSocket()]).toEqual([
    [
      { all_except: "", kind: "hello" },
      { all_except: "theirs", kind: "hello" },
    ],
    socket,
  ]);
});

it.each(["velk:session-cleared", "velk:force-logout"] as const)("closes on %s", async (name) => {
  const socket = await open();
  if (name === "velk:force-logout") raise(name, { reason: "revoked" });
  else raise(name);
  expect([getUserSocket(), socket.isConnected()]).toEqual([null, false]);
  // Neither the heartbeat nor a reconnect may outlive the session.
  expect(vi.getTimerCount()).toBe(0);
});

describe("a frame ends this device's session", () => {
  // An all_except that is empty or no string spares this device, so only its own device_id or a
  // different, non-empty all_except ends the session.
  it.each([
    [{ type: "session_revoked", device_id: "mine" }, true],
    [{ type: "session_revoked", device_id: "other" }, false],
    [{ type: "session_revoked", all_except: "other" }, true],
    [{ type: "session_revoked", all_except: "mine" }, false],
    [{ type: "session_revoked", device_id: "other", all_except: "" }, false],
    [{ type: "session_revoked", all_except: null }, false],
    [{ type: "new_message", device_id: "mine" }, false],
    [null, false],
  ])("%j: %s", (data, expected) => {
    // The outer type plays no part; the decision rests on the data alone.
    expect(endsSessionOf("mine", { type: "notification", data })).toBe(expected);
  });
});
