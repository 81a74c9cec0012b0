import { expect, it } from "vitest";
import { areCallsWanted, type CallEvent, listenForCalls, startCall } from "./waiting";

it("asks for the engines with the first call, and hands over what has waited for them", () => {
  expect(areCallsWanted.get()).toBe(false);
  startCall("chat");
  expect(areCallsWanted.get()).toBe(true);
  const heard: CallEvent[] = [];
  listenForCalls((event) => heard.push(event))();
  expect(heard).toEqual([{ kind: "start", chatId: "chat" }]);
});
