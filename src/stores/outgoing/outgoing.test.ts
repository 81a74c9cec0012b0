/*
 * Runs whole pages against a simulated browser: letters are written, posted, lost, kept and
 * inherited, and the tests read the outcome from a log and from what the server holds. `openPage`
 * loads fresh copies of the modules, so pages have separate queues and notes but share the server,
 * the locks, the storage and the database. Pages given the same `tab` map follow one another in
 * one tab. The globals are those of the page opened last, so a page must be closed before the next
 * one can take over its letters.
 */
import "fake-indexeddb/auto";
import { IDBFactory } from "fake-indexeddb";
import { beforeEach, expect, it, vi } from "vitest";
import type { Carrier, Letter } from ".";
// prepared before the first test: each loads its own copy, and its time is short
import ".";

/**
 * `file` is what `prepare` adds: the queue merges it into the body before the post.
 */
type Body = { text: string; file?: string };

/** What the server has, by the letters' ids. */
let server: Map<string, string>;
/**
 * The names held now, over all pages. The values aren't used.
 */
let locks: Map<string, () => void>;
/** Shared by all pages. */
let storage: Map<string, string>;
/** How many characters the storage takes. */
let room: number;

/**
 * Counts the keys as well as the values.
 */
const usedRoom = () => [...storage].reduce((sum, entry) => sum + entry.join("").length, 0);

/**
 * No `ApiError`, so the queue counts a failure but no stumble, and tries again.
 */
const offline = () => Promise.reject(new TypeError("no network"));

/** As much of the browser's locks as one name after another needs. */
const lockManager = (ownNames: string[]) => {
  return {
    async request(name: string, options: object, act: (lock: object | null) => Promise<unknown>) {
      // The options may be left out; then the second argument is the callback.
      const [how, run] = typeof options === "function" ? [{}, options as typeof act] : [options, act];
      // With `ifAvailable` a held lock isn't waited for: the callback runs at once with null.
      if (locks.has(name) && "ifAvailable" in how) return run(null);
      while (locks.has(name)) await new Promise((resolve) => setTimeout(resolve, 5));
      locks.set(name, () => {});
      // Noted for `close`, which has to free them while their callbacks may still be running.
      ownNames.push(name);
      try {
        return await run({ name });
      } finally {
        locks.delete(name);
      }
    },
  };
};

/** A page of its own, with everything that a browser shares between pages. */
async function openPage(
  carrier: Partial<Carrier<Body>> = {},
  tab = new Map<string, string>(),
  /** Written while the page still starts. */
  early: readonly string[] = [],
) {
  // Without this, the pages would share one set of queues, notes and clock, and nothing would have
  // to be inherited.
  vi.resetModules();
  const page = new EventTarget();
  const names: string[] = [];
  vi.stubGlobal("window", page);
  const document = { visibilityState: "visible", documentElement: {}, getElementById: () => null };
  vi.stubGlobal("document", Object.assign(new EventTarget(), document));
  vi.stubGlobal("navigator", { userAgent: "", onLine: true, locks: lockManager(names) });
  vi.stubGlobal("localStorage", {
    getItem: (key: string) => storage.get(key) ?? null,
    setItem(key: string, value: string) {
      const before = storage.get(key) ?? "";
      // Only growth can fail: a shorter text is taken even when `room` has been set below what is
      // in use.
      if (value.length > before.length && usedRoom() + value.length - before.length > room) {
        throw new DOMException("full", "QuotaExceededError");
      }
      storage.set(key, value);
    },
    removeItem: (key: string) => storage.delete(key),
    key: (at: number) => [...storage.keys()][at] ?? null,
    get length() {
      return storage.size;
    },
  });
  // Here the next page reads the id of the one before it; with a new map it finds none and counts
  // as another tab.
  vi.stubGlobal("sessionStorage", {
    getItem: (key: string) => tab.get(key) ?? null,
    setItem: (key: string, value: string) => tab.set(key, value),
  });
  // Loaded after the reset, as the queue tests errors with `instanceof`, and a class from another
  // page's copy wouldn't match.
  const { ApiError } = await import("@/server/api");
  const { isBusy } = await import("@/platform/log");
  const { freezeCaches } = await import("@/server/cache");
  const { createOutgoing, setCarriers, setPace, startOutgoing } = await import(".");
  // The pauses before the tries become 0, 10, 20 and then 20 ms. `heirless` outlasts the tests, so
  // only the next page in the same tab takes letters over.
  setPace({ firstPause: 10, longestPause: 20, lateArrival: 30, heirless: 30_000, storing: 10 });
  const log: string[] = [];
  const post = async ({ id, body }: Letter<Body>) => {
    log.push(body.text);
    server.set(id, body.text);
  };
  const outgoing = createOutgoing<Body>("note", {
    post,
    hasArrived: async ({ id }) => server.has(id),
    refused: ({ body }) => void log.push(`${body.text} refused`),
    restored: (letters) => void log.push(...letters.map(({ body, state }) => `${body.text} ${state} here`)),
    takeBack: async ({ id }) => void server.delete(id),
    ...carrier,
  });
  // The text is the id, too, and all stand in line "a", so they go out one after another.
  const write = (...texts: readonly string[]) =>
    outgoing.send(texts.map((text) => ({ id: text, line: "a", body: { text } })));
  // Started after the kind is registered, and before `early` is written, so those letters meet a
  // page that is still looking for older ones.
  const stop = startOutgoing();
  write(...early);
  // the next page of a test takes the place of this one's window
  await import("./inheriting");
  return {
    ...outgoing,
    createOutgoing,
    setCarriers,
    log,
    page,
    post,
    /** No newer client takes this page's place. */
    isBusy,
    refusal: (status: number) => Object.assign(new ApiError("Нет"), { status }),
    write,
    // Waits for exactly these lines: a letter sent twice or a line out of order fails the test.
    logs: (...lines: string[]) => vi.waitFor(() => expect(log).toEqual(lines), { interval: 5 }),
    /** Everything is written down; then it ends without a word. */
    async close({ isSudden = false } = {}) {
      if (!isSudden) {
        // Longer than the 10 ms that a noted text waits before it goes to the database.
        await new Promise((resolve) => setTimeout(resolve, 50));
        // without a database that never ends
        if (indexedDB instanceof IDBFactory) await vi.waitFor(() => expect(isBusy()).toBe(false));
        page.dispatchEvent(new Event("pagehide"));
      }
      stop();
      freezeCaches(); // its code lives on in this test
      // Last, since a free lock lets the next page go ahead, and by then this one must have
      // stopped writing.
      for (const name of names) locks.delete(name);
    },
  };
}

// The new factory gives an empty database, and also undoes `forbidDatabase`.
beforeEach(() => {
  server = new Map();
  locks = new Map();
  storage = new Map();
  room = Number.POSITIVE_INFINITY;
  globalThis.indexedDB = new IDBFactory();
});

it("waits for the network, and sends all once and in order", async () => {
  let isOnline = false;
  // `page` is used only when a letter is posted, after `openPage` has returned it.
  const page = await openPage({ post: (letter) => (isOnline ? page.post(letter) : offline()) });
  page.write("1", "2", "3");
  await new Promise((resolve) => setTimeout(resolve, 50));
  isOnline = true;
  // Ends the pause before the next try early.
  page.page.dispatchEvent(new Event("online"));
  await page.logs("1", "2", "3");
});

it("asks whether a letter has arrived before it goes out again", async () => {
  const page = await openPage({
    async post(letter) {
      await page.post(letter);
      // The server has the letter but the reply is lost. The second try finds it through
      // `hasArrived` and drops it, so "1" is logged once.
      if (letter.id === "1") await offline();
    },
  });
  page.write("1", "2");
  await page.logs("1", "2");
});

it("lets the others go when the server refuses one, and sends it when its author insists", async () => {
  let isRefused = true;
  const page = await openPage({
    post: (letter) => {
      if (letter.id === "bad" && isRefused) throw page.refusal(400);
      return page.post(letter);
    },
  });
  page.write("bad", "good");
  await page.logs("bad refused", "good");
  isRefused = false;
  // The letter has a `triedAt` from its first try, so the server is asked for it before it is
  // posted again.
  page.retry(["bad"]);
  await page.logs("bad refused", "good", "bad");
});

it("gives up a letter over which the server stumbles each time, but none while the server is down", async () => {
  let isDown = true;
  const page = await openPage({
    hasArrived: async () => (isDown ? offline() : false),
    post: (letter) => (letter.id === "odd" ? Promise.reject(page.refusal(500)) : page.post(letter)),
  });
  page.write("odd", "next");
  await new Promise((resolve) => setTimeout(resolve, 200));
  // The first 500 is one stumble. After it `hasArrived` fails, which adds none, so the letter is
  // neither refused nor overtaken by "next". Once the server answers, four more stumbles make
  // five, and it is refused.
  expect(page.log).toEqual([]);
  isDown = false;
  page.page.dispatchEvent(new Event("online"));
  await page.logs("odd refused", "next");
});

it("sends what is changed on its way, and takes back what had arrived already", async () => {
  let isOnline = false;
  const page = await openPage({
    async post(letter) {
      if (isOnline) return page.post(letter);
      // Stored on the server though the sender sees a failure, so removing it later takes more
      // than forgetting it.
      if (letter.id === "arrived") server.set("arrived", "");
      await offline();
    },
    hasArrived: ({ id }) => (isOnline ? Promise.resolve(server.has(id)) : offline()),
  });
  page.write("arrived", "one", "two");
  page.change("one", (body) => ({ ...body, text: "ONE" }));
  // `remove` drops a letter that was never tried; one that was tried is looked for on the server
  // and taken back there.
  page.remove(["arrived", "two"]);
  isOnline = true;
  await page.logs("ONE");
  // The id stays "one" though the text has become "ONE".
  await vi.waitFor(() => expect([...server.keys()]).toEqual(["one"]));
});

it("leaves what waits to the next page, files and all, and to one page only", async () => {
  const tab = new Map<string, string>();
  const first = await openPage({ post: offline, prepare: async () => ({ file: "there" }) }, tab);
  const film = new File(["film"], "film.mp4");
  first.send([{ id: "film", line: "a", body: { text: "film" }, files: [film] }]);
  first.write("text");
  const other = await openPage();
  await new Promise((resolve) => setTimeout(resolve, 100));
  // The first page still runs and holds its letters, so another tab must leave them alone.
  expect(other.log).toEqual([]);
  await first.close();

  const found: string[] = [];
  const post: Carrier<Body>["post"] = async ({ body, files }) => {
    found.push(`${body.text} ${body.file ?? ""} ${files.map(({ size }) => size)}`);
  };
  // This carrier has no `prepare`: "there" can only come from the body that the first page stored
  // after its upload.
  const next = await openPage({ post }, tab);
  await next.logs("film waiting here", "text waiting here");
  // 4 is the size of "film" in bytes. The text has neither file nor sizes, which leaves its two
  // spaces.
  await vi.waitFor(() => expect(found).toEqual(["film there 4", "text  "]));
  expect(other.log).toEqual([]);
});

it("loses no text and no change of a page that ends with the press, without a word", async () => {
  const tab = new Map<string, string>();
  const first = await openPage({ post: offline, hasArrived: offline }, tab);
  first.write("written before");
  await new Promise((resolve) => setTimeout(resolve, 50));
  await vi.waitFor(() => expect(first.isBusy()).toBe(false));
  first.change("written before", () => ({ text: "changed" }));
  first.write("text");
  // A line of its own, so it doesn't wait behind the others.
  first.send([{ id: "secret", line: "b", body: { text: "secret" } }], { isKept: false });
  expect([...storage.values()].join()).not.toContain("secret");
  await first.close({ isSudden: true });
  // nor does one that ends before it has put them elsewhere
  await (await openPage({}, tab)).close({ isSudden: true });
  const next = await openPage({}, tab);
  await next.logs("changed waiting here", "text waiting here", "changed", "text");
  const notes = () => [...storage].filter(([key]) => key.startsWith("velk:letters")).map(([, text]) => text);
  // The entries of ended pages are removed; the running page leaves an empty list in its own.
  await vi.waitFor(() => expect(notes()).toEqual(["[]"]));
});

it("gives back the words whose files went with their page, and none that may have gone out", async () => {
  const tab = new Map<string, string>();
  const tried: string[] = [];
  const first = await openPage(
    {
      // It is enough that it exists: only then does the queue note the words beside a file.
      returnWords() {},
      prepare: async () => ({ file: "there" }),
      hasArrived: offline,
      post({ id }) {
        tried.push(id);
        return offline();
      },
    },
    tab,
  );
  const send = (text: string, size: number) => {
    // Claims a size without holding that many bytes in memory.
    const file = Object.defineProperty(new File([text], "film.mp4"), "size", { value: size });
    first.send([{ id: text, line: text, body: { text }, files: [file] }]);
  };
  send("kept", 4);
  send("too large", 201 * 1024 ** 2);
  // `hasArrived` fails from the second try on, so each is posted once. They stand in different
  // lines, so their order is open.
  await vi.waitFor(() => expect(tried.sort()).toEqual(["kept", "too large"]));
  // Noted before `prepare` has ended, so without a `triedAt`; the page ends before the database
  // has their files.
  for (const text of ["lost", "lost, too"]) send(text, 4);
  await first.close({ isSudden: true });
  // each above what stands there already
  const draft: string[] = [];
  const next = await openPage({ returnWords: ({ body }) => void draft.unshift(body.text) }, tab);
  await next.logs("kept waiting here", "kept");
  // "too large" is missing: its note was dropped before the post, as it may have arrived. The
  // others are returned newest first, so putting each on top ends with "lost" above "lost, too".
  expect(draft).toEqual(["lost", "lost, too"]);
});

const forbidDatabase = () => {
  const open = () => {
    throw new Error("forbidden");
  };
  // No `IDBFactory`, by which `close` knows that it can't wait for the writes to end.
  globalThis.indexedDB = { open } as unknown as IDBFactory;
};

it("goes on with the texts of an earlier page also where there is no database", async () => {
  const tab = new Map<string, string>();
  forbidDatabase();
  const first = await openPage({ post: offline }, tab);
  first.write("text");
  await first.close();
  // nor does one that ends before it could send them
  const second = await openPage({ post: offline, hasArrived: offline }, tab);
  await second.logs("text waiting here");
  await second.close();
  const next = await openPage({}, tab);
  await next.logs("text waiting here", "text");
});

it("keeps the texts of an earlier page in a nearly full storage, or asks before they are lost", async () => {
  const tab = new Map<string, string>();
  forbidDatabase();
  const text = "long ".repeat(1000);
  const first = await openPage({ post: offline }, tab);
  first.write(text);
  await first.close();
  // The text has 5000 characters, so a second copy doesn't fit beside the first: the old entry has
  // to go before the new one is written.
  room = usedRoom() + 1000;
  const second = await openPage({ post: offline, hasArrived: offline }, tab);
  await second.logs(`${text} waiting here`);
  // `dispatchEvent` returns false once a listener has called `preventDefault`, which is how the
  // page asks.
  const isAsked = ({ page }: typeof second) =>
    !page.dispatchEvent(new Event("beforeunload", { cancelable: true }));
  expect(isAsked(second)).toBe(false);
  await second.close();
  // Now not even one copy fits, so the letter lives in memory only until it is sent.
  room = 1000;
  let isOnline = false;
  const third = await openPage({ hasArrived: () => (isOnline ? Promise.resolve(false) : offline()) }, tab);
  await third.logs(`${text} waiting here`);
  expect(isAsked(third)).toBe(true);
  isOnline = true;
  third.page.dispatchEvent(new Event("online"));
  await third.logs(`${text} waiting here`, text);
  await vi.waitFor(() => expect(isAsked(third)).toBe(false));
});

it("looks again for what an earlier page has left when the database fails meanwhile", async () => {
  const tab = new Map<string, string>();
  const first = await openPage({ post: offline }, tab);
  first.write("text");
  await first.close();
  const failing = vi.spyOn(IDBIndex.prototype, "getAll").mockImplementation(() => {
    throw new DOMException("busy", "UnknownError");
  });
  const next = await openPage({}, tab);
  await vi.waitFor(() => expect(failing).toHaveBeenCalled());
  failing.mockRestore();
  // The gate opens although the search failed, so new letters aren't held up.
  next.write("new");
  await next.logs("new");
  // Showing the page makes it look again now instead of at the next minute.
  document.dispatchEvent(new Event("visibilitychange"));
  await next.logs("new", "text waiting here", "text");
});

it("lets new letters go when those of an earlier page can't be shown, and leaves these to the next", async () => {
  const tab = new Map<string, string>();
  const first = await openPage({ post: offline }, tab);
  first.write("old");
  await first.close();
  // The old letter is stopped in memory only. Its stored state stays "waiting", as the next page's
  // log shows.
  const second = await openPage({ restored: () => Promise.reject(new Error("damaged")) }, tab, ["new"]);
  await second.logs("new");
  await second.close();
  const next = await openPage({}, tab);
  await next.logs("old waiting here", "old");
});

it("fetches the code for what was left of a kind that the page doesn't know", async () => {
  const tab = new Map<string, string>();
  const first = await openPage({}, tab);
  const late = { hasArrived: async () => false, refused() {}, restored() {} };
  first
    .createOutgoing<Body>("late", { ...late, post: offline })
    .send([{ id: "1", line: "a", body: { text: "1" } }]);
  await first.close();
  const next = await openPage({}, tab);
  // Creating the kind registers it, and `register` then hands the waiting letters to the new
  // queue.
  next.setCarriers(async () => next.createOutgoing<Body>("late", { ...late, post: next.post }));
  await next.logs("1");
});

it("sends what an earlier page has left before what is written at the very start", async () => {
  const tab = new Map<string, string>();
  const first = await openPage({ post: offline }, tab);
  first.write("1", "2");
  await first.close();
  // `restored` logs nothing here, so the log shows just the order of sending.
  const next = await openPage({ restored() {} }, tab, ["3"]);
  await next.logs("1", "2", "3");
});

it("asks before the page closes over what can't be kept", async () => {
  const page = await openPage({ post: offline });
  const isAsked = () => !page.page.dispatchEvent(new Event("beforeunload", { cancelable: true }));
  page.write("text");
  const film = Object.defineProperty(new File([], "film.mp4"), "size", { value: 201 * 1024 ** 2 });
  await new Promise((resolve) => setTimeout(resolve, 50));
  // The text is stored by now, so closing would lose nothing.
  await vi.waitFor(() => expect([isAsked(), page.isBusy()]).toEqual([false, false]));
  page.send([{ id: "film", line: "b", body: { text: "film" }, files: [film] }]);
  await vi.waitFor(() => expect(isAsked()).toBe(true));
  page.remove(["film"]);
  // Counts as in memory only from the moment it is sent, with no write to wait for.
  page.send([{ id: "secret", line: "b", body: { text: "secret" } }], { isKept: false });
  expect([isAsked(), page.isBusy()]).toEqual([true, true]);
});
