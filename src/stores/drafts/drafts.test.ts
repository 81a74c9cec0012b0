/*
 * Checks drafts and half-finished edits against storages made of plain maps, with a clock that
 * moves only when a test moves it. Each test loads fresh modules, and the tests of edits load one
 * copy for each page, so that several tabs can run side by side over one local storage. What
 * another tab does is played by hand: a storage event is dispatched, or a page is closed by giving
 * up its lock.
 */
import { beforeEach, describe, expect, it, vi } from "vitest";
// prepared before the first test: each loads its own copy, and its time is short
import ".";

let storage: Map<string, string>;
let told: string[];

async function loadDrafts() {
  // The modules hold state, such as the followed fields and whether the listener is set. Without
  // the reset a later test would count as listening already, though its new window has no
  // listener.
  vi.resetModules();
  return import("./index");
}

beforeEach(() => {
  vi.useFakeTimers();
  storage = new Map();
  told = [];
  vi.stubGlobal("localStorage", {
    getItem: (key: string) => storage.get(key) ?? null,
    setItem: (key: string, value: string) => storage.set(key, value),
    removeItem: (key: string) => storage.delete(key),
    key: (at: number) => [...storage.keys()][at] ?? null,
    get length() {
      return storage.size;
    },
  });
  vi.stubGlobal("window", new EventTarget());
  window.addEventListener("velk:drafts", (event) => told.push((event as CustomEvent).detail.chatId));
  // Vitest runs the returned function after each test.
  return () => {
    vi.useRealTimers();
    vi.unstubAllGlobals();
  };
});

it("keeps a text as it was typed until it is emptied, and tells of changes only", async () => {
  const { readAllDrafts, readDraft, saveDraft } = await loadDrafts();
  saveDraft("a", " half a thought ");
  saveDraft("a", " half a thought ");
  expect([readDraft("a"), readDraft("b")]).toEqual([" half a thought ", ""]);
  // One character over the limit of 10,000: the last one is cut off.
  saveDraft("b", "x".repeat(10_001));
  expect(readAllDrafts().b).toHaveLength(10_000);
  saveDraft("a", " \n ");
  expect(Object.keys(readAllDrafts())).toEqual(["b"]);
  // Four saves of "a" and "b" changed something, the repeated one didn't and raised no event.
  expect(told).toEqual(["a", "b", "a"]);
});

it("pushes out the draft that was changed longest ago", async () => {
  const { readAllDrafts, saveDraft } = await loadDrafts();
  for (let chat = 0; chat < 200; chat++) {
    vi.advanceTimersByTime(1);
    saveDraft(`c${chat}`, "text");
  }
  // The chats were saved at 1 to 200 ms, and "c0" moves to 201. With "new" there are 201 drafts,
  // and "c1", from 2 ms, is now the oldest.
  vi.advanceTimersByTime(1);
  saveDraft("c0", "changed");
  saveDraft("new", "text");
  const kept = readAllDrafts();
  expect(Object.keys(kept)).toHaveLength(200);
  expect(kept).toMatchObject({ c0: "changed", new: "text" });
  expect(kept).not.toHaveProperty("c1");
});

it("reads what can't be read as nothing, and writes nothing for an account that is being left", async () => {
  storage.set("velk:drafts", '{"a":{"t":"kept","at":1},"b":7,"c":null}');
  const { readAllDrafts, saveDraft } = await loadDrafts();
  expect(readAllDrafts()).toEqual({ a: "kept" });
  storage.set("velk:drafts", "{");
  expect(readAllDrafts()).toEqual({});
  // Imported after the drafts were loaded and without another reset, so this is the very module
  // that they ask. The broken entry staying as it is shows that nothing was written.
  (await import("@/server/cache")).freezeCaches();
  saveDraft("a", "late");
  expect(storage.get("velk:drafts")).toBe("{");
});

it("shows in a field what another tab makes of its draft, but not over what was typed here since", async () => {
  const { followDraft, saveDraft } = await loadDrafts();
  // One field shows the stored draft, one was typed in further, and the draft of the third doesn't
  // change.
  const texts: Record<string, string> = { same: "half", ahead: "half a thought", other: "half" };
  for (const chatId of Object.keys(texts)) {
    saveDraft(chatId, "half");
    followDraft(chatId, { read: () => texts[chatId]!, write: (text) => void (texts[chatId] = text) });
  }
  const oldValue = storage.get("velk:drafts");
  // These saves play the other tab. They don't touch the fields, which only hear of the change
  // through the event below, as a browser sends it to the other tabs.
  saveDraft("same", "");
  saveDraft("ahead", "");
  const change = { key: "velk:drafts", oldValue, newValue: storage.get("velk:drafts") };
  window.dispatchEvent(Object.assign(new Event("storage"), change));
  expect(texts).toEqual({ same: "", ahead: "half a thought", other: "half" });
});

it("leaves in its field what another tab's drafts have pushed out", async () => {
  const { followDraft, readDraft, saveDraft } = await loadDrafts();
  saveDraft("a", "half a thought");
  // With "a" these make 200 drafts, the most that are kept, and "a" is the oldest. The next new
  // one pushes it out.
  for (let chat = 1; chat < 200; chat++) {
    vi.advanceTimersByTime(1);
    saveDraft(`c${chat}`, "text");
  }
  let text = readDraft("a");
  followDraft("a", { read: () => text, write: (news) => void (text = news) });
  const oldValue = storage.get("velk:drafts");
  saveDraft("new", "text");
  const change = { key: "velk:drafts", oldValue, newValue: storage.get("velk:drafts") };
  window.dispatchEvent(Object.assign(new Event("storage"), change));
  // The draft is gone, but the new value holds the full 200, so its absence doesn't count as sent
  // or emptied.
  expect([readDraft("a"), text]).toEqual(["", "half a thought"]);
});

it("puts words that come back above what was written since, whose custom emoji stay", async () => {
  const { readWholeDraft, returnToDraft, saveDraft } = await loadDrafts();
  const emoji = (offset: number) => ({ offset, length: 2, emoji_id: "h", url: "/h.png" });
  saveDraft("a", "so 💛", { ranges: [emoji(3)] });
  returnToDraft("a", "💛 first", { ranges: [emoji(0)] });
  // Offsets count UTF-16 units, two for the emoji. The returned text has 8 and the line break 1,
  // so the emoji below moves from 3 to 12.
  expect(readWholeDraft("a")).toMatchObject({ text: "💛 first\nso 💛", ranges: [emoji(0), emoji(12)] });
});

it("takes no words back that the draft has no room for, and leaves what was written", async () => {
  const { followDraft, keepDraft, readDraft, returnToDraft, saveDraft } = await loadDrafts();
  saveDraft("closed", "x".repeat(9_990));
  // 17 characters, a line break and 9,990 make 10,008, which is over the limit.
  expect(returnToDraft("closed", "not a word may go")).toBe(false);
  expect(readDraft("closed")).toBe("x".repeat(9_990));

  saveDraft("open", "older");
  let text = "older and newer";
  // as the composer does it
  followDraft("open", { read: () => text, write: () => void (text = readDraft("open")) });
  const { setItem } = localStorage;
  localStorage.setItem = () => {
    throw new DOMException("", "QuotaExceededError");
  };
  keepDraft("open", text);
  // There is room by length, but the write fails. It must return before the field is written to:
  // this field fills itself from the draft, which still says "older", and the newer words would be
  // lost.
  expect(returnToDraft("open", "first")).toBe(false);
  expect(text).toBe("older and newer");
  // `dispatchEvent` gives false when a listener has called `preventDefault`, which is how a page
  // has the browser ask.
  const isAsked = () => !window.dispatchEvent(new Event("beforeunload", { cancelable: true }));
  expect(isAsked()).toBe(true);
  localStorage.setItem = setItem;
  expect(returnToDraft("open", "first")).toBe(true);
  expect([text, readDraft("open"), isAsked()]).toEqual([
    "first\nolder and newer",
    "first\nolder and newer",
    false,
  ]);
});

describe("edits", () => {
  const edit = (id: string, text: string) => ({ id, text, ranges: [] });
  // The ids of the pages that still run.
  let alive: Set<string>;

  beforeEach(() => {
    alive = new Set();
    // A running page holds its lock, so the request gets null; for a closed one the lock is
    // granted.
    const request = async (name: string, _: object, act: (lock: object | null) => Promise<unknown>) =>
      act(alive.has(name.replace("velk-page:", "")) ? null : {});
    vi.stubGlobal("navigator", { userAgent: "", locks: { request } });
  });

  /** The next page of a tab, which is known by its storage. */
  async function openPage(tab = new Map<string, string>()) {
    // All pages share one global, so each must put its own tab's storage there before it acts.
    const enter = () =>
      vi.stubGlobal("sessionStorage", {
        getItem: (key: string) => tab.get(key) ?? null,
        setItem: (key: string, value: string) => tab.set(key, value),
        removeItem: (key: string) => tab.delete(key),
      });
    const { inheritEdit, keepEdit, leftEdit } = await loadDrafts();
    // From the same load as the functions above, so it is the id under which they store.
    const { pageId } = await import("@/platform/last-run");
    alive.add(pageId);
    return {
      pageId,
      keep(words: ReturnType<typeof edit> | null) {
        enter();
        keepEdit("chat", words);
      },
      /** The words that one finds when the chat is opened. */
      async find() {
        enter();
        // The tab's own words come first. If there are any, they are stored under this page's id,
        // and `inheritEdit` then takes no others.
        const found = [leftEdit("chat")?.text];
        inheritEdit("chat", ({ text }) => found.push(text));
        // `inheritEdit` looks only after the next paint, which the fake clock has to bring about.
        await vi.advanceTimersByTimeAsync(100);
        return found.filter(Boolean);
      },
      close: () => alive.delete(pageId),
    };
  }

  it("hands each tab's words to the next one once theirs is closed, the latest first and none twice", async () => {
    const [first, second, third] = [await openPage(), await openPage(), await openPage()];
    first.keep(edit("a", "from the first"));
    vi.advanceTimersByTime(1);
    second.keep(edit("b", "from the second"));
    third.keep(edit("b", "from the second"));
    const heir = await openPage();
    expect(await heir.find()).toEqual([]);
    for (const page of [first, second, third]) page.close();
    // The second and third left the same words: one copy is handed over, the other removed with
    // it. The first's differ and stay for the next page.
    expect(await heir.find()).toEqual(["from the second"]);
    const other = await openPage();
    expect(await other.find()).toEqual(["from the first"]);
    // what one tab has sent is no other's
    heir.keep(null);
    other.close();
    // The heir has given up its own edit, so it is free to take the one that the other page had
    // inherited.
    expect(await heir.find()).toEqual(["from the first"]);
    heir.keep(null);
    heir.close();
    expect(await (await openPage()).find()).toEqual([]);
  });

  it("finds them in each tab that is loaded anew, unless another has gone on with them", async () => {
    const tabs = [new Map<string, string>(), new Map<string, string>()];
    const pages = [await openPage(tabs[0]), await openPage(tabs[1])];
    for (const [at, page] of pages.entries()) page.keep(edit("m", `tab ${at}`));
    for (const page of pages) page.close();
    const next = [await openPage(tabs[0]), await openPage(tabs[1])];
    // The edit of the second tab lies there too and its page is closed, but a page that has its
    // own leaves it alone.
    expect(await next[0]!.find()).toEqual(["tab 0"]);
    expect(await next[1]!.find()).toEqual(["tab 1"]);

    next[0]!.close();
    const reloaded = await openPage(tabs[0]);
    expect(await (await openPage()).find()).toEqual(["tab 0"]);
    // Its session storage still has the words, marked as shared. The shared copy is gone, which
    // means that another tab took them.
    expect(await reloaded.find()).toEqual([]);
  });

  it("reads what earlier clients have left, once", async () => {
    const left = (page: string) => JSON.stringify({ ...edit("m", page), page });
    storage.set("velk:edit:chat", left("second"));
    // Its key begins like those of "chat" but belongs to the place "chat-2", so it must not turn
    // up below.
    storage.set("velk:edit:chat-2", left("elsewhere"));
    // the first tab's words were written over in the storage of all
    expect(await (await openPage(new Map([["velk:edit:chat", left("first")]]))).find()).toEqual(["first"]);
    // Here the page named in the session storage matches the shared entry, which is removed as it
    // is taken over.
    const second = await openPage(new Map([["velk:edit:chat", left("second")]]));
    expect(await second.find()).toEqual(["second"]);
    expect(await (await openPage()).find()).toEqual([]);

    storage.set("velk:edit:chat", left("closed"));
    expect(await (await openPage()).find()).toEqual(["closed"]);
    // The page before still runs and now holds the words under its own id.
    expect(await (await openPage()).find()).toEqual([]);
  });
});

it("lets the page ask before it closes over a text for which there is no room", async () => {
  const { keepDraft } = await loadDrafts();
  const { isBusy } = await import("@/platform/log");
  const { setItem } = localStorage;
  localStorage.setItem = () => {
    throw new DOMException("", "QuotaExceededError");
  };
  const isAsked = () => !window.dispatchEvent(new Event("beforeunload", { cancelable: true }));
  keepDraft("a", "half a thought");
  // Nothing could be stored, so the draft reads as empty and differs from the text.
  expect([isBusy("letters"), isAsked()]).toEqual([true, true]);
  localStorage.setItem = setItem;
  keepDraft("a", "half a thought and more");
  expect([isBusy("letters"), isAsked()]).toEqual([false, false]);

  // whoever signs out isn't kept on a page that belongs to nobody
  localStorage.setItem = () => {
    throw new DOMException("", "QuotaExceededError");
  };
  keepDraft("a", "half");
  (await import("@/server/cache")).freezeCaches();
  // No draft is saved in between: the freeze alone ends the asking.
  expect(isAsked()).toBe(false);
});
