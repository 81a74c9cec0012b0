/*
 * Checks that a broken-off edit comes back once its message is loaded, even if another message was
 * edited in between. Each opened page imports the modules afresh, as a reload would, while the
 * stubbed storage lasts for the whole test and carries the edits from page to page. Time is faked,
 * so pages move on only when the helpers advance the clock.
 */
import { beforeEach, expect, it, vi } from "vitest";
import type { WindowState } from "@/components/conversation/state";
import { createStore } from "@/platform/store";
// prepared before the first test: each page loads its own copy
import "./drafts";

/**
 * Like the browser's storage, it gives null for a missing key or index, not undefined.
 */
const storageOf = (entries: Map<string, string>) => ({
  getItem: (key: string) => entries.get(key) ?? null,
  setItem: (key: string, value: string) => entries.set(key, value),
  removeItem: (key: string) => entries.delete(key),
  key: (at: number) => [...entries.keys()][at] ?? null,
  get length() {
    return entries.size;
  },
});

beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal("localStorage", storageOf(new Map()));
  vi.stubGlobal("sessionStorage", storageOf(new Map()));
  // the pages of this test follow one another: each has ended when the next one looks
  const request = async (_name: string, _options: object, act: (lock: object) => Promise<unknown>) => act({});
  vi.stubGlobal("navigator", { userAgent: "", locks: { request } });
  // Vitest runs the returned function after each test.
  return () => {
    vi.useRealTimers();
    vi.unstubAllGlobals();
  };
});

/** The next page of the tab, with the chat opened; of its messages only `loaded` are there. */
async function openPage(...loaded: string[]) {
  // Must come before both imports: they then share one new copy of the stores, with nothing left
  // in memory from the page before.
  vi.resetModules();
  const { resumeEdit } = await import("./drafts");
  const { keepEdit } = await import("@/stores/drafts");
  const composer = createStore<{ editing: string | null }>({ editing: null });
  const list = createStore({ byKey: new Map<string, unknown>() });
  const load = (...ids: string[]) => {
    list.set(({ byKey }) => ({
      byKey: new Map([...byKey, ...ids.map((id) => [id, { _key: id }] as const)]),
    }));
    return vi.advanceTimersByTimeAsync(100);
  };
  await load(...loaded);
  let text = "";
  // `keyOf` finds nothing here, so a message counts as there only once `list` holds it.
  const state = { chatId: "chat", composer, conversation: { keyOf: () => undefined, list } };
  const open = () => resumeEdit(state as unknown as WindowState, (words) => void (text = words));
  let close = open();
  await vi.advanceTimersByTimeAsync(100);
  return {
    load,
    // The composer changes first, so that a waiting edit can be put off before `keepEdit` stores
    // this one in its place.
    edit(id: string, words: string) {
      composer.set({ editing: id });
      keepEdit("chat", { id, text: words, ranges: [] });
    },
    endEdit() {
      composer.set({ editing: null });
      keepEdit("chat", null);
    },
    // Closes and opens the chat without a reload: the modules keep their memory.
    async reopen() {
      close();
      close = open();
      await vi.advanceTimersByTimeAsync(100);
    },
    // `text` keeps the last words set even after an edit has ended, so checks for no edit look at
    // the first item only.
    shown: () => [composer.get().editing, text],
  };
}

it("keeps the new words of a message that isn't loaded yet while another one is edited", async () => {
  const first = await openPage("old");
  first.edit("old", "new words");

  // reloaded in the middle of the other edit
  const second = await openPage("late");
  second.edit("late", "other words");
  const third = await openPage("late");
  expect(third.shown()).toEqual(["late", "other words"]);
  third.endEdit();
  await third.reopen();
  expect(third.shown()[0]).toBeNull();

  // reloaded after it
  const fourth = await openPage("late");
  fourth.edit("late", "more");
  fourth.endEdit();
  const fifth = await openPage("late");
  expect(fifth.shown()[0]).toBeNull();
  // The put-off edit has waited in storage through the edits of "late" and resumes when its
  // message appears.
  await fifth.load("old");
  expect(fifth.shown()).toEqual(["old", "new words"]);
  fifth.endEdit();
  await fifth.reopen();
  expect((await openPage("old", "late")).shown()[0]).toBeNull();
});

it("goes on with them in the same window once the other edit has ended", async () => {
  (await openPage("old")).edit("old", "new words");
  const page = await openPage("late");
  page.edit("late", "other words");
  // Has to precede the load: if "old" appeared during this edit, `resumeEdit` would stop waiting
  // for it.
  page.endEdit();
  await page.load("old");
  expect(page.shown()).toEqual(["old", "new words"]);
  page.endEdit();
  expect((await openPage("old", "late")).shown()[0]).toBeNull();
});
