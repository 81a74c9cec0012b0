/*
 * Runs the chat list through page loads with a pretended server, socket, storage and clock, and
 * checks what is shown, asked for and stored. The variables below are the server's side: a test
 * changes them, lets time pass with `settle`, then reads the stores or the noted requests.
 * `beforeEach` sets them anew, `loadPage` imports fresh copies of the modules, and `openPage` also
 * starts them and waits out the first load. The storage outlives `loadPage`, so calling that twice
 * in one test is a reload. As the clock is faked, the waits are exact and cost no real time.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import type { Chat, LastMessageSummary } from "@/server/api/records";
// prepared before the first test: each loads its own copy, and its time is short
import ".";

/** What the server has, and what it was asked for. */
let profile: (() => Response) | null;
/**
 * Null makes `GET /chats/` answer with status 500, which is not the same as an empty list.
 */
let list: Chat[] | null;
let unread: Record<string, number>;
/**
 * Lines such as "GET /chats/", in the order the requests were made. The first load is among them
 * after `openPage`, so tests compare with a count taken before, or empty the array.
 */
let requests: string[];
/** Holds the answers to `GET /chats/` until it resolves. */
let gate: Promise<void>;
/** The same for the unread counters. */
let countersGate: Promise<void>;
let storage: Map<string, string>;
let page: EventTarget;
let stop: (() => void) | undefined;

/**
 * `beforeEach` sets the clock to `at(10)`, so the default messages of `at(1)` are nine seconds old
 * then, and a higher second means a newer message.
 */
const at = (second: number) => new Date(Date.UTC(2026, 0, 1, 12, 0, second)).toISOString();
/**
 * `fields` replaces whole properties: a test that gives its own `last_message` gets nothing of the
 * default one, neither its text nor its time.
 */
const chat = (id: string, fields: Partial<Chat> = {}): Chat => ({
  id,
  last_message_at: at(1),
  last_message: { text: `hi from ${id}`, sender_id: id, read: false, created_at: at(1) },
  ...fields,
});
/**
 * The sender is the user's own id, as for a message sent from here. The id equals the text, so a
 * request about the message "seen" reads "POST /messages/seen/mark_as_read/".
 */
const summary = (text: string, second: number): LastMessageSummary => ({
  id: text,
  text,
  sender_id: "anna",
  created_at: at(second),
  read: false,
});

class FakeSocket {
  /**
   * The code under test makes its sockets itself; through this a test gets hold of the newest one
   * to open it or to change its state.
   */
  static last: FakeSocket;
  readyState = 0;
  onopen = () => {};
  onmessage = (_event: { data: string }) => {};
  constructor() {
    FakeSocket.last = this;
  }
  send(text: string) {
    // The pong comes in a microtask, so `send` has returned before `onmessage` runs, as with a
    // real socket.
    if (text.includes("ping")) queueMicrotask(() => this.onmessage({ data: '{"type":"pong"}' }));
  }
  close() {}
  open() {
    this.readyState = 1;
    this.onopen();
  }
}

async function answer(url: string, { method }: RequestInit): Promise<Response> {
  const path = new URL(url).pathname.replace("/api", "");
  if (path !== "/health") requests.push(`${method} ${path}`);
  if (path === "/profiles/current/") {
    // A rejected promise with a TypeError is how `fetch` reports that no connection was made; a
    // status such as 400 is an answer and resolves.
    if (!profile) throw new TypeError("Failed to fetch");
    return profile();
  }
  if (path === "/messages/unread_count/") {
    // Unlike the list, `unread` is read after the wait, so the counters are those of the moment
    // the gate opens.
    await countersGate;
    return Response.json({ unread_by_chat: unread, mention_by_chat: {} });
  }
  if (path !== "/chats/") return Response.json({});
  // Copied before the wait: an answer held by the gate keeps the state from when it was asked for,
  // however `list` changes later. The copy also gives new objects each time, so a record that
  // stays identical in the store was kept by the store.
  const answered = structuredClone(list);
  // Each request waits for the promise that stood in `gate` when it came here. Putting another
  // promise there lets later requests through but doesn't free this one.
  await gate;
  return answered ? Response.json(answered) : Response.json({ error: "broken" }, { status: 500 });
}

const count = (request: string) => requests.filter((line) => line === request).length;
const refreshes = () => count("GET /chats/");
/** Lets every answer arrive and the cache be written, and makes whoever asks next get a fresh answer. */
const settle = (ms = 2000) => vi.advanceTimersByTimeAsync(ms);
const stored = (): Chat[] => JSON.parse(storage.get("cache_chats") ?? "null");

/** The page after a load: nothing in memory, the storage as it was left. */
async function loadPage() {
  // Without this the imports below would give the same module copies again, with the stores,
  // timers and listeners of the page before.
  vi.resetModules();
  page = new EventTarget();
  vi.stubGlobal("window", page);
  const elements = { documentElement: {}, getElementById: () => null };
  vi.stubGlobal("document", Object.assign(new EventTarget(), { visibilityState: "visible", ...elements }));
  // The globals have to stand before this import, because the cached list is already expected
  // before `startChatData` runs. The imports that follow share this module copy and so the same
  // stores.
  const chats = await import("./index");
  const { ownProfile, patchOwnProfile } = await import("@/stores/profile");
  const shown = () => chats.chatList.get().map(({ last_message }) => last_message?.text);
  return {
    ...chats,
    ownProfile,
    patchOwnProfile,
    shown,
    socket: await import("@/server/socket"),
    http: await import("@/server/http"),
  };
}

async function openPage() {
  const opened = await loadPage();
  // Kept for `afterEach`. A second `openPage` in one test overwrites it, so the first page has to
  // be stopped by hand before.
  stop = opened.startChatData();
  await settle();
  return opened;
}

beforeEach(() => {
  // Comes first, since the expiry of the token below is reckoned from `Date.now()`: 86,400
  // seconds, one day, after the pretended present.
  vi.useFakeTimers({ now: Date.parse(at(10)) });
  profile = () => Response.json({ id: "anna", username: "anna", language: "ru" });
  list = [chat("a"), chat("b")];
  unread = {};
  requests = [];
  gate = Promise.resolve();
  countersGate = Promise.resolve();
  const payload = btoa(JSON.stringify({ exp: Date.now() / 1000 + 86_400 }));
  storage = new Map([["access_token", `x.${payload}.x`]]);
  vi.stubGlobal("localStorage", {
    getItem: (key: string) => storage.get(key) ?? null,
    setItem: (key: string, value: string) => storage.set(key, value),
    removeItem: (key: string) => storage.delete(key),
  });
  vi.stubGlobal("navigator", { userAgent: "Chrome/126.0" });
  vi.stubGlobal("WebSocket", FakeSocket);
  vi.stubGlobal("fetch", answer);
});
afterEach(() => {
  // Stops the page while the pretended timers and globals still stand, so that its cleanup meets
  // the same ones it started with.
  stop?.();
  stop = undefined;
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

describe("the first load", () => {
  it("shows the cached list at once, then the server's, and stores it", async () => {
    storage.set("cache_user", '{"id":"anna"}').set("cache_chats", JSON.stringify([chat("cached")]));
    const { chatList, shown, isChatListKnown, isFirstLoadOver, startChatData } = await loadPage();
    // Nothing has been started yet, so this can only be the stored list. The chat "cached" isn't
    // on the server and has to be gone after the refresh.
    expect([shown(), isChatListKnown.get()]).toEqual([["hi from cached"], true]);
    stop = startChatData();
    expect(isFirstLoadOver.get()).toBe(false);
    await settle();
    expect(isFirstLoadOver.get()).toBe(true);
    expect(shown()).toEqual(["hi from a", "hi from b"]);
    expect(stored()).toEqual(structuredClone(chatList.get()));
  });

  it("stores now and then, and at once when the page is hidden", async () => {
    const { refreshChats } = await openPage();
    const isStored = async (text: string) => {
      list = [chat(text)];
      await refreshChats();
      await settle();
      return stored()[0]?.id === text;
    };
    // Two seconds after the refresh nothing is written yet. The event alone then brings the write
    // at once, and without it the list "next" is there after 2 + 10 seconds.
    expect(await isStored("soon after")).toBe(false);
    document.dispatchEvent(new Event("visibilitychange"));
    expect(stored()[0]?.id).toBe("soon after");
    expect(await isStored("next")).toBe(false);
    await settle(10_000);
    expect(stored()[0]?.id).toBe("next");
  });

  it("keeps far more chats than it writes with each message", async () => {
    const ids = Array.from({ length: 60 }, (_, index) => `c${index}`);
    list = ids.map((id) => chat(id));
    const { chatList, refreshChats } = await openPage();
    const written = stored().length;
    // Only the relation counts here, not the number: some chats are written elsewhere than in
    // `cache_chats`, and the reload below must still find all 60.
    expect(written).toBeLessThan(ids.length);
    // the last of all rises: it stands in one entry only
    list = list.map((held) => (held.id === "c59" ? { ...held, last_message_at: at(11) } : held));
    await refreshChats();
    await settle(12_000);
    expect(stored()).toHaveLength(written);
    const known = chatList.get().map(({ id }) => id);
    const next = (await loadPage()).chatList.get().map(({ id }) => id);
    // Sorted on both sides, because only completeness is compared; of the order, the next line
    // asks just that the risen chat comes first.
    expect(next.toSorted()).toEqual(known.toSorted());
    expect(next[0]).toBe("c59");

    // few are left: none of the others comes back
    stop?.();
    list = [chat("c1")];
    await openPage();
    await settle(12_000);
    expect((await loadPage()).chatList.get().map(({ id }) => id)).toEqual(["c1"]);
  });

  it("goes on with the cache when the network is away", async () => {
    storage.set("cache_user", '{"id":"anna"}').set("cache_chats", JSON.stringify([chat("cached")]));
    profile = null;
    list = null;
    const { isFirstLoadOver, shown } = await openPage();
    // With the 2 seconds of `openPage` that makes 7, by which the first load has to give up. The
    // failed answers must replace neither the shown list nor the stored one.
    await settle(5000);
    expect(isFirstLoadOver.get()).toBe(true);
    expect(shown()).toEqual(["hi from cached"]);
    expect(stored()).toHaveLength(1);
  });

  it("asks again until there is a profile, at once when the network is back", async () => {
    profile = () => Response.json({}, { status: 400 });
    const { isFirstLoadOver } = await openPage();
    await settle(10_000);
    // One request at the start and one repeat within 12 seconds. The `online` event then brings
    // another without waiting for the next repeat, and a success ends the asking.
    expect(count("GET /profiles/current/")).toBe(2);
    expect(isFirstLoadOver.get()).toBe(false);
    profile = () => Response.json({ id: "anna" });
    page.dispatchEvent(new Event("online"));
    await settle();
    expect(isFirstLoadOver.get()).toBe(true);
    const asked = count("GET /profiles/current/");
    await settle(30_000);
    expect(count("GET /profiles/current/")).toBe(asked);
  });

  it("asks for everything side by side, and once", async () => {
    const { startChatData } = await loadPage();
    // With the list held back for good and the clock standing still, the other three requests can
    // only show up if none of them waits for the list.
    gate = new Promise(() => {});
    stop = startChatData();
    await settle(0);
    // This local `list` hides the server's one. Its paths are in alphabetical order to match the
    // sorted requests, and since whole arrays are compared, a request made twice would fail too.
    const list = ["/chats/", "/messages/unread_count/", "/profiles/current/", "/wall/"];
    expect(requests.sort()).toEqual(list.map((path) => `GET ${path}`));
  });

  it("has the list before anything is drawn where the replies are here, and asks no second time", async () => {
    const { startChatData, loadAhead, shown, isFirstLoadOver } = await loadPage();
    const loading = loadAhead();
    await settle(0);
    await loading;
    expect(shown()).toEqual(["hi from a", "hi from b"]);
    stop = startChatData();
    await settle();
    expect(isFirstLoadOver.get()).toBe(true);
    expect([refreshes(), count("GET /profiles/current/")]).toEqual([1, 1]);
  });

  it("draws without the list where that takes long", async () => {
    const { loadAhead, shown } = await loadPage();
    gate = new Promise(() => {});
    const loading = loadAhead();
    await settle(0);
    // Had `loadAhead` waited for the list or for a later timer, this line would hang, as nothing
    // moves the clock any more.
    await loading;
    expect(shown()).toEqual([]);
  });

  it("doesn't undo what the user changed meanwhile", async () => {
    storage.set("cache_user", '{"id":"anna","wall_enabled":true}');
    profile = () => Response.json({ id: "anna", wall_enabled: true, vibe: 5 });
    const { startChatData, ownProfile } = await loadPage();
    stop = startChatData();
    // both, as every change of a setting does
    storage.set("cache_user", '{"id":"anna","wall_enabled":false}');
    page.dispatchEvent(new CustomEvent("velk:profile-patch", { detail: { wall_enabled: false } }));
    await settle();
    // The server's answer still says `wall_enabled: true`. The user's false must win for that one
    // field, while `vibe`, which the user didn't touch, comes from the answer.
    expect(ownProfile.get()).toMatchObject({ wall_enabled: false, vibe: 5 });
  });
});

describe("refreshing", () => {
  it("keeps every record that didn't change, so that one row is drawn anew", async () => {
    const { chatList, refreshChats } = await openPage();
    const [a, b] = chatList.get();
    list = [chat("a"), chat("b", { name: "new" })];
    await refreshChats();
    expect(chatList.get()[0]).toBe(a);
    expect(chatList.get()[1]).not.toBe(b);
    const held = chatList.get();
    await settle();
    await refreshChats();
    // The array itself has to be the same, not just its records, even though the answer was a new
    // copy: nothing changed, so nobody is to be told.
    expect(chatList.get()).toBe(held);
  });

  describe("while one is under way", () => {
    const begin = async () => {
      const opened = await openPage();
      let open = () => {};
      // The function given to `Promise` runs at once, so `open` is already the real resolver when
      // it is returned below.
      gate = new Promise((resolve) => {
        open = resolve;
      });
      const before = refreshes();
      void opened.refreshChats();
      // Lets the request reach the gate, its copy of the list taken. What a test changes after
      // `begin` is therefore unknown to this answer.
      await settle(100);
      opened.http.forgetSharedReads(); // as every live event does
      return { ...opened, open, begun: () => refreshes() - before };
    };

    it("folds all wishes into one more, which they wait for", async () => {
      const { refreshChats, open, begun, shown } = await begin();
      list = [chat("c")];
      const wishes = Promise.all([refreshChats(), refreshChats(), refreshChats()]);
      open();
      await settle();
      await wishes;
      // Two requests: the held one, which still brings the old list, and a single one for all
      // three wishes, which brings "c".
      expect([begun(), shown()]).toEqual([2, ["hi from c"]]);
    });

    it("keeps what the user changed meanwhile, until a later one knows better", async () => {
      const { acceptChange, chatList, refreshChats, open } = await begin();
      const pins = () => chatList.get().map(({ pinned_at }) => pinned_at);
      // If the refresh under way is number 2, the pin is remembered with 2. The answer of 2 isn't
      // later, so the pin is laid over it; refresh 3 is, so the remembered pin is dropped and the
      // server's word counts.
      acceptChange("b", { pinned_at: at(9) });
      open();
      await settle();
      expect(pins()).toEqual([undefined, at(9)]);
      await refreshChats(); // another device has taken the pin away
      expect(pins()).toEqual([undefined, undefined]);
    });

    it("keeps what was told meanwhile", async () => {
      unread = { b: 1 };
      const { chatList, patchChat, removeChat, showArrived, open } = await begin();
      patchChat("b", { name: "new" });
      removeChat("a");
      const sender = { id: "b", username: "b" };
      showArrived("b", { id: "m", created_at: at(8), content: "just now", sender }, "anna");
      open();
      await settle(100);
      // The held answer knows both chats and none of the changes. Laid over it in their order,
      // they rename "b", take "a" out again, and raise the server's counter of 1 by the arrived
      // message to 2.
      expect(chatList.get()).toMatchObject([
        { id: "b", name: "new", last_message: { text: "just now" }, unread_count: 2 },
      ]);
    });
  });

  it("is asked for once after a rain of messages, which show at once; and at once for a chat it lacks", async () => {
    const { showArrived, shown } = await openPage();
    const before = refreshes();
    const arrive = (chatId: string, second: number) => {
      const sender = { id: chatId, username: chatId };
      const content = `${second}`;
      showArrived(chatId, { id: content, created_at: at(second), content, sender }, "anna");
    };
    for (const second of [5, 6, 7, 8]) arrive("b", second);
    // Message 5 is shown within the call and begins the pause of 100 ms. Messages 6, 7 and 8 wait
    // for its end and are then applied in one change, which leaves 8 as the last.
    expect(shown()).toEqual(["5", "hi from a"]);
    await settle(100);
    expect(shown()).toEqual(["8", "hi from a"]);
    // That makes 2900 ms since the messages, still without a request; 200 ms more bring exactly
    // one. The test stays below the 10 seconds of polling, which would add to the count.
    await settle(2800);
    expect(refreshes() - before).toBe(0);
    await settle(200);
    expect(refreshes() - before).toBe(1);
    await settle();
    arrive("unknown", 9);
    await settle(100);
    expect(refreshes() - before).toBe(2);
  });

  it("is drawn at once, then less and less often while changes go on, and with the last of them", async () => {
    const { drawnChats, patchChat } = await openPage();
    const page = new EventTarget();
    // Replaces the document before the list is subscribed to, so that the click below, sent to
    // this object, is heard. The local `page` hides the one that serves as window.
    vi.stubGlobal("document", Object.assign(page, { visibilityState: "visible" }));
    const drawings: Array<[ms: number, name: string | undefined]> = [];
    const start = Date.now();
    const undo = drawnChats.subscribe(() => {
      drawings.push([Date.now() - start, drawnChats.get()[0]?.name]);
    });
    for (let ms = 0; ms < 500; ms += 50) {
      patchChat("a", { name: `${ms}` });
      await settle(50);
    }
    await settle(700);
    patchChat("a", { name: "pressed" });
    page.dispatchEvent(new Event("click"));
    await settle(1800);
    patchChat("a", { name: "later" });
    await settle(50);
    undo();
    // The first change is drawn at 0 ms and the next drawing comes after 100, before the change
    // made at that same moment, hence "50". The next gap is 1000 ms and ends with the last change,
    // "450". After the click at 1200 the drawing takes only 100 ms. By 3000 it has been quiet for
    // 1700 ms, so "later" is drawn without delay.
    expect(drawings).toEqual([
      [0, "0"],
      [100, "50"],
      [1100, "450"],
      [1300, "pressed"],
      [3000, "later"],
    ]);
  });

  it("is drawn in steps from the top where many chats have changed", async () => {
    list = [..."abcdefgh"].map((id) => chat(id));
    const { drawnChats, patchChat } = await openPage();
    const drawings: string[] = [];
    const undo = drawnChats.subscribe(() => {
      drawings.push(
        drawnChats
          .get()
          .map(({ id, name }) => (name === "new" ? id.toUpperCase() : id))
          .join(""),
      );
    });
    for (const id of "bdfghca") patchChat(id, { name: "new" });
    await settle(1000);
    undo();
    // The changes come without a pause, so they fall into one round. The first step takes five
    // changed chats from the top, a, b, c, d and f, skipping the unchanged e; g and h follow. The
    // order of the changes doesn't matter: a was changed last.
    expect(drawings).toEqual(["ABCDeFgh", "ABCDeFGH"]);
  });

  it("isn't ended by a request that never comes back, nor undone by one that comes late", async () => {
    const { refreshChats, shown } = await openPage();
    let open = () => {};
    gate = new Promise((resolve) => {
      open = resolve;
    });
    void refreshChats();
    await settle(1000);
    // Frees only later requests; the first still hangs on the old promise. When that opens at
    // last, its answer with "a" and "b" is older than what is shown and has to be dropped.
    gate = Promise.resolve();
    list = [chat("c")];
    await settle(50_000);
    expect(shown()).toEqual(["hi from c"]);
    open();
    await settle(100);
    expect(shown()).toEqual(["hi from c"]);
  });

  it("doesn't wait for the counters, which find their way into the list when they come", async () => {
    const { chatList, refreshChats, showArrived, shown } = await openPage();
    let open = () => {};
    countersGate = new Promise((resolve) => {
      open = resolve;
    });
    // "c" has its counter in the list itself and "a" only in the counters. The late counters say 1
    // for "c" but don't know of the message that arrived meanwhile, so 1 + 1 = 2 has to stand.
    [list, unread] = [[chat("a"), chat("c", { unread_count: 1 })], { a: 3, c: 1 }];
    void refreshChats();
    await settle(500);
    expect(shown()).toEqual(["hi from a", "hi from c"]);
    const sender = { id: "c", username: "c" };
    showArrived("c", { id: "m", created_at: at(8), content: "just now", sender }, "anna");
    open();
    await settle(100);
    expect(chatList.get()).toMatchObject([
      { id: "c", last_message: { text: "just now" }, unread_count: 2 },
      { id: "a", unread_count: 3 },
    ]);
  });

  it("keeps the list when the server answers with an error", async () => {
    const { refreshChats, shown } = await openPage();
    list = null;
    void refreshChats();
    await settle(5000);
    expect(shown()).toEqual(["hi from a", "hi from b"]);
    expect(stored()).toHaveLength(2);
  });

  it("polls every 10 s without a socket, also from a cut on, and every 60 s with one", async () => {
    const { ownProfile, patchOwnProfile, socket } = await openPage();
    const during = async (ms: number, act = () => {}) => {
      const before = refreshes();
      act();
      await settle(ms);
      return refreshes() - before;
    };
    await settle(10_000);
    expect(await during(30_000)).toBe(3);
    socket.connectUserSocket("anna");
    await settle(2000);
    // the list is 2 s old, but what came before the socket opened may be missing: one in a moment, then as usual
    expect(await during(100, () => FakeSocket.last.open())).toBe(0);
    expect(await during(58_000)).toBe(1);
    expect(await during(3000)).toBe(1);
    // neither a setting nor anything else of the own profile is a reason; another user is
    expect(await during(30_000, () => patchOwnProfile({ vibe: 7 }))).toBe(0);
    expect(await during(100, () => ownProfile.set({ id: "boris", username: "boris" }))).toBe(1);
    // Only the state changes, no event tells of it: the polling has to look at the socket itself
    // to go back to every 10 seconds.
    FakeSocket.last.readyState = 3;
    expect(await during(30_000)).toBe(3);
    await settle(6000);
    expect(await during(100, () => FakeSocket.last.open())).toBe(1);
    stop?.();
    expect(await during(300_000)).toBe(0);
  });
});

describe("what a window reports", () => {
  it("shows at once and goes to its place", async () => {
    const { onLatest, shown } = await openPage();
    onLatest("b", summary("sent", 5));
    expect(shown()).toEqual(["sent", "hi from a"]);
  });

  it("is nothing that may still fail to arrive", async () => {
    const { onLatest, shown } = await openPage();
    onLatest("b", { ...summary("on its way", 5), id: "pending-1767268805000-ab1cd" });
    expect(shown()).toEqual(["hi from a", "hi from b"]);
  });

  it("gives way to the server at once when its newest message was deleted", async () => {
    const { onLatest, openChat, shown } = await openPage();
    openChat.set({ id: "a" });
    onLatest("a", summary("a mistake", 5));
    // An older message than the one just reported means that the newer one is gone. The list can't
    // merely keep the newest by time, or "a mistake" would stay.
    onLatest("a", summary("hi from a", 1));
    await settle();
    expect(shown()).toEqual(["hi from a", "hi from b"]);
  });

  it("gives way to the server once the chat is closed and the list is fresh", async () => {
    const { onLatest, openChat, refreshChats, shown } = await openPage();
    openChat.set({ id: "a" });
    onLatest("a", summary("mine", 5));
    // The server still has the old text, but while the chat is open the window's report stands
    // above a fresh answer.
    await refreshChats();
    expect(shown()).toContain("mine");
    openChat.set(null);
    await settle();
    // `last_message_at` stays at `at(1)`, older than "mine" of `at(5)`. The server's text must win
    // all the same once the chat is closed.
    list = [chat("a", { last_message: { text: "after deleting", sender_id: "a", read: true } }), chat("b")];
    await refreshChats();
    expect(shown()).toEqual(["after deleting", "hi from b"]);
  });

  it("never brings the text of a secret chat to the disk", async () => {
    const sealed = {
      text: "Зашифрованное сообщение",
      sender_id: "s",
      read: false,
      cipher: "x7",
      created_at: at(1),
    };
    list = [chat("s", { kind: "secret", last_message: sealed })];
    const { onLatest, patchChat, shown, refreshChats } = await openPage();
    onLatest("s", summary("the plan", 5));
    // Makes a new record that still carries the readable text, so recognising just the reported
    // object wouldn't keep it off the disk.
    patchChat("s", ({ last_message }) => ({ last_message: last_message && { ...last_message, read: true } }));
    onLatest("s", summary("the other plan", 6));
    expect(shown()).toEqual(["the other plan"]);
    await settle();
    await refreshChats();
    await settle();
    expect([...storage.values()].join()).not.toContain("plan");
    expect(stored()[0]?.last_message).toEqual(sealed);
    // the next start, before the server has answered
    const next = await loadPage();
    // The page wasn't started, so the sealed summary to write in place of this text can only come
    // from the stored list.
    next.onLatest("s", summary("a third plan", 7));
    await settle();
    expect(stored()[0]?.last_message).toEqual(sealed);
  });
});

describe("reading", () => {
  const counters = (chats: readonly Chat[]) => chats.map(({ unread_count }) => unread_count);

  it("counts nothing in the open chat and in the one closed just now", async () => {
    unread = { a: 2, b: 1 };
    const { chatList, openChat, refreshChats, unreadAtOpen } = await openPage();
    openChat.set({ id: "a" });
    // Opening sets the counter to 0 at once; `unreadAtOpen` keeps the 2 that stood there before.
    expect([unreadAtOpen.get(), ...counters(chatList.get())]).toEqual([2, 0, 1]);
    await settle();
    expect(count("POST /messages/mark_chat_as_read/")).toBe(1);
    await refreshChats();
    openChat.set(null);
    await settle(50);
    expect(count("POST /messages/mark_chat_as_read/")).toBe(2);
    await settle(3000);
    await refreshChats();
    // The server goes on saying 2 in this test. About 3 seconds after closing, the list still
    // holds its own 0 against that; about 9 seconds after, it takes the server's number again.
    expect(counters(chatList.get())).toEqual([0, 1]);
    await settle(6000);
    await refreshChats();
    expect(counters(chatList.get())).toEqual([2, 1]);
  });

  it("leaves out what comes right after the chat was closed", async () => {
    const { onLatest, openChat } = await openPage();
    // Imported after `openPage`, so that it comes from the module copies this page uses.
    const { raise } = await import("@/platform/events");
    openChat.set({ id: "a" });
    onLatest("a", summary("seen", 5));
    await settle();
    openChat.set(null);
    raise("velk:ping", { chat_id: "a", message: { id: "unseen", created_at: at(6) } });
    await settle(50);
    // Opening marks the whole chat. On closing, the window has reported "seen" as its newest, so
    // only that message is named and "unseen" isn't marked along with it. Without such a report,
    // as in the test before, closing marks the whole chat.
    expect(requests.filter((line) => line.includes("as_read"))).toEqual([
      "POST /messages/mark_chat_as_read/",
      "POST /messages/seen/mark_as_read/",
    ]);
  });

  it("leaves out what came while the user was elsewhere, who returns for another chat", async () => {
    const { chatList, onLatest, openChat } = await openPage();
    const show = async (visibilityState: "visible" | "hidden") => {
      Object.assign(document, { visibilityState });
      document.dispatchEvent(new Event("visibilitychange"));
      await settle(1);
    };
    openChat.set({ id: "a" });
    onLatest("a", summary("seen", 5));
    await settle();
    await show("hidden");
    onLatest("a", summary("unseen", 6));
    [list, unread] = [[chat("a", { last_message_at: at(6) }), chat("b")], { a: 1 }];
    await show("visible");
    openChat.set({ id: "b" });
    await settle();
    expect(requests.filter((line) => line.includes("as_read"))).toEqual([
      "POST /messages/mark_chat_as_read/",
      "POST /messages/seen/mark_as_read/",
      "POST /messages/mark_chat_as_read/",
    ]);
    // "unseen" was reported while the page was hidden, and the user left for "b" right after
    // returning, so the server's 1 for "a" stays.
    expect(counters(chatList.get())).toEqual([1, 0]);

    // whoever stays has seen it
    openChat.set({ id: "a" });
    await show("hidden");
    await show("visible");
    await settle();
    requests = [];
    openChat.set(null);
    await settle();
    expect(counters(chatList.get())).toEqual([0, 0]);
    expect(requests.filter((line) => line.includes("as_read"))).toEqual([
      "POST /messages/mark_chat_as_read/",
    ]);
  });

  it("without a connection holds, and is told with the next one", async () => {
    unread = { a: 2 };
    const { chatList, onLatest, openChat, refreshChats } = await openPage();
    const { raise } = await import("@/platform/events");
    const fetchNothing = async () => {
      throw new TypeError("Failed to fetch");
    };
    vi.stubGlobal("fetch", fetchNothing);
    openChat.set({ id: "a" });
    onLatest("a", summary("seen", 1));
    await settle();
    openChat.set(null);
    await settle(60_000);
    vi.stubGlobal("fetch", answer);
    requests = [];
    await refreshChats();
    // More than a minute after closing, the server's 2 is still overruled, far longer than in the
    // first test here: the server couldn't be told yet.
    expect(counters(chatList.get())).toEqual([0, 0]);
    raise("velk:socket-open");
    await settle();
    // The second opening must bring no request, as the mark was delivered with the first. Hence
    // just one line below.
    raise("velk:socket-open");
    await settle();
    expect(requests.filter((line) => line.includes("as_read"))).toEqual([
      "POST /messages/seen/mark_as_read/",
    ]);
  });

  it("lasts when a chat closes before the list has come to know it", async () => {
    const { chatList, onLatest, openChat, refreshChats } = await openPage();
    openChat.set({ id: "new" });
    onLatest("new", summary("hello", 5));
    openChat.set(null);
    [list, unread] = [[chat("new", { last_message_at: at(5) })], { new: 1 }];
    await refreshChats();
    // The reading up to `at(5)` was remembered for a chat the list didn't hold. The record that
    // then arrives is no newer than that, so its counter of 1 becomes 0.
    expect(counters(chatList.get())).toEqual([0]);
  });

  it("isn't done by a window that nobody sees", async () => {
    unread = { a: 2 };
    const { chatList, onLatest, openChat } = await openPage();
    openChat.set({ id: "b" });
    onLatest("a", summary("unseen", 5));
    // A report for "a" while "b" is the open chat moves no counter; the same call after "a" was
    // opened leaves it at 0.
    expect(counters(chatList.get())).toEqual([2, 0]);
    openChat.set({ id: "a" });
    onLatest("a", summary("seen", 6));
    expect(counters(chatList.get())).toEqual([0, 0]);
  });
});
