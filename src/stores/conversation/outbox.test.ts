import { afterEach, expect, it, vi } from "vitest";
import { WebSocket } from "ws";
import type { Chat } from "@/server/api/records";
import { Guest } from "../../../service/resources/chat-people";
import { startTestService } from "../../../service/test-service";
// prepared before the first test: each loads its own copy, and its time is short
import ".";
import "@/stores/live";

const POST = "POST /messages/";
const SYNC = "GET /messages/sync/";
let close = () => {};

/** Anna's client without its screens, in a page of its own that can be loaded again, and Boris with whom she talks. */
async function meetBoris() {
  const at = await startTestService();
  const boris = new Guest(at, await at.join("boris"));
  const anna = await at.join("anna");
  const chatId = await boris.openDirect(new Guest(at, anna));
  const storage = new Map([
    ["access_token", anna.access],
    ["refresh_token", anna.refresh],
    ["velk:device-id", anna.device],
    ["cache_user", JSON.stringify({ id: anna.id, username: "anna" })],
  ]);
  const config = JSON.stringify({ apiOrigins: at.service.origins });

  const load = async (kind: Chat["kind"] | null = "direct") => {
    close();
    vi.resetModules();
    const page = new EventTarget();
    vi.stubGlobal("window", page);
    vi.stubGlobal(
      "document",
      Object.assign(new EventTarget(), {
        documentElement: {},
        getElementById: () => ({ textContent: config }),
        hasFocus: () => true,
        visibilityState: "visible",
      }),
    );
    vi.stubGlobal("navigator", { userAgent: "", onLine: true });
    vi.stubGlobal("localStorage", {
      getItem: (key: string) => storage.get(key) ?? null,
      setItem: (key: string, value: string) => storage.set(key, value),
      removeItem: (key: string) => storage.delete(key),
    });
    vi.stubGlobal("WebSocket", WebSocket);

    const messages = await import(".");
    const { openChat } = await import("@/stores/chats");
    const { readDraft } = await import("@/stores/drafts");
    const { toasts } = await import("@/platform/toast");
    messages.setWaits({ retry: 20, poll: 50 });
    if (kind) openChat.set({ id: chatId, kind });
    const { list } = messages.conversationOf(chatId);
    const stop = messages.followConversation(chatId, true);
    close = () => {
      stop();
      page.dispatchEvent(new CustomEvent("velk:session-cleared"));
    };
    const content = (text: string) => ({ text, entities: [], files: [] });
    const rows = () => {
      const held = list.get();
      return held?.order.map((key) => {
        const { content: text, delivery } = held.byKey[key]!;
        return delivery ? `${text} (${delivery.state})` : text;
      });
    };
    return {
      ...messages,
      page,
      rows,
      readDraft: () => readDraft(chatId),
      toasts: () => toasts.get().map(({ text }) => text),
      write: (text: string, rest: object = {}) =>
        messages.outbox.send(chatId, { content: content(text), ...rest }),
      shows: (...texts: string[]) => vi.waitFor(() => expect(rows()).toEqual(texts), { interval: 5 }),
    };
  };
  return { at: at.service, boris, chatId, load, storage };
}

afterEach(() => {
  close();
  close = () => {};
  vi.unstubAllGlobals();
});

it("shows what one writes at once, and keeps quick texts in order", async () => {
  const { at, boris, chatId, load } = await meetBoris();
  const anna = await load();
  at.delay(POST, 100);
  anna.write("1");
  anna.write("2");
  expect(anna.rows()).toEqual(["1 (sending)", "2 (sending)"]);
  await anna.shows("1", "2");
  expect(await boris.read(chatId)).toEqual(["1", "2"]);
});

it.each<[string, Parameters<Awaited<ReturnType<typeof meetBoris>>["at"]["plan"]>[1]]>([
  ["is lost", { cut: "after" }],
  ["comes long after a sync", { delayMs: 600 }],
  ["says nothing", { status: 200, body: {} }],
  ["is a gateway's", { status: 502, body: "Bad gateway" }],
])("neither loses nor doubles a message whose answer %s", async (_, fault) => {
  const { at, boris, chatId, load } = await meetBoris();
  const anna = await load();
  at.plan(POST, fault);
  if (fault.delayMs) anna.setWaits({ answer: fault.delayMs / 2 });
  anna.write("hi");
  const isStored = fault.status === undefined;
  if (isStored) await anna.shows("hi");
  else await vi.waitFor(() => expect(anna.readDraft()).toBe("hi"));
  anna.write("next");
  await anna.shows(...(isStored ? ["hi", "next"] : ["next"]));
  expect(await boris.read(chatId)).toEqual(anna.rows());
  expect(anna.toasts()).toHaveLength(isStored ? 0 : 1);
});

it("keeps the clock while nobody can tell what became of a message", async () => {
  const { at, boris, chatId, load } = await meetBoris();
  const anna = await load();
  await anna.shows();
  at.plan(POST, { cut: "after" });
  at.plan(SYNC, { cut: "before", times: 1000 });
  anna.write("hi");
  await vi.waitFor(() => expect(at.requests(SYNC).length).toBeGreaterThan(20));
  expect([anna.rows(), anna.toasts()]).toEqual([["hi (sending)"], []]);
  at.release(SYNC);
  await anna.shows("hi");
  expect(await boris.read(chatId)).toEqual(["hi"]);
});

it("gives a refused text back, but not over what is written meanwhile", async () => {
  const { at, chatId, load } = await meetBoris();
  const anna = await load();
  at.fail(POST, 400, { error: "Нет" }, 2);
  anna.write("bad");
  anna.write("worse");
  await anna.shows("worse (failed)");
  expect([anna.readDraft(), anna.toasts()]).toEqual(["bad", Array(2).fill("Ошибка отправки: Нет")]);
  anna.outbox.retry(chatId, anna.conversationOf(chatId).list.get()!.order);
  await anna.shows("worse");
});

it("sends a text that came back under its old name: it may have arrived after all", async () => {
  const { at, boris, chatId, load } = await meetBoris();
  const anna = await load();
  at.hold(POST, "request");
  anna.setWaits({ answer: 300 });
  anna.write("hi");
  await vi.waitFor(() => expect(anna.readDraft()).toBe("hi"));
  anna.write("hi");
  at.release(POST);
  await anna.shows("hi");
  await vi.waitFor(async () => expect(await boris.read(chatId)).toEqual(["hi"]));
  await anna.loaderOf(chatId).syncNewMessages();
  expect(anna.rows()).toEqual(["hi"]);
});

it("answers a message that is itself under way", async () => {
  const { boris, chatId, load } = await meetBoris();
  const anna = await load();
  const [key] = anna.write("one");
  anna.write("two", { replyTo: { key, quote: "on" } });
  await anna.shows("one", "two");
  const { messages } = await boris.call("GET", `/messages/sync/?chat=${chatId}`);
  expect(messages[1].reply_to).toMatchObject({ id: messages[0].id, quote: "on" });
});

it("keeps what a closed page couldn't send, and gives back only what hasn't arrived", async () => {
  const { at, load, storage } = await meetBoris();
  const anna = await load();
  at.hold(POST, "answer");
  anna.write("arrived");
  await at.whenHeld(POST);
  anna.write("lost");
  anna.page.dispatchEvent(new Event("pagehide"));
  const again = await load();
  await again.shows("arrived");
  await vi.waitFor(() => expect(again.readDraft()).toBe("lost"));
  expect(storage.has("velk:unsent")).toBe(false);
  at.release();
});

it("gives nothing back while one looks at an old place, where it can't be told what has arrived", async () => {
  const { at, boris, chatId, load, storage } = await meetBoris();
  const { id: first } = await boris.write(chatId, "first");
  for (let count = 0; count < 60; count++) await boris.write(chatId, "more");
  const anna = await load();
  // the page that goes learns nothing more, neither before nor after
  const ANY_SYNC = SYNC.replace("GET", "*");
  at.hold(ANY_SYNC, "request");
  await at.whenHeld(ANY_SYNC);
  at.hold(POST, "answer");
  anna.write("arrived");
  await at.whenHeld(POST);
  anna.page.dispatchEvent(new Event("pagehide"));
  at.hold(SYNC);
  const again = await load();
  await at.whenHeld(SYNC);
  await again.loaderOf(chatId).reach(first);
  at.release(SYNC);
  at.forgetRequests();
  await vi.waitFor(() => expect(at.requests(SYNC).length).toBeGreaterThan(3));
  expect([again.readDraft(), storage.has("velk:unsent")]).toEqual(["", true]);
  await again.loaderOf(chatId).returnToLatest();
  await vi.waitFor(() => expect(storage.has("velk:unsent")).toBe(false));
  expect([again.readDraft(), again.rows()?.at(-1)]).toEqual(["", "arrived"]);
  at.release();
});

it.each([null, "secret" as const])("sends nothing in the clear where the chat is %s", async (kind) => {
  const { at, load } = await meetBoris();
  at.plan("GET /chats/*/", { status: 500, times: 100 });
  const anna = await load(kind);
  expect(anna.write("hi")).toEqual([]);
  expect(at.requests(POST)).toEqual([]);
});

it("shows the other's message with its frame, before any sync", async () => {
  const { at, boris, chatId, load } = await meetBoris();
  const anna = await load();
  await anna.shows();
  const { startLiveData } = await import("@/stores/live");
  const stop = startLiveData();
  await vi.waitFor(() => expect(at.sockets("anna")).toHaveLength(1));
  at.plan(SYNC, { hold: "answer", times: 1000 });
  await boris.write(chatId, "hi");
  await anna.shows("hi");
  at.release(SYNC);
  await boris.write(chatId, "ho");
  await anna.shows("hi", "ho");
  stop();
});
