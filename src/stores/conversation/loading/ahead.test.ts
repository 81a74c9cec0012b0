/*
 * Runs `askAtOpening` against a stubbed `fetch` that notes which chats are asked for and how many
 * requests overlap. Of the five chats the newest is a channel and is left out, so "a", "b" and "c"
 * are read, and "old" only once it is pressed.
 */
import "fake-indexeddb/auto";
import { afterEach, expect, it, vi } from "vitest";
import type { Chat } from "@/server/api/records";
import { chatList, pressedChat } from "@/stores/chats";
import { askAtOpening } from "./ahead";
import { loaderOf } from "./loader";

afterEach(() => vi.unstubAllGlobals());

it("reads the three newest chats one after another, and others when they are pressed", async () => {
  const asked: string[] = [];
  let [underWay, most] = [0, 0];
  vi.stubGlobal("localStorage", { getItem: () => null, setItem: () => {}, removeItem: () => {} });
  vi.stubGlobal("fetch", async (url: string) => {
    const chatId = new URL(url).searchParams.get("chat") ?? "";
    underWay += 1;
    most = Math.max(most, underWay);
    // Lets other requests begin before this one is counted as over; without the pause `most` could
    // not exceed 1.
    await Promise.resolve();
    underWay -= 1;
    asked.push(chatId);
    if (chatId === "c") return Response.json({}, { status: 403 });
    return Response.json({ messages: [], deleted: [], authors: [], now: "2026", has_more: false });
  });
  const chat = (id: string, day: number, kind: Chat["kind"] = "direct"): Chat => ({
    id,
    kind,
    last_message_at: `2026-01-0${day}T12:00:00.000Z`,
  });
  chatList.set([chat("old", 1), chat("c", 3), chat("b", 4), chat("a", 5), chat("news", 6, "channel")]);
  const states: string[] = [];
  const { state } = loaderOf("c");
  state.subscribe(() => states.push(state.get().first));
  askAtOpening();
  // A chat may be asked for more than once; the set keeps the order of the first requests.
  await vi.waitFor(() => expect([...new Set(asked)]).toEqual(["a", "b", "c"]));
  expect(most).toBe(1);
  // whoever opens it now sees that it is being asked for, and no failure
  await vi.waitFor(() => expect(states).toEqual(["failed", "waiting"]));
  pressedChat.set("old");
  await vi.waitFor(() => expect(asked).toContain("old"));
});
