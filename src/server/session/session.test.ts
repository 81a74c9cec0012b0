/*
 * Plays page loads, sign-outs and other tabs against the real session, cache and key modules, with
 * fakes for storage, network, location and IndexedDB. A typical test loads a page, fills it with
 * an account's traces, ends the session in one way, then loads another page and looks at what
 * survived. The maps, the databases and the recorded requests and paths last through such a load,
 * while module state such as the leaving flag starts afresh. `page` is the window of the page
 * loaded last, so events sent to it don't reach listeners of earlier ones.
 */
import "fake-indexeddb/auto";
import { IDBFactory } from "fake-indexeddb";
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import type { Message } from "@/server/api/records";

/** What survives a page load: the test loads the page by importing the modules anew. */
let local: Map<string, string>;
let perSession: Map<string, string>;
/**
 * Paths given to `location.replace`. Nothing really navigates: the old page's code runs on, and
 * the test loads the next page itself.
 */
let openedPages: string[];
/**
 * Path and Authorization header of each request, so a test also sees which token went along.
 */
let requests: string[];
/**
 * Looked up at each request, so a test can change the server's behaviour halfway.
 */
let serverAnswers: () => Promise<Response>;
let page: EventTarget;

/**
 * A missing key gives null, as in the browser: `finishWipe` compares the mark with null, and
 * undefined would pass for a mark.
 */
const storageOf = (entries: () => Map<string, string>) => ({
  getItem: (key: string) => entries().get(key) ?? null,
  setItem: (key: string, value: string) => entries().set(key, value),
  removeItem: (key: string) => entries().delete(key),
  clear: () => entries().clear(),
});

/**
 * The reset comes before the imports, so that all modules of one page share their state with each
 * other and none of it with the page before. Loading twice without signing out gives two tabs over
 * the same storage.
 */
async function loadPage() {
  vi.resetModules();
  page = new EventTarget();
  vi.stubGlobal("window", page);
  const session = await import("./index");
  const cache = await import("@/server/cache");
  const secret = await (await import("@/server/secret")).loadSecretChats();
  const { writeStored } = await import("@/platform/storage");
  return { session, cache, secret, writeStored };
}
type Page = Awaited<ReturnType<typeof loadPage>>;

/** An account in use: everything that must not outlive it. */
async function useAccount({ cache, secret, writeStored }: Page): Promise<void> {
  local.set("access_token", "a").set("refresh_token", "r").set("velk:drafts", "{}");
  // The device scope lets the theme outlive the account; the feed position, written for the
  // account, has to go.
  writeStored("velk-theme", "mint", "device");
  writeStored("velk:feedpos:chat:1", "{}", "account");
  perSession.set("velk:openPost", "p");
  type Images = { img: { key: string; value: object } };
  const images = await cache.openDatabase<Images>(
    "velk-img",
    1,
    (database) => void database.createObjectStore("img"),
  );
  await images.put("img", { type: "image/png", buf: new ArrayBuffer(8) }, "/media/boris.png");
  // A connection left open could keep the wipe waiting, as one in another tab can.
  images.close();
  local.set("velk:signed", '{"s3://a":{"url":"https://signed/a","exp":9e15}}');
  cache.writeCache("chats", [{ id: "1" }]);
  await cache.writeMessages("1", [{ id: "m", created_at: "" } as Message], "now", false);
  const letter = { id: "l", kind: "message", line: "1", at: 1, body: {}, triedAt: null, page: "p", size: 0 };
  await cache.storeLetters([{ letter: { ...letter, state: "waiting" }, files: [] }]);
  const { priv, pub } = await secret.newKeyPair();
  // Leaves the private half of a key for chat 1, which `hasLocalHalf("1")` looks for later.
  await secret.rememberPending("1", priv, pub);
}

/**
 * Looks up the same ids that `useAccount` wrote. The device id and the farewell are left out
 * because they are meant to stay; `velk:leaving` isn't, so a wipe that keeps its mark doesn't pass
 * for a complete one.
 */
const tracesOf = async ({ cache, secret }: Page) => ({
  storage: [...local.keys()].filter((key) => key !== "velk:device-id").sort(),
  window: [...perSession.keys()].filter((key) => key !== "velk:farewell"),
  images: (await cache.warmImageCache("/media/")) > 0,
  messages: (await cache.readMessages("1")) !== null,
  letters: (await cache.findLetterPages()).length > 0,
  keys: await secret.hasLocalHalf("1"),
});
const NOTHING = {
  storage: ["velk-theme"],
  window: [],
  images: false,
  messages: false,
  letters: false,
  keys: false,
};

/**
 * Listens on the current `page`: call it after `loadPage` and before the session ends. The array
 * fills as events come.
 */
const reasons = () => {
  const heard: unknown[] = [];
  page.addEventListener("velk:force-logout", (event) => heard.push((event as CustomEvent).detail));
  return heard;
};

beforeEach(() => {
  local = new Map();
  perSession = new Map();
  openedPages = [];
  requests = [];
  serverAnswers = async () => Response.json({});
  // Empty databases for each test; within a test the same factory serves every page load.
  globalThis.indexedDB = new IDBFactory();
  vi.stubGlobal(
    "localStorage",
    storageOf(() => local),
  );
  vi.stubGlobal(
    "sessionStorage",
    storageOf(() => perSession),
  );
  vi.stubGlobal("navigator", { userAgent: "Chrome/126.0" });
  vi.stubGlobal("location", { pathname: "/chat", replace: (path: string) => openedPages.push(path) });
  vi.stubGlobal("fetch", (url: string, { headers }: RequestInit) => {
    // Noted before the answer, so a request that the server never answers is listed too.
    requests.push(`${new URL(url).pathname} ${new Headers(headers).get("Authorization")}`);
    return serverAnswers();
  });
});
// Restores the clock also when a test failed before it could do so itself.
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

describe("signing out", () => {
  it("ends the session, leaves no trace and says goodbye on the next page", async () => {
    const old = await loadPage();
    await useAccount(old);
    // `signOut` runs up to its first await before it returns, so the caches are already frozen
    // when the next line writes.
    const leaving = old.session.signOut({ toast: "Аккаунт удалён" });
    old.cache.writeCache("chats", [{ id: "late" }]); // a poll under way
    await leaving;

    // The old token is still on the request: the session has to be ended before the tokens are
    // removed. The device id can be read here because it survives the wipe.
    expect(requests).toEqual([`/api/account/devices/${local.get("velk:device-id")}/revoke/ Bearer a`]);
    expect(openedPages).toEqual(["/auth"]);
    // Asking on the page that is leaving gives null and doesn't use up the text, which the next
    // page still gets.
    expect(old.session.takeFarewell()).toBeNull();
    const next = await loadPage();
    expect(await tracesOf(next)).toEqual(NOTHING);
    expect(next.session.takeFarewell()).toBe("Аккаунт удалён");
    expect(next.session.takeFarewell()).toBeNull();
  });

  it("stays silent when the server calls the session ended", async () => {
    const old = await loadPage();
    await useAccount(old);
    old.session.watchSession();
    const heard = reasons();
    // Should this 401 be reported as the end of the session, `forceLogout` finds the page already
    // leaving and returns: no event, and no farewell that the user didn't ask for.
    serverAnswers = async () => Response.json({ detail: "Сеанс завершён" }, { status: 401 });
    await old.session.signOut();
    expect(heard).toEqual([]);
    expect(openedPages).toEqual(["/auth"]);
    expect((await loadPage()).session.takeFarewell()).toBeNull();
  });

  it("goes after five seconds when the server keeps silent", async () => {
    const old = await loadPage();
    await useAccount(old);
    // Only the timeouts are faked; other scheduling stays real, so database work can finish while
    // the time limit stands.
    vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
    serverAnswers = () => new Promise(() => {});
    const leaving = old.session.signOut();
    // The wipe runs beside the logout request, not after it, so these traces go while the server
    // is still silent. The mark and the page change wait for both.
    await vi.waitFor(async () =>
      expect(await tracesOf(old)).toMatchObject({
        images: false,
        messages: false,
        letters: false,
        keys: false,
      }),
    );
    // a page closed now leaves the tokens to the next start
    expect([local.has("velk:leaving"), openedPages]).toEqual([true, []]);
    // This is `PATIENCE_MS`: `atMost` gives undefined, `signOut` removes the tokens itself, and
    // only then do the mark and the page go.
    await vi.advanceTimersByTimeAsync(5000);
    await leaving;
    expect(openedPages).toEqual(["/auth"]);
    vi.useRealTimers();
    expect(await tracesOf(await loadPage())).toEqual(NOTHING);
  });

  it("lets the next start finish a wipe that failed, once", async () => {
    const old = await loadPage();
    await useAccount(old);
    const database = globalThis.indexedDB;
    // Databases can't be opened, so messages and keys stay and the wipe counts as failed.
    // `signOut` still ends, but leaves the mark for the next start.
    globalThis.indexedDB = {
      open: () => {
        throw new Error("The disk is gone");
      },
    } as unknown as IDBFactory;
    await old.session.signOut();
    globalThis.indexedDB = database;

    const next = await loadPage();
    expect(await tracesOf(next)).toMatchObject({ messages: true, keys: true });
    await next.session.finishWipe();
    expect(await tracesOf(next)).toEqual(NOTHING);

    // The first `finishWipe` removed the mark, so the second returns at once and the account that
    // signed in since keeps its data.
    await useAccount(next);
    await next.session.finishWipe();
    expect(await tracesOf(next)).toMatchObject({ messages: true, keys: true });
  });

  it("doesn't come back to life by going back", async () => {
    const { session } = await loadPage();
    session.watchSession();
    const reload = vi.fn();
    Object.assign(location, { reload });
    // `persisted` tells that the browser took the page out of its back/forward cache with its
    // memory intact, the leaving flag included.
    const returnToPage = () => page.dispatchEvent(Object.assign(new Event("pageshow"), { persisted: true }));
    returnToPage();
    expect(reload).not.toHaveBeenCalled();
    await session.signOut();
    returnToPage();
    expect(reload).toHaveBeenCalledOnce();
  });

  it("takes along what runs outside the page", async () => {
    const { session } = await loadPage();
    const forgotten: string[] = [];
    session.beforeLeaving(() => forgotten.push("uploads"));
    // The second pair of brackets calls the undo at once, so this task must not run.
    session.beforeLeaving(() => forgotten.push("gone already"))();
    await session.signOut();
    expect(forgotten).toEqual(["uploads"]);
  });
});

describe("a session that the server ended", () => {
  it("is left once, without a trace, and gives its reason on the next page", async () => {
    const old = await loadPage();
    await useAccount(old);
    const heard = reasons();
    // The first call sets the leaving flag before its first await; the second sees it and returns,
    // so "revoked" is the reason that counts.
    await Promise.all([old.session.forceLogout("revoked"), old.session.forceLogout("expired")]);
    expect(heard).toEqual([{ reason: "revoked" }]);
    // This way out reloads the current path through `clearAppCache` instead of opening the sign-in
    // page, and sends no logout request.
    expect(openedPages).toEqual(["/chat"]);
    expect(requests).toEqual([]);
    const next = await loadPage();
    expect(await tracesOf(next)).toEqual(NOTHING);
    expect(next.session.takeFarewell()).toBe("Сеанс завершён с другого устройства");
  });

  it("ends when the transport says so", async () => {
    const old = await loadPage();
    await useAccount(old);
    old.session.watchSession();
    const heard = reasons();
    serverAnswers = async () => Response.json({ detail: "no" }, { status: 401 });
    // Imported after `loadPage` without a reset between, so it is the same transport that
    // `watchSession` listens to.
    const { api } = await import("@/server/api");
    await expect(api.blockUser("p")).rejects.toThrow();
    // The event is raised only after the wipe and the cache reset, later than the request's
    // rejection.
    await vi.waitFor(() => expect(heard).toEqual([{ reason: "expired" }]));
  });
});

describe("another tab", () => {
  // Browsers send `storage` events to the other tabs only, and the fake storage sends none. This
  // only dispatches the event; the stored values stay as they are.
  const signOutElsewhere = (key: string, newValue: string | null) =>
    page.dispatchEvent(Object.assign(new Event("storage"), { key, newValue }));

  it("takes this one along, which wipes nothing", async () => {
    const old = await loadPage();
    await useAccount(old);
    const stop = old.session.watchSession();
    // Neither a renewed token nor the removal of another key is a sign-out.
    signOutElsewhere("access_token", "renewed");
    signOutElsewhere("cache_user", null);
    expect(openedPages).toEqual([]);
    signOutElsewhere("access_token", null);
    expect(openedPages).toEqual(["/auth"]);
    old.cache.writeCache("saved", { id: "late" });
    // The data is still there because wiping is left to the tab that signed out; this one only
    // stops writing and goes.
    expect(await tracesOf(old)).toMatchObject({ messages: true, keys: true });
    expect(local.has("cache_saved_chat")).toBe(false);
    stop();
  });

  it("stops this one from writing as soon as it begins to leave, even if it never gets to the end", async () => {
    const old = await loadPage();
    await useAccount(old);
    old.session.watchSession();
    vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
    signOutElsewhere("velk:leaving", "user");
    old.cache.writeCache("saved", { id: "late" });
    expect([local.has("cache_saved_chat"), openedPages]).toEqual([false, []]);
    signOutElsewhere("access_token", null);
    expect(openedPages).toEqual(["/auth"]);

    // Here the token's removal never comes. After three times `PATIENCE_MS`, 15 seconds, the page
    // goes by itself. The first page's timer fires as well but finds that it has already left,
    // hence two paths and not three.
    const left = await loadPage();
    left.session.watchSession();
    signOutElsewhere("velk:leaving", "user");
    await vi.advanceTimersByTimeAsync(15_000);
    expect(openedPages).toEqual(["/auth", "/auth"]);
  });

  // A user who signed out elsewhere needs no explanation; one whose session the server ended does.
  it.each([
    ["server", "Войдите снова"],
    ["user", null],
  ])("left by the %s has this one say %j", async (endedBy, farewell) => {
    const old = await loadPage();
    old.session.watchSession();
    signOutElsewhere("velk:leaving", endedBy);
    signOutElsewhere("access_token", null);
    expect((await loadPage()).session.takeFarewell()).toBe(farewell);
  });

  it("is no other device: its sign-out isn't taken for a revocation", async () => {
    const other = await loadPage();
    await useAccount(other);
    const { session } = await loadPage();
    serverAnswers = async () => {
      // `signOut` has already stored the mark "user", so the other tab follows to the sign-in page
      // instead of wiping or giving a reason. Each tab opens one page.
      await other.session.forceLogout("revoked"); // the server tells every socket before it answers
      return Response.json({});
    };
    await session.signOut();
    expect(openedPages).toEqual(["/auth", "/auth"]);
    expect((await loadPage()).session.takeFarewell()).toBeNull();
  });

  it("leaves a sign-in page alone", async () => {
    const { session } = await loadPage();
    session.watchSession();
    // Changed after `watchSession`, since the listener reads the path when the event comes.
    location.pathname = "/auth";
    signOutElsewhere("access_token", null);
    expect(openedPages).toEqual([]);
  });
});

describe("the cache reset", () => {
  it("starts afresh, but keeps the sign-in, the theme and unsent texts", async () => {
    const old = await loadPage();
    await useAccount(old);
    local.set("sound_pack", "1");
    const deleted: string[] = [];
    vi.stubGlobal("caches", {
      keys: async () => ["pages"],
      delete: async (name: string) => deleted.push(name),
    });
    await old.session.clearAppCache();
    expect(openedPages).toEqual(["/chat"]);
    expect(deleted).toEqual(["pages"]);
    // Cached lists, messages, signed addresses and the sound flag go; what can't be fetched again,
    // such as keys and waiting letters, stays.
    expect(await tracesOf(old)).toEqual({
      storage: [
        "access_token",
        "refresh_token",
        "velk-theme",
        "velk:account-keys",
        "velk:drafts",
        "velk:feedpos:chat:1",
      ],
      window: ["velk:openPost"],
      images: true,
      messages: false,
      letters: true,
      keys: true,
    });
    const { formatAppLog } = await import("@/platform/log");
    // Without a phone's plugins the sound step can't run; that is logged and doesn't stop the
    // reset.
    expect(formatAppLog()).toContain("cache reset: sounds-flag — no phone host");
  });

  it("removes a phone's sound files", async () => {
    const removed: unknown[] = [];
    // Both plugins write to one list, so the expectation also fixes the order: first the flag,
    // then the folder.
    vi.stubGlobal("CapacitorCustomPlatform", {
      name: "ios",
      plugins: {
        Preferences: { remove: async (entry: unknown) => removed.push(entry) },
        Filesystem: { rmdir: async (folder: unknown) => removed.push(folder) },
      },
    });
    await (await loadPage()).session.clearAppCache();
    expect(removed).toEqual([
      { key: "notification_sounds_synced" },
      { path: "Sounds", directory: "LIBRARY", recursive: true },
    ]);
  });
});
