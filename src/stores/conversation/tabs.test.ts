/*
 * Plays a tab that takes over an unsent message from a closed one. A test service holds the chat,
 * a broadcast channel speaks for the closed tab, and a stored letter is what that tab left. The
 * message must reach the other person once the service answers, though the chat was left before,
 * and must stay a single row.
 */
import "fake-indexeddb/auto";
import { afterEach, expect, it, vi } from "vitest";
import { Guest } from "../../../service/resources/chat-people";
import { playPage } from "../../../service/test-page";
import { startTestService } from "../../../service/test-service";
// prepared before the first test: each loads its own copy, and its time is short
import ".";

afterEach(() => vi.unstubAllGlobals());

it("sends what a closed tab has left, also when the chat is left meanwhile", async () => {
  const at = await startTestService();
  const boris = new Guest(at, await at.join("boris"));
  const anna = await at.join("anna");
  const chatId = await boris.openDirect(new Guest(at, anna));
  vi.stubGlobal("window", new EventTarget());
  const profile = JSON.stringify({ id: anna.id, username: "anna" });
  playPage(
    at,
    new Map([
      ["access_token", anna.access],
      ["cache_user", profile],
    ]),
  );
  // The stores are loaded afresh after the page is set up, so that they start with this account
  // and service.
  vi.resetModules();
  const { conversationOf, followConversation, loaderOf } = await import(".");
  const { openChat } = await import("@/stores/chats");
  const { setPace, startOutgoing } = await import("@/stores/outgoing");
  const { storeLetters } = await import("@/server/cache");
  setPace({ firstPause: 20, longestPause: 20, heirless: 0 });
  openChat.set({ id: chatId, kind: "direct" });
  const { list } = conversationOf(chatId);
  const leaveChat = followConversation(chatId, true);
  // With a known list, the copy from the other tab can be added as soon as it is told.
  await vi.waitFor(() => expect(list.get()).not.toBeNull());

  // another tab tells of its message, and is closed
  const copy = {
    id: "pending",
    _key: "left",
    client_id: "left",
    sender_id: anna.id,
    created_at: new Date().toISOString(),
    content: "hi",
  };
  const channel = new BroadcastChannel(`velk-messages:${chatId}`);
  // The name "closed" differs from this page's id; a word under its own id would be ignored.
  channel.postMessage({ page: "closed", key: "left", row: { ...copy, delivery: { state: "sending" } } });
  await vi.waitFor(() => expect(list.get()?.order).toEqual(["left"]));
  channel.close();
  at.service.plan("POST /messages/", { cut: "before", times: 1000 });
  const letter = { id: "left", kind: "message", line: chatId, at: 1, triedAt: null, size: 0 };
  const content = { text: "hi", entities: [], files: [] };
  const body = { chatId, message: {}, content, copy, replyToId: null };
  // The letter has the same key as the row shown above, so both stand for one message.
  await storeLetters([{ letter: { ...letter, body, state: "waiting", page: "closed" }, files: [] }]);
  const stop = startOutgoing();
  // A second request proves that the sending is tried again before the chat is left.
  await vi.waitFor(() => expect(at.service.requests("POST /messages/").length).toBeGreaterThan(1));

  leaveChat();
  at.service.release();
  await vi.waitFor(async () => expect(await boris.read(chatId)).toEqual(["hi"]));
  await loaderOf(chatId).syncNewMessages();
  // The sync brings the message under the server's id, yet the row keeps its key and no second one
  // appears.
  expect(list.get()?.order).toEqual(["left"]);
  stop();
});
