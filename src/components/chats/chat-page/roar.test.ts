/*
 * Runs the roar code over a fake socket and fake timers, and compares the messages sent, in order,
 * as chat and state.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { connectUserSocket, disconnectUserSocket } from "@/server/socket";
import { openChat } from "@/stores/chats";
import { endRoarWithChat, roarAt } from "./roar";

let sent: string[] = [];
let stop: () => void;

class FakeSocket {
  static last: FakeSocket;
  readyState = 0;
  onopen = () => {};
  constructor() {
    FakeSocket.last = this;
  }
  send(text: string) {
    const { type, chat, on } = JSON.parse(text);
    if (type === "rov") sent.push(`${chat} ${on}`);
  }
  close() {}
}

beforeEach(async () => {
  vi.useFakeTimers();
  vi.spyOn(console, "debug").mockImplementation(() => {});
  vi.stubGlobal("WebSocket", FakeSocket);
  connectUserSocket("me");
  await vi.advanceTimersByTimeAsync(0);
  // 1 is the open state of a WebSocket; it is set before `onopen`, so a handler that checks it
  // finds the socket open.
  FakeSocket.last.readyState = 1;
  FakeSocket.last.onopen();
  openChat.set({ id: "anna" });
  sent = [];
  stop = endRoarWithChat();
});
afterEach(() => {
  stop();
  disconnectUserSocket();
  vi.useRealTimers();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

it("roars until the button is let go", () => {
  roarAt("anna", true);
  // With a repeat every 400 ms, 900 ms give sends at 0, 400 and 800: three times true. The second
  // 900 ms show that nothing follows the stop.
  vi.advanceTimersByTime(900);
  roarAt("anna", false);
  vi.advanceTimersByTime(900);
  expect(sent).toEqual(["anna true", "anna true", "anna true", "anna false"]);
});

it("stops where it roared when that chat closes under the finger", () => {
  roarAt("anna", true);
  openChat.set({ id: "boris" });
  // The roar at anna has ended with the switch, so this release finds none running and sends
  // nothing to boris.
  roarAt("boris", false);
  vi.advanceTimersByTime(900);
  expect(sent).toEqual(["anna true", "anna false"]);
});
