/*
 * Opens one simulated page after another on the same fake IndexedDB and checks which files come
 * back into a tray. `openPage` resets the modules and imports them anew, so a later page knows an
 * earlier one's files only from what was stored, never from the maps in memory. Each test starts
 * with a fresh database, fills trays on a first page, waits until the letters are no longer busy,
 * and then opens the next page.
 */
import "fake-indexeddb/auto";
import { IDBFactory } from "fake-indexeddb";
import { afterEach, expect, it, vi } from "vitest";
import type { Attachment } from "@/stores/conversation";
// prepared before the first test: each loads its own copy, and its time is short
import ".";

const storage = new Map<string, string>();

async function openPage() {
  vi.resetModules();
  vi.stubGlobal("window", new EventTarget());
  vi.stubGlobal("navigator", { userAgent: "", onLine: true });
  const document = { visibilityState: "visible", documentElement: {}, getElementById: () => null };
  vi.stubGlobal("document", Object.assign(new EventTarget(), document));
  vi.stubGlobal("localStorage", {
    getItem: (key: string) => storage.get(key) ?? null,
    setItem: (key: string, value: string) => storage.set(key, value),
    removeItem: (key: string) => storage.delete(key),
  });
  const { createStore } = await import("@/platform/store");
  const { isBusy } = await import("@/platform/log");
  const { setPace, startOutgoing } = await import("@/stores/outgoing");
  const { keepFile, keepTray, takeLeftFiles } = await import(".");
  setPace({ storing: 0, heirless: 0 });
  startOutgoing();
  // The order matters: `keepTray` listens before the left files are put in. They already have ids
  // from `unpack`, so they are changed in place and not stored a second time.
  const trayOf = (chatId: string, mayStore?: () => boolean) => {
    const tray = createStore<readonly Attachment[]>([]);
    keepTray(chatId, tray, (files) => files, mayStore);
    takeLeftFiles<Attachment>(chatId, (left) => tray.set((files) => [...left, ...files]));
    const texts = () => Promise.all(tray.get().map(({ file }) => file.text()));
    return { ...tray, texts };
  };
  const slotOf = (postId: string) => {
    const draft = createStore<{ attachment: { file: File; kind: string } | null }>({ attachment: null });
    keepFile(postId, draft, "attachment");
    return draft;
  };
  return { trayOf, slotOf, isBusy };
}

const choose = (name: string): Attachment => ({
  id: name,
  file: new File([`of ${name}`], name),
  mode: "file",
  url: `blob:${name}`,
  dims: null,
});

afterEach(() => vi.unstubAllGlobals());

it("puts back what was chosen where it lay, and nothing that was sent, taken out or secret", async () => {
  globalThis.indexedDB = new IDBFactory();
  const first = await openPage();
  const [plain, secret] = [first.trayOf("plain"), first.trayOf("secret", () => false)];
  for (const name of ["a", "b", "c"]) plain.set((files) => [...files, choose(name)]);
  plain.set((files) => files.filter(({ id }) => id !== "b"));
  // painted on
  plain.set((files) => files.map((each) => (each.id === "a" ? { ...choose("A"), id: "a" } : each)));
  // Awaited first, so that the busy state expected below can come only from the secret file.
  await vi.waitFor(() => expect(first.isBusy("letters")).toBe(false));
  secret.set([choose("s")]);
  expect(first.isBusy("letters")).toBe(true);

  const second = await openPage();
  const [after, secretAfter] = [second.trayOf("plain"), second.trayOf("secret")];
  // `A` was stored after `c`, but at place 0, while `c` moved from 2 to 1 when `b` went. Sorting
  // by place gives A, c.
  await vi.waitFor(async () => expect(await after.texts()).toEqual(["of A", "of c"]));
  expect(secretAfter.get()).toEqual([]);
  after.set([]);
  await vi.waitFor(async () => {
    const third = await openPage();
    const { findLetterPages } = await import("@/server/cache");
    expect(await findLetterPages()).toEqual([]);
    expect(third.trayOf("plain").get()).toEqual([]);
  });
});

it("keeps one file where there is room for one: the newest", async () => {
  globalThis.indexedDB = new IDBFactory();
  const named = (name: string) => ({ attachment: { file: new File([name], name), kind: "image" } });
  const first = await openPage();
  // Each `slotOf` makes its own draft, so `b` doesn't replace `a` here: both are stored, both at
  // place 0. The next page sets them in turn, and the later one stays.
  for (const name of ["a", "b"]) first.slotOf("post").set(named(name));
  await vi.waitFor(() => expect(first.isBusy("letters")).toBe(false));

  const second = await openPage();
  const slot = second.slotOf("post");
  await vi.waitFor(() => expect(slot.get()).toMatchObject(named("b")));
  const third = await openPage();
  const chosen = third.slotOf("post");
  chosen.set(named("c"));
  // Gives the stored `b` time to arrive after `c` was chosen. `keepFile` then sets `b` and `c` in
  // turn, so that `c` stays.
  await new Promise((resolve) => setTimeout(resolve, 50));
  await vi.waitFor(() => expect(third.isBusy("letters")).toBe(false));
  expect(chosen.get()).toMatchObject(named("c"));

  const last = (await openPage()).slotOf("post");
  await vi.waitFor(() => expect(last.get()).toMatchObject(named("c")));
});
