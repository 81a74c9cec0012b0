/*
 * Runs the client's message stores against a test service and compares what Anna's list shows with
 * what Boris reads from the server. `meetBoris` sets up the service, both accounts and a direct
 * chat; its `load` then gives Anna a fresh page whose stores start from nothing. A test plans
 * faults or holds at the service, writes, and waits until the rows have the expected texts and
 * states. The teardown of the page loaded last is kept in `close`, which both the next `load` and
 * `afterEach` call.
 */
import { afterEach, expect, it, vi } from "vitest";
import { WebSocket } from "ws";
import type { Chat } from "@/server/api/records";
import { Guest } from "../../../service/resources/chat-people";
import { playPage } from "../../../service/test-page";
import { startTestService } from "../../../service/test-service";
// prepared before the first test: each loads its own copy, and its time is short
import ".";
import "@/stores/live";

const POST = "POST /messages/";
const SYNC = "GET /messages/sync/";
/**
 * Does nothing until a page is loaded, so the first `load` can call it like any later one.
 */
let close = () => {};

/** Anna's client without its screens, in a page of its own that can be loaded again, and Boris with whom she talks. */
async function meetBoris() {
  const at = await startTestService();
  const boris = new Guest(at, await at.join("boris"));
  const anna = await at.join("anna");
  const chatId = await boris.openDirect(new Guest(at, anna));
  // Made once per meeting and handed to every page that `load` sets up, so a page loaded again
  // starts with the same account and device.
  const storage = new Map([
    ["access_token", anna.access],
    ["refresh_token", anna.refresh],
    ["velk:device-id", anna.device],
    ["cache_user", JSON.stringify({ id: anna.id, username: "anna" })],
  ]);

  const load = async (kind: Chat["kind"] | null = "direct") => {
    close();
    // Makes the imports below evaluate the stores anew. The globals are stubbed before that, so a
    // module that looks at them while it is evaluated finds this page.
    vi.resetModules();
    const page = new EventTarget();
    vi.stubGlobal("window", page);
    playPage(at, storage);
    vi.stubGlobal("WebSocket", WebSocket);

    // Imported here and not at the top: after the reset, a static import would still refer to the
    // earlier copy of a store, with other state than the one under test.
    const messages = await import(".");
    const { openChat, waitingMessages } = await import("@/stores/chats");
    const { readDraft } = await import("@/stores/drafts");
    const { toasts } = await import("@/platform/toast");
    const { setPace } = await import("@/stores/outgoing");
    // `vi.waitFor` gives up after a second by default, so the pauses have to be fractions of that.
    messages.setWaits({ poll: 50, listed: 200 });
    setPace({ firstPause: 20, longestPause: 50, lateArrival: 200 });
    // With null no chat is opened, which leaves the stores without word of its kind.
    if (kind) openChat.set({ id: chatId, kind });
    const { list } = messages.conversationOf(chatId);
    const stop = messages.followConversation(chatId, true);
    // Holds on to this page's own `stop` and `page`, so the event reaches the page that is being
    // closed even after `window` was stubbed again.
    close = () => {
      stop();
      page.dispatchEvent(new CustomEvent("velk:session-cleared"));
    };
    const content = (text: string) => ({ text, entities: [], files: [] });
    // Gives undefined while no list is there and an empty array for an empty chat. That is why
    // `shows()` without texts waits for the list to be loaded.
    const rows = () => {
      const held = list.get();
      return held?.order.map((key) => {
        const { content: text, delivery } = held.byKey.get(key)!;
        return delivery ? `${text} (${delivery.state})` : text;
      });
    };
    return {
      ...messages,
      page,
      rows,
      readDraft: () => readDraft(chatId),
      listed: () => waitingMessages.get().get(chatId)?.text,
      toasts: () => toasts.get().map(({ text }) => text),
      // Gives back the keys of the new rows as an array; callers destructure it or flatten several
      // with `flatMap`.
      write: (text: string, rest: object = {}) =>
        messages.outbox.send(chatId, { content: content(text), ...rest }),
      // Passes at the first moment the rows match. It doesn't prove that they stay so, hence the
      // look at the server after it in many tests.
      shows: (...texts: string[]) => vi.waitFor(() => expect(rows()).toEqual(texts), { interval: 5 }),
    };
  };
  const openPhone = () => new Guest(at, anna).onAnotherDevice();
  return { at: at.service, boris, chatId, load, openPhone };
}

afterEach(() => {
  close();
  // Reset, so that a test which fails before it loads a page doesn't close the previous one a
  // second time.
  close = () => {};
  vi.unstubAllGlobals();
});

it("shows what one writes at once, and keeps quick texts in order", async () => {
  const { at, boris, chatId, load } = await meetBoris();
  const anna = await load();
  at.delay(POST, 100);
  anna.write("1");
  anna.write("2");
  // Nothing is awaited since the two writes, so these rows can't come from an answer.
  expect(anna.rows()).toEqual(["1 (sending)", "2 (sending)"]);
  await anna.shows("1", "2");
  expect(await boris.read(chatId)).toEqual(["1", "2"]);
});

it("hands a text to the network before the page is drawn anew", async () => {
  const { load } = await meetBoris();
  const anna = await load();
  anna.write("1");
  await anna.shows("1");
  // The spy starts after "1" is through, so it counts only what "2" causes. The expectation below
  // follows without an await: the request must have been made within `write` itself.
  const requests = vi.spyOn(globalThis, "fetch");
  anna.write("2");
  expect(requests.mock.calls.map(([, options]) => options?.method)).toEqual(["POST"]);
  requests.mockRestore();
  await anna.shows("1", "2");
});

/**
 * Taken from the second parameter of the service's `plan`, so the table below can't drift from
 * what that accepts.
 */
type Fault = Parameters<Awaited<ReturnType<typeof meetBoris>>["at"]["plan"]>[1];

// Five faults, each with and without a server that knows `client_id`, make ten cases. The title
// uses the first two values; the fault is passed on to the test only.
it.each(
  [true, false].flatMap(
    (ignoresClientId): Array<[string, boolean, Fault]> => [
      ["is lost", ignoresClientId, { cut: "after" }],
      ["breaks off", ignoresClientId, { cut: "midway" }],
      ["comes long after a sync", ignoresClientId, { delayMs: 600 }],
      ["says nothing", ignoresClientId, { status: 200, body: {} }],
      ["is a gateway's", ignoresClientId, { status: 502, body: "Bad gateway" }],
    ],
  ),
)(
  "neither loses nor doubles a message whose answer %s (`client_id` ignored: %s)",
  async (_, ignoresClientId, fault) => {
    const { at, boris, chatId, load } = await meetBoris();
    at.settings({ ignoresClientId });
    const anna = await load();
    await anna.shows();
    at.plan(POST, fault);
    // Half the delay, 300 of 600 ms, so the client has stopped waiting by the time the answer
    // comes.
    if (fault.delayMs) anna.setWaits({ answer: fault.delayMs / 2 });
    // The same text twice: a lost message would leave one "hi", a doubled one would make three,
    // and the text alone can't tell which record belongs to which copy.
    anna.write("hi");
    anna.write("hi");
    await anna.shows("hi", "hi");
    expect(await boris.read(chatId)).toEqual(["hi", "hi"]);
    expect(anna.toasts()).toEqual([]);
  },
);

it("keeps what is written without a connection, and sends it in its order", async () => {
  const { at, boris, chatId, load } = await meetBoris();
  const anna = await load();
  await anna.shows();
  const hosts = [0, 1, 2, 3, 4];
  // With every host dead no request gets through by a detour, so all four texts have to wait.
  for (const host of hosts) at.host(host, { dead: true });
  const [, second, third] = ["1", "2", "3", "4"].flatMap((text) => anna.write(text));
  await anna.shows(...["1", "2", "3", "4"].map((text) => `${text} (sending)`));
  // Both changes are made while the messages wait. The server must never see "3", and "2" must
  // arrive with its new words in its old place.
  anna.outbox.remove(chatId, [third!]);
  await anna.editMessage(chatId, second!, { text: "two", entities: [] });
  // The list of chats names the last text that waits, and nothing once all are sent.
  await vi.waitFor(() => expect(anna.listed()).toBe("4"));
  for (const host of hosts) at.host(host, { dead: false });
  anna.page.dispatchEvent(new Event("online"));
  await anna.shows("1", "two", "4");
  expect(anna.listed()).toBe(undefined);
  expect(await boris.read(chatId)).toEqual(["1", "two", "4"]);
});

it("changes and deletes also what has arrived without a word", async () => {
  const { at, boris, chatId, load } = await meetBoris();
  const anna = await load();
  await anna.shows();
  // A minute between polls, far longer than the test, so that regular polling doesn't bring the
  // message while its answer is held.
  anna.setWaits({ poll: 60_000 });
  at.hold(POST, "answer");
  const [changed] = anna.write("1");
  await at.whenHeld(POST);
  // The client has no answer yet that names the message, so the change has to be kept until it can
  // be addressed to the server's record.
  await anna.editMessage(chatId, changed!, { text: "one", entities: [] });
  at.release(POST);
  await vi.waitFor(async () => expect(await boris.read(chatId)).toEqual(["one"]));
  at.hold(POST, "answer");
  const [deleted] = anna.write("2");
  await at.whenHeld(POST);
  anna.outbox.remove(chatId, [deleted!]);
  // Awaited before the release: the deletion has to reach the server without the held answer.
  await vi.waitFor(async () => expect(await boris.read(chatId)).toEqual(["one"]));
  at.release(POST);
  await anna.shows("one");
});

it("shows in another tab what waits in this one, and lets it be changed there", async () => {
  const { at, boris, chatId, load } = await meetBoris();
  const anna = await load();
  await anna.shows();
  const hosts = [0, 1, 2, 3, 4];
  for (const host of hosts) at.host(host, { dead: true });
  const [first, second] = ["1", "2"].flatMap((text) => anna.write(text));
  // Another import after a reset gives a second set of stores beside Anna's, which stands for the
  // other tab. `load` would not do, as it closes the first page. Both sets share the stubbed
  // `window`, so the "online" event below reaches both.
  vi.resetModules();
  const tab = await import(".");
  const { openChat } = await import("@/stores/chats");
  openChat.set({ id: chatId, kind: "direct" });
  tab.setWaits({ poll: 50 });
  const { list, take } = tab.conversationOf(chatId);
  // The hosts are dead, so the tab gets its empty first page by hand; what it shows afterwards
  // must come from the other tab.
  take({ from: "newest", messages: [], hasOlder: false, hasNewer: false });
  const stop = tab.followConversation(chatId, false);
  const seen = () => list.get()?.order.map((key) => list.get()!.byKey.get(key)!.content);
  await vi.waitFor(() => expect(seen()).toEqual(["1", "2"]));
  await tab.editMessage(chatId, first!, { text: "one", entities: [] });
  tab.outbox.remove(chatId, [second!]);
  await anna.shows("one (sending)");
  for (const host of hosts) at.host(host, { dead: false });
  anna.page.dispatchEvent(new Event("online"));
  await anna.shows("one");
  await vi.waitFor(() => expect(seen()).toEqual(["one"]));
  expect(await boris.read(chatId)).toEqual(["one"]);

  // a word that comes late changes nothing of what has arrived
  const arrived = list.get()!.byKey.get(first!)!;
  // Speaks on the channel as a third page would. The first word claims that an arrived row is
  // still being sent and must be ignored.
  const late = new BroadcastChannel(`velk-messages:${chatId}`);
  late.postMessage({ page: "late", key: first, row: { ...arrived, delivery: { state: "sending" } } });
  late.postMessage({
    page: "late",
    key: "next",
    row: { ...arrived, _key: "next", delivery: { state: "sending" } },
  });
  // A channel delivers in order, so once "next" is there, the word before it has been handled too.
  // Without this marker the check below could pass merely because nothing had arrived yet.
  await vi.waitFor(() => expect(list.get()!.byKey.get("next")).toBeDefined());
  expect(list.get()!.byKey.get(first!)).toBe(arrived);
  late.close();
  stop();
});

it("keeps a change that is written without a connection, and gives back only what the server refuses", async () => {
  const { at, boris, chatId, load } = await meetBoris();
  const anna = await load();
  const [key] = anna.write("1");
  await anna.shows("1");
  // Reads a row as a reader would see it: the fields of a change under way lie over the row, and a
  // translation goes before the content.
  const seen = () => {
    const row = anna.conversationOf(chatId).rowOf(key!)!;
    const { content, translations } = { ...row, ...row.opened?.fields };
    return translations?.ru ?? content;
  };
  // A translation of the old words. If a change left it in place, `seen` would give "раз" instead
  // of "ONE".
  anna.conversationOf(chatId).change(key!, (row) => ({ ...row, translations: { ru: "раз" } }));
  const hosts = [0, 1, 2, 3, 4];
  for (const host of hosts) at.host(host, { dead: true });
  // Both calls resolve although no host answers: a lacking connection keeps the change, and the
  // later words replace the earlier ones.
  for (const text of ["one", "ONE"]) await anna.editMessage(chatId, key!, { text, entities: [] });
  expect(seen()).toBe("ONE");
  for (const host of hosts) at.host(host, { dead: false });
  anna.page.dispatchEvent(new Event("online"));
  await vi.waitFor(() => expect(anna.conversationOf(chatId).rowOf(key!)!.opened).toBeUndefined());
  await anna.shows("ONE");
  expect(await boris.read(chatId)).toEqual(["ONE"]);

  at.fail("POST /messages/*/edit/", 400, { error: "Нет" });
  // A refusal is different: the call rejects with the server's text, and the row returns to the
  // last words that were accepted.
  await expect(anna.editMessage(chatId, key!, { text: "bad", entities: [] })).rejects.toThrow("Нет");
  expect(seen()).toBe("ONE");
});

it("never falls back to the old words of a changed message, whatever was still on its way", async () => {
  const { at, boris, chatId, load } = await meetBoris();
  const anna = await load();
  const [key] = anna.write("1");
  await anna.shows("1");
  const { list, rowOf } = anna.conversationOf(chatId);
  const { syncNewMessages } = anna.loaderOf(chatId);
  // Brings the list up to date first, so that the next sync has only the reaction to report.
  await syncNewMessages();
  at.plan(SYNC, { hold: "answer" });
  // The reaction makes the server send the message again, and that answer is held with the old
  // words "1" in it. It is released after the change, when it is out of date.
  await boris.call("POST", `/messages/${rowOf(key!)!.id}/react/`, { emoji: "👍" });
  const sync = syncNewMessages();
  await at.whenHeld(SYNC);
  const seen = new Set<unknown>();
  // Collects the words at every change of the list, since a brief return to "1" would escape a
  // look at the end.
  list.subscribe(() => {
    const row = rowOf(key!)!;
    seen.add({ ...row, ...row.opened?.fields }.content);
  });
  await anna.editMessage(chatId, key!, { text: "one", entities: [] });
  at.release(SYNC);
  await sync;
  await vi.waitFor(() => expect(rowOf(key!)!.opened).toBeUndefined());
  expect([...seen]).toEqual(["one"]);
});

it("gives back the new words of a message that was deleted elsewhere, but not to who deleted it", async () => {
  const { at, chatId, load, openPhone } = await meetBoris();
  const anna = await load();
  const keys = ["1", "2"].flatMap((text) => anna.write(text));
  await anna.shows("1", "2");
  // The phone has to name the message by the server's id; the row's key is known to this client
  // alone.
  const { id } = anna.conversationOf(chatId).rowOf(keys[0]!)!;
  const phone = await openPhone();
  at.plan("POST /messages/*/edit/", { cut: "before", times: 1000 });
  // The new words contain the row's key, so the draft tells below which of the two messages they
  // belong to.
  for (const key of keys) await anna.editMessage(chatId, key, { text: `new ${key}`, entities: [] });
  await phone.call("POST", `/messages/${id}/remove/`, { scope: "all" });
  // The second message is deleted by Anna herself, so its new words must vanish silently: one
  // toast in all, and a draft with the first message's words only.
  anna.deleteWithUndo(chatId, keys.slice(1), "all");
  await anna.finishDelete();
  await anna.shows();
  at.release();
  await vi.waitFor(() => expect(anna.readDraft()).toBe(`new ${keys[0]}`));
  expect(anna.toasts()).toEqual(["Не удалось изменить сообщение"]);
});

it("says the new words of a message that are refused where no draft can take them", async () => {
  const { at, chatId, load } = await meetBoris();
  const anna = await load();
  await anna.shows();
  const { saveDraft } = await import("@/stores/drafts");
  const { openChat } = await import("@/stores/chats");
  const { toasts } = await import("@/platform/toast");
  // `toMatchObject` also compares the length of an array, so this asks for exactly one toast.
  const said = (description: string) =>
    vi.waitFor(() =>
      expect(toasts.get()).toMatchObject([{ text: "Не удалось изменить сообщение", description }]),
    );
  const EDIT = "POST /messages/*/edit/";
  // The draft is taken, so the refused words can only be told in the toast.
  saveDraft(chatId, "something else");
  at.hold(POST, "answer");
  const [key] = anna.write("1");
  await at.whenHeld(POST);
  await anna.editMessage(chatId, key!, { text: "one", entities: [] });
  at.fail(EDIT, 400);
  at.release(POST);
  await said("one");

  at.plan(EDIT, { cut: "before", times: 1000 });
  await anna.editMessage(chatId, key!, { text: "ONE", entities: [] });
  // Now the draft is empty, but with no open chat there is nowhere to put one. The second refusal
  // joins the first toast as a new line, "one\nONE", and the draft stays empty.
  saveDraft(chatId, "");
  openChat.set(null); // the chat was deleted
  at.release(EDIT);
  at.fail(EDIT, 404);
  await said("one\nONE");
  expect(anna.readDraft()).toBe("");
});

it("takes no message of another device for its own when the server names the own one", async () => {
  const { at, boris, chatId, load, openPhone } = await meetBoris();
  at.settings({ ignoresClientId: true });
  const anna = await load();
  await anna.shows();
  // Held before the server has it, so the phone's equal text is the first to be stored.
  at.hold(POST, "request");
  anna.write("ok");
  await at.whenHeld(POST);
  await (await openPhone()).write(chatId, "ok");
  // Without `client_id` the two can't be told apart, so for now the phone's message takes the
  // copy's place. The answer then names another id, and the list must show both instead of
  // overwriting one.
  await anna.shows("ok");
  at.release(POST);
  await anna.shows("ok", "ok");
  expect(await boris.read(chatId)).toEqual(["ok", "ok"]);
});

it("keeps the clock while nobody can tell what became of a message", async () => {
  const { at, boris, chatId, load } = await meetBoris();
  const anna = await load();
  await anna.shows();
  at.plan(POST, { cut: "after" });
  at.plan(SYNC, { cut: "before", times: 1000 });
  anna.write("hi");
  // More than twenty failed questions in a row must lead neither to a failed row nor to a toast,
  // because the message may well have arrived. Boris's single "hi" at the end shows that it wasn't
  // sent twice.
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
  // "bad" went into the empty draft and left the list. "worse" found the draft taken and stayed as
  // a failed row, which can be sent again. Each refusal has its own toast.
  expect([anna.readDraft(), anna.toasts()]).toEqual(["bad", Array(2).fill("Ошибка отправки: Нет")]);
  anna.outbox.retry(chatId, anna.conversationOf(chatId).list.get()!.order);
  await anna.shows("worse");
});

it("shows the words again for which there is no chat any more", async () => {
  const { at, load } = await meetBoris();
  const anna = await load();
  await anna.shows();
  // The delay leaves time to close the chat before the refusal comes; then neither a row nor a
  // draft can show the words.
  at.plan(POST, { status: 404, body: { error: "Чата нет" }, delayMs: 50 });
  anna.write("last words");
  const { openChat } = await import("@/stores/chats");
  openChat.set(null);
  const { toasts } = await import("@/platform/toast");
  const said = { text: "Ошибка отправки: Чата нет", description: "last words" };
  await vi.waitFor(() => expect(toasts.get()).toMatchObject([said]));
});

it("leaves a refused text in the chat where a draft would cut it", async () => {
  const { at, load } = await meetBoris();
  const anna = await load();
  at.fail(POST, 400, { error: "Нет" });
  // 2500 times five characters, 12,500 in all.
  const text = "long ".repeat(2500);
  anna.write(text);
  await anna.shows(`${text} (failed)`);
  expect(anna.readDraft()).toBe("");
});

it("holds back what a call broke off until its author says so", async () => {
  const { at, boris, chatId, load } = await meetBoris();
  const anna = await load();
  const keys = anna.write("broken off", { isHeld: true });
  anna.write("next");
  // The held text doesn't block the one behind it. "next" comes first because sent rows stand
  // before copies, and after the retry the server has the two in that order as well.
  await anna.shows("next", "broken off (failed)");
  expect(at.requests(POST)).toHaveLength(1);
  anna.outbox.retry(chatId, keys);
  await anna.shows("next", "broken off");
  expect(await boris.read(chatId)).toEqual(["next", "broken off"]);
});

it("answers a message that is itself under way", async () => {
  const { boris, chatId, load } = await meetBoris();
  const anna = await load();
  const [key] = anna.write("one");
  // Names the answered message by its row's key, since there is no id yet. The request must carry
  // the server's id instead, which the comparison with `messages[0].id` proves.
  anna.write("two", { replyTo: { key, quote: "on" } });
  await anna.shows("one", "two");
  const { messages } = await boris.call("GET", `/messages/sync/?chat=${chatId}`);
  expect(messages[1].reply_to).toMatchObject({ id: messages[0].id, quote: "on" });
});

it.each([null, "secret" as const])("sends nothing in the clear where the chat is %s", async (kind) => {
  const { at, load } = await meetBoris();
  // The question for the chat fails too, so in the null case its kind can't be learned that way.
  at.plan("GET /chats/*/", { status: 500, times: 100 });
  const anna = await load(kind);
  // An empty array of keys means that nothing was taken on, so no row is left waiting either.
  expect(anna.write("hi")).toEqual([]);
  expect(at.requests(POST)).toEqual([]);
});

it("shows the other's message with its frame, before any sync", async () => {
  const { at, boris, chatId, load } = await meetBoris();
  const anna = await load();
  await anna.shows();
  const { startLiveData } = await import("@/stores/live");
  const stop = startLiveData();
  // Boris must not write before the socket is there, or his message would have nothing to come by.
  await vi.waitFor(() => expect(at.sockets("anna")).toHaveLength(1));
  // Every sync is held from here on, so "hi" can only have come through the socket.
  at.plan(SYNC, { hold: "answer", times: 1000 });
  await boris.write(chatId, "hi");
  await anna.shows("hi");
  at.release(SYNC);
  await boris.write(chatId, "ho");
  await anna.shows("hi", "ho");
  stop();
});
