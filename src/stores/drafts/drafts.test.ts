import { beforeEach, expect, it, vi } from "vitest";
// prepared before the first test: each loads its own copy, and its time is short
import ".";

let storage: Map<string, string>;
let told: string[];

async function loadDrafts() {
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
  });
  vi.stubGlobal("window", new EventTarget());
  window.addEventListener("velk:drafts", (event) => told.push((event as CustomEvent).detail.chatId));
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
  saveDraft("b", "x".repeat(10_001));
  expect(readAllDrafts().b).toHaveLength(10_000);
  saveDraft("a", " \n ");
  expect(Object.keys(readAllDrafts())).toEqual(["b"]);
  expect(told).toEqual(["a", "b", "a"]);
});

it("pushes out the draft that was changed longest ago", async () => {
  const { readAllDrafts, saveDraft } = await loadDrafts();
  for (let chat = 0; chat < 200; chat++) {
    vi.advanceTimersByTime(1);
    saveDraft(`c${chat}`, "text");
  }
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
  (await import("@/server/cache")).freezeCaches();
  saveDraft("a", "late");
  expect(storage.get("velk:drafts")).toBe("{");
});

it("shows in a field what another tab makes of its draft, but not over what was typed here since", async () => {
  const { followDraft, saveDraft } = await loadDrafts();
  const texts: Record<string, string> = { same: "half", ahead: "half a thought", other: "half" };
  for (const chatId of Object.keys(texts)) {
    saveDraft(chatId, "half");
    followDraft(chatId, { read: () => texts[chatId]!, write: (text) => void (texts[chatId] = text) });
  }
  const oldValue = storage.get("velk:drafts");
  saveDraft("same", "");
  saveDraft("ahead", "");
  const change = { key: "velk:drafts", oldValue, newValue: storage.get("velk:drafts") };
  window.dispatchEvent(Object.assign(new Event("storage"), change));
  expect(texts).toEqual({ same: "", ahead: "half a thought", other: "half" });
});

it("leaves in its field what another tab's drafts have pushed out", async () => {
  const { followDraft, readDraft, saveDraft } = await loadDrafts();
  saveDraft("a", "half a thought");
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
  expect([readDraft("a"), text]).toEqual(["", "half a thought"]);
});

it("puts words that come back above what was written since, whose custom emoji stay", async () => {
  const { readWholeDraft, returnToDraft, saveDraft } = await loadDrafts();
  const emoji = (offset: number) => ({ offset, length: 2, emoji_id: "h", url: "/h.png" });
  saveDraft("a", "so 💛", { ranges: [emoji(3)] });
  returnToDraft("a", "💛 first", { ranges: [emoji(0)] });
  expect(readWholeDraft("a")).toMatchObject({ text: "💛 first\nso 💛", ranges: [emoji(0), emoji(12)] });
});

it("hands the words of an edit to the next tab once theirs is closed, and to one alone", async () => {
  const tabs = [new Map<string, string>(), new Map<string, string>()];
  const alive = new Set<string>();
  const openTab = async (tab: Map<string, string>) => {
    vi.stubGlobal("sessionStorage", {
      getItem: (key: string) => tab.get(key) ?? null,
      setItem: (key: string, value: string) => tab.set(key, value),
      removeItem: (key: string) => tab.delete(key),
    });
    const drafts = await loadDrafts();
    const { pageId } = await import("@/platform/last-run");
    alive.add(pageId);
    return { ...drafts, close: () => alive.delete(pageId) };
  };
  const request = async (name: string, _: object, act: (lock: object | null) => Promise<unknown>) =>
    act(alive.has(name.replace("velk-page:", "")) ? null : {});
  vi.stubGlobal("navigator", { userAgent: "", locks: { request } });
  const taken = vi.fn();
  const edit = { id: "m", text: "new words", ranges: [] };

  const first = await openTab(tabs[0]!);
  first.keepEdit("chat", edit);
  const second = await openTab(tabs[1]!);
  const look = async () => {
    second.inheritEdit("chat", taken);
    await vi.advanceTimersByTimeAsync(0);
  };
  await look();
  expect([second.leftEdit("chat"), taken.mock.calls]).toEqual([null, []]);
  first.close();
  await look();
  await look();
  expect(taken.mock.calls).toMatchObject([[edit]]);
  second.keepEdit("chat", null);
  second.close();
  const third = await openTab(new Map());
  third.inheritEdit("chat", taken);
  await vi.advanceTimersByTimeAsync(0);
  expect(taken).toHaveBeenCalledOnce();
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
  expect(isAsked()).toBe(false);
});
