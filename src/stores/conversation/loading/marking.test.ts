/*
 * Follows a chat with one unread message through a stubbed browser and server, first without focus
 * and then with it, and counts the requests that mark the chat as read.
 */
import { afterEach, expect, it, vi } from "vitest";
import { ownProfile } from "@/stores/profile";
import { conversationOf } from "../conversations";
import { followConversation } from "./following";

/**
 * Held out here so that the following ends even when an expectation fails midway.
 */
let stop = () => {};
afterEach(() => {
  stop();
  vi.useRealTimers();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

it("marks a chat as read only while somebody looks at it", async () => {
  let isFocused = false;
  const page = new EventTarget();
  const screen = { visibilityState: "visible", hasFocus: () => isFocused };
  vi.stubGlobal("window", page);
  vi.stubGlobal("document", Object.assign(new EventTarget(), screen));
  vi.stubGlobal("navigator", {});
  vi.stubGlobal("localStorage", { getItem: () => null, setItem: () => {}, removeItem: () => {} });
  vi.spyOn(console, "debug").mockImplementation(() => {});
  const marked: string[] = [];
  const message = { id: "1", sender_id: "boris", created_at: "2026-01-01T12:00:00.000Z", is_read: false };
  vi.stubGlobal("fetch", async (url: string) => {
    if (url.includes("mark_chat_as_read")) marked.push(url);
    const isSync = url.includes("/messages/sync/");
    return Response.json(isSync ? { messages: [message], deleted: [], authors: [], now: "1" } : {});
  });
  vi.useFakeTimers();
  ownProfile.set({ id: "anna", username: "anna" });
  stop = followConversation("chat", true);
  await vi.advanceTimersByTimeAsync(2000);
  // The held message shows that the empty list of marks comes from the missing focus, not from a
  // sync that brought nothing.
  expect([conversationOf("chat").list.get()?.order, marked]).toEqual([["1"], []]);

  isFocused = true;
  page.dispatchEvent(new Event("focus"));
  // Longer than the 600 ms a chat must be in front before it counts as read.
  await vi.advanceTimersByTimeAsync(2000);
  expect(marked).toHaveLength(1);
});
