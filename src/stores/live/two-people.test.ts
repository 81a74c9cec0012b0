/*
 * Runs Anna's live stores against a test service while Boris acts on it as a guest, and checks
 * what reaches her chat list, toasts and notifications. Each test begins with `meetBoris`, which
 * sets up the page's globals, loads the stores anew, starts the live data and waits for the socket
 * and the list. The tests then wait for the list through `shows` and compare the notifications
 * gathered by the stubbed class. After each test the client stops first, and the globals go after
 * it.
 */
import { afterEach, expect, it, vi } from "vitest";
import { WebSocket } from "ws";
import { Guest } from "../../../service/resources/chat-people";
import { playPage } from "../../../service/test-page";
import { startTestService } from "../../../service/test-service";
// prepared before the first test: each loads its own copy, and its time is short
import ".";

/** What the browser was asked to show. */
let notifications: string[];
let clickLast: () => void;
let stop = () => {};

/** Anna's client, whole but for its screens, in a page that the test looks at; Boris is somebody else's. */
async function meetBoris() {
  const at = await startTestService();
  const boris = new Guest(at, await at.join("boris"));
  await boris.connect();
  const anna = await at.join("anna");
  // The chat exists before Anna's client starts, so each test finds it in her list from the
  // beginning.
  const chatId = await boris.openDirect(new Guest(at, anna));

  const storage = new Map([
    ["access_token", anna.access],
    ["refresh_token", anna.refresh],
    ["velk:device-id", anna.device],
  ]);
  const page = new EventTarget();
  // An object, because the page asks for the value at each call: a test can take the focus away
  // midway.
  const isFocused = { now: true };
  notifications = [];
  // Stores keep state in their modules, such as the router's set of removed chats. With fresh
  // copies nothing passes from one test to the next, but they must be imported below, after the
  // stubs: a static import at the top would give other copies.
  vi.resetModules();
  vi.stubGlobal("window", page);
  playPage(at, storage, () => isFocused.now);
  vi.stubGlobal("WebSocket", WebSocket);
  vi.stubGlobal(
    "Notification",
    class {
      static permission = "granted";
      onclick = () => {};
      constructor(title: string, { body }: { body: string }) {
        notifications.push(`${title}: ${body}`);
        // Looks up `onclick` only when pressed, since the handler is assigned after the
        // constructor has run.
        clickLast = () => this.onclick();
      }
      close() {}
    },
  );

  const chats = await import("@/stores/chats");
  const { ownProfile } = await import("@/stores/profile");
  const { startLiveData } = await import(".");
  const { toasts } = await import("@/platform/toast");
  const whenOpen = () =>
    new Promise((resolve) => page.addEventListener("velk:socket-open", resolve, { once: true }));
  // Listens before the start, so that the event can't pass unheard.
  const opened = whenOpen();
  const stopData = startLiveData();
  stop = () => {
    stopData();
    page.dispatchEvent(new CustomEvent("velk:session-cleared"));
  };
  await opened;
  const { api } = await import("@/server/api");
  const row = () => {
    const chat = chats.findChat(chatId);
    // A chat that has left the list gives undefined in each field, so waiting for `text:
    // undefined` after a message was shown means waiting for its row to go.
    const { last_message: last, unread_count: unread, participants } = chat ?? {};
    return { text: last?.text, read: last?.read, unread, online: participants?.some((p) => p.is_online) };
  };
  const shows = (expected: object) =>
    vi.waitFor(() => expect(row()).toMatchObject(expected), { interval: 5 });
  await vi.waitFor(() => expect(chats.isChatListKnown.get()).toBe(true));
  return { ...chats, ownProfile, api, at, boris, chatId, isFocused, page, shows, toasts, whenOpen };
}

/** The list shows a message first, then the user is told of it. */
const told = (...expected: string[]) => vi.waitFor(() => expect(notifications).toEqual(expected));

afterEach(() => {
  stop();
  vi.unstubAllGlobals();
});

it("counts five quick messages and tells of each once", async () => {
  const { boris, chatId, shows } = await meetBoris();
  for (const text of ["1", "2", "3", "4", "5"]) await boris.write(chatId, text);
  await shows({ text: "5", unread: 5 });
  // The whole array is compared, in order: a message that is missing or told out of turn fails the
  // test.
  await told("boris: 1", "boris: 2", "boris: 3", "boris: 4", "boris: 5");
});

it("hears each message once after others used the page", async () => {
  const { boris, chatId, ownProfile, shows, whenOpen } = await meetBoris();
  const anna = ownProfile.get();
  // To Vera, to nobody and back to Anna: the router must undo its listening at each change of id.
  // A listener left behind could handle "hi" a second time.
  for (const profile of [{ id: "vera", username: "vera" }, null, anna]) ownProfile.set(profile);
  await whenOpen();
  await boris.write(chatId, "hi");
  await shows({ text: "hi", unread: 1 });
  await told("boris: hi");
});

it("shows what the other does: coming online, reading, deleting the open chat", async () => {
  const { api, boris, chatId, openChat, refreshChats, shows, toasts } = await meetBoris();
  boris.sendFrame({ type: "active", active: true, device: "b" });
  await shows({ online: true });

  await api.sendMessage({ chat: chatId, content: "Привет" });
  await refreshChats();
  await shows({ text: "Привет", read: false, unread: 0 });
  await boris.call("POST", "/messages/mark_chat_as_read/", { chat_id: chatId });
  await shows({ read: true });

  // The router shows a toast for a removed chat only if it was open and somebody else removed it.
  openChat.set({ id: chatId });
  await boris.call("DELETE", `/chats/${chatId}/`);
  await shows({ text: undefined });
  expect(openChat.get()).toBeNull();
  expect(toasts.get().map(({ text }) => text)).toEqual(["Собеседник удалил этот чат"]);
});

it("leads from a notification to its chat, but not once that was deleted", async () => {
  const { boris, chatId, openChat, shows } = await meetBoris();
  // On this path a pressed notification sets `openChat` directly instead of navigating.
  vi.stubGlobal("location", { pathname: "/chat" });
  await boris.write(chatId, "hi");
  await told("boris: hi");
  clickLast();
  expect(openChat.get()?.id).toBe(chatId);
  await boris.call("DELETE", `/chats/${chatId}/`);
  await shows({ text: undefined });
  // The same notification again: its chat is now among the removed and no longer listed, so the
  // press opens nothing.
  clickLast();
  expect(openChat.get()).toBeNull();
});

it("lets whoever reads because of an event read what it tells of, however lately they asked", async () => {
  const { api, at, boris, page } = await meetBoris();
  const anna = at.service.setProfile("anna", {}).id;
  const group = { participants: [anna], is_group: true, name: "Дача" };
  const { id } = await boris.call("POST", "/chats/", group);
  // Reads the old name first, so that an answer from before the change exists when the listener
  // asks again.
  expect((await api.getChat(id)).name).toBe("Дача");
  const names: Array<string | undefined> = [];
  page.addEventListener("velk:group", () => void api.getChat(id).then(({ name }) => names.push(name)));
  await boris.call("POST", `/chats/${id}/configure/`, { name: "Пикник" });
  await vi.waitFor(() => expect(names).toEqual(["Пикник"]));
});

it("doesn't interrupt who looks at the chat or muted it", async () => {
  const { applyChatMute, at, boris, chatId, isFocused, openChat, shows } = await meetBoris();
  // Counts all requests since the test began, so the second reading is awaited as 2, not as 1
  // more.
  const isToldRead = (times: number) =>
    vi.waitFor(() => expect(at.service.requests("POST /messages/mark_chat_as_read/")).toHaveLength(times));
  openChat.set({ id: chatId });
  await isToldRead(1);
  await boris.write(chatId, "seen");
  await shows({ text: "seen", unread: 0 });
  // The chat stays open but nobody looks at it, so the next message does notify.
  isFocused.now = false;
  await boris.write(chatId, "while away");
  await shows({ text: "while away" });
  openChat.set(null);
  // a moment later; what comes before that counts as read, too
  await isToldRead(2);
  // Muting stops only the alert: the list still shows the message and counts it as unread.
  await applyChatMute(chatId, "1h");
  await boris.write(chatId, "muted");
  await shows({ text: "muted", unread: 1 });
  expect(notifications).toEqual(["boris: while away"]);
});

it("hears nothing of somebody blocked, also where the server still tells", async () => {
  const { at, boris, chatId, shows } = await meetBoris();
  await boris.write(chatId, "before");
  await shows({ text: "before", unread: 1 });
  const { changeBlock } = await import("@/stores/blocked");
  const { id } = at.service.setProfile("boris", {});
  await changeBlock(id, true);
  // Pushes a frame straight to Anna's socket, as a server would that ignores the block. The text
  // also serves as the message id, so each call needs a different one.
  const say = (text: string) => {
    const created_at = new Date().toISOString();
    const message = { id: text, chat: chatId, created_at, content: text, sender: { id, username: "boris" } };
    at.service.pushFrame("anna", {
      type: "new_message",
      data: { type: "new_message", message, chat_id: chatId },
    });
  };
  say("blocked");
  await changeBlock(id, false);
  say("after");
  await shows({ text: "after" });
  expect(notifications).toEqual(["boris: before", "boris: after"]);
});

it("catches up after the connection was cut", async () => {
  const { at, boris, chatId, page, shows } = await meetBoris();
  await boris.write(chatId, "before");
  await shows({ unread: 1 });
  // Refusal comes before the cut: the other way round, the client could reconnect at once and hear
  // "meanwhile" live.
  at.service.refuseSockets("anna");
  at.service.cutSockets("anna");
  await boris.write(chatId, "meanwhile");
  at.service.refuseSockets("anna", false);
  page.dispatchEvent(new Event("online"));
  // Boris writes again only once a socket is there, so that "after" comes as a live event.
  await vi.waitFor(() => expect(at.service.sockets("anna")).toHaveLength(1));
  await boris.write(chatId, "after");
  // Three unread with only two notifications: "meanwhile" is counted through the refreshed list,
  // but no event told of it.
  await shows({ text: "after", unread: 3 });
  expect(notifications).toEqual(["boris: before", "boris: after"]);
});
