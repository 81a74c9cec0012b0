/*
 * Checks what becomes of a call started before the engines are there: it is kept for the first
 * listener, or given up with a toast once the wait is over.
 */
import { expect, it, vi } from "vitest";
import { toasts } from "@/platform/toast";
import { areCallsWanted, type CallEvent, listenForCalls, startCall } from "./waiting";

const setOnline = (onLine: boolean) => vi.stubGlobal("navigator", { onLine });

// Has to run before the other tests, as startCall sets areCallsWanted.
it("asks for the engines with the first call, and hands over what has waited for them", () => {
  setOnline(true);
  expect(areCallsWanted.get()).toBe(false);
  startCall("chat");
  expect(areCallsWanted.get()).toBe(true);
  const heard: CallEvent[] = [];
  // The listener is removed at once by the trailing call, so the event must arrive during
  // listenForCalls itself.
  listenForCalls((event) => heard.push(event))();
  expect(heard).toEqual([{ kind: "start", chatId: "chat" }]);
});

it.each([
  ["without a network", false, 1000],
  ["from a silent server", true, 8000],
])("tells whoever presses that no engines come %s, and doesn't call later", (_, isOnline, waitMs) => {
  setOnline(isOnline);
  toasts.set([]);
  // Faked before startCall, so that its wait runs on the fake clock.
  vi.useFakeTimers();
  startCall("chat");
  vi.advanceTimersByTime(waitMs);
  vi.useRealTimers();
  expect(toasts.get()).toMatchObject([{ text: "Нет соединения с сервером" }]);
  const listen = vi.fn();
  listenForCalls(listen)();
  expect(listen).not.toHaveBeenCalled();
});
