/*
 * Runs the profile store against a faked browser: storage, focus, connection and server are
 * variables that each test sets. Requests to the profile's addresses stay open in `waiting` until
 * the test answers them, so a test decides what happens between a request and its reply.
 * `loadPage` imports a fresh copy of the modules while `storage` stays, which is how a reload is
 * played through. The tests then compare the own record, the outcome of a change and the body that
 * was sent.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import type { ProfileRecord } from "@/server/api/records";
// prepared before the first test: each loads its own copy, and its time is short
import ".";

const anna: ProfileRecord = { id: "1", username: "anna" };

interface Request {
  body: unknown;
  answer: (status: number, reply?: object) => void;
}
/** Requests that wait for the test's answer, oldest first. */
let waiting: Request[];
let storage: Map<string, string>;
let isFull: boolean;
let isOffline: boolean;
let focused: object | null;
let page: Awaited<ReturnType<typeof loadPage>>;

const own = () => page.ownProfile.get();

async function nextRequest(): Promise<Request> {
  await vi.waitFor(() => expect(waiting.length).toBeGreaterThan(0));
  return waiting.shift()!;
}
/**
 * Gives back the request's body, so that a test can answer and check what was sent in one step.
 */
async function answerNext(status: number, reply?: object): Promise<unknown> {
  const { body, answer } = await nextRequest();
  answer(status, reply);
  return body;
}

/** The page after a load: nothing in memory, the storage as it was left. */
async function loadPage() {
  // Without the reset the imports below would return the modules already in memory, with their
  // state. Events come from the same fresh set, or `raise` wouldn't reach this copy's listeners.
  vi.resetModules();
  vi.stubGlobal("window", new EventTarget());
  const { raise, on } = await import("@/platform/events");
  const { currentLanguage } = await import("@/platform/i18n");
  const { forgetSharedReads } = await import("@/server/http");
  return { raise, on, currentLanguage, forgetSharedReads, ...(await import(".")) };
}

beforeEach(async () => {
  storage = new Map([
    ["access_token", "token"],
    ["cache_user", JSON.stringify(anna)],
  ]);
  isFull = false;
  isOffline = false;
  vi.stubGlobal("localStorage", {
    getItem: (key: string) => storage.get(key) ?? null,
    setItem(key: string, value: string) {
      if (isFull) throw new DOMException("full", "QuotaExceededError");
      storage.set(key, value);
    },
    removeItem: (key: string) => storage.delete(key),
  });
  focused = null;
  const document = Object.assign(new EventTarget(), { documentElement: {}, getElementById: () => null });
  // A getter, since `focused` changes during a test; `Object.assign` would copy the value of this
  // moment.
  Object.defineProperty(document, "activeElement", { get: () => focused });
  vi.stubGlobal("document", document);
  vi.stubGlobal("navigator", { userAgent: "Chrome/126.0", language: "ru" });
  waiting = [];
  vi.stubGlobal("fetch", (url: string, { body }: RequestInit = {}) => {
    if (isOffline) return Promise.reject(new TypeError("no connection"));
    // Requests to other addresses get an empty reply at once and never show up in `waiting`.
    if (!url.includes("/profiles/")) return Promise.resolve(Response.json({}));
    return new Promise((resolve) => {
      waiting.push({
        body: body ? JSON.parse(String(body)) : null,
        answer: (status, reply = {}) => resolve(Response.json(reply, { status })),
      });
    });
  });
  // Comes last: the modules must find the faked globals when they are imported.
  page = await loadPage();
});
afterEach(() => vi.unstubAllGlobals());

describe("a change of a setting", () => {
  it("takes back only what the server refused", async () => {
    // Both show at once but are sent in turn: the second request goes out only after the first is
    // answered, which fixes the order of the two answers below.
    const changes = [page.changeProfile("hide_online", true), page.changeProfile("notify_pet", false)];
    expect(own()).toMatchObject({ hide_online: true, notify_pet: false });
    expect(await answerNext(400)).toEqual({ hide_online: true });
    expect(await answerNext(200)).toEqual({ notify_pet: false });
    expect(await Promise.all(changes)).toEqual(["refused", "saved"]);
    // The refused field went back to undefined, the value it had before; `toEqual` treats that
    // like a missing key.
    expect(own()).toEqual({ ...anna, notify_pet: false });
    expect(JSON.parse(storage.get("cache_user")!)).toEqual({ ...anna, notify_pet: false });
  });

  it("ends where the server stands when the second of two taps is refused", async () => {
    const first = page.changeProfile("hide_online", true);
    // The first request has to be out before the second tap. Otherwise the first change would find
    // a newer one waiting and end as "waiting" without being sent.
    const request = await nextRequest();
    const second = page.changeProfile("hide_online", false);
    // The second change began with undefined as the value to fall back to. This success makes it
    // true, so the refusal below leads to true and not to the state before both taps.
    request.answer(200);
    expect(await first).toBe("saved");
    expect(own()?.hide_online).toBe(false);
    await answerNext(400);
    expect([await second, own()?.hide_online]).toEqual(["refused", true]);
  });

  it("stays without a connection and goes out with the next one", async () => {
    isOffline = true;
    const change = page.changeProfile("notify_sound", null, { send: { notify_sound_id: null } });
    expect(await change).toBe("waiting");
    isOffline = false;
    // what the server still has is older
    const loading = page.loadOwnProfile();
    // The waiting null is laid over the reply's sound, while `vibe`, which nobody changed here, is
    // taken from the reply.
    await answerNext(200, { ...anna, notify_sound: { id: "s" }, vibe: 3 });
    expect(await loading).toMatchObject({ notify_sound: null, vibe: 3 });

    page.raise("velk:socket-open");
    // The change is already marked as being sent, so the second event skips it; `waiting` being
    // empty at the end shows that.
    page.raise("velk:socket-open");
    expect(await answerNext(200)).toEqual({ notify_sound_id: null });
    await vi.waitFor(() => expect(storage.has("velk:profile-unsent")).toBe(false));
    expect(waiting).toEqual([]);
  });

  it("waits while the server can't tell whether the session still holds", async () => {
    storage.set("refresh_token", "refresh");
    const change = page.changeProfile("hide_online", true);
    // the next question is for another token, and gets no judgement either
    await answerNext(401);
    // A 401 doesn't count as a final refusal here, so the value isn't taken back.
    expect([await change, own()?.hide_online]).toEqual(["waiting", true]);
  });

  it("goes out after a reload, and a refusal then leads back to the server's value", async () => {
    const change = page.changeProfile("language", "ko");
    await answerNext(500);
    expect(await change).toBe("waiting");
    // The unsent change was stored together with the value the server last agreed to, so the new
    // page can both send it and undo it.
    page = await loadPage();
    expect(own()).toMatchObject({ language: "ko" });
    page.raise("velk:socket-open");
    expect(await answerNext(400)).toEqual({ language: "ko" });
    await vi.waitFor(() => expect(own()).toEqual(anna));
  });

  it("is newer than a record that was read before the server had it", async () => {
    const change = page.changeProfile("hide_online", true);
    const request = await nextRequest();
    // The order matters: this read is asked for before the change is confirmed. When its reply
    // comes, the change no longer waits, and only the count noted on success tells that the held
    // true is newer than the reply's false.
    const loading = page.loadOwnProfile();
    const read = await nextRequest();
    request.answer(200);
    await change;
    read.answer(200, { ...anna, hide_online: false });
    expect(await loading).toMatchObject({ hide_online: true });
  });

  it("holds where nothing can be stored", async () => {
    // From here on every `setItem` throws, so the change can live in memory only.
    isFull = true;
    const change = page.changeProfile("hide_online", true);
    await answerNext(200);
    expect([await change, own()?.hide_online]).toEqual(["saved", true]);
  });

  it("leaves another account alone", async () => {
    const change = page.changeProfile("hide_online", true);
    const boris = { id: "2", username: "boris" };
    // The account changes while the request is open. The refusal belongs to user 1, so nothing may
    // be written into the record of user 2.
    page.ownProfile.set(boris);
    await answerNext(400);
    await change;
    expect(own()).toEqual(boris);
  });
});

it("shows what a form saved once the server has agreed, and nothing else of the reply", async () => {
  const heard: unknown[] = [];
  page.on("velk:profile-patch", (fields) => heard.push(fields));
  const refused = page.saveProfile({ username: "b" });
  await answerNext(400, { username: ["Это имя уже занято"] });
  await expect(refused).rejects.toThrow("Это имя уже занято");
  const saved = page.saveProfile({ username: " bella ", bio: "" });
  const request = await nextRequest();
  expect(own()).toEqual(anna);
  // Changed while the form is being saved. The reply's `vibe` of 1 is older and isn't a field of
  // the form, so 8 stays; the username does come from the reply, as "bella" without the spaces.
  page.patchOwnProfile({ vibe: 8 });
  request.answer(200, { id: "1", username: "bella", bio: "", vibe: 1 });
  await saved;
  expect(own()).toEqual({ id: "1", username: "bella", bio: "", vibe: 8 });
  // One event for two forms: the refused one raised none, and neither did the plain patch of
  // `vibe`.
  expect(heard).toEqual([{ username: "bella", bio: "" }]);
});

it("takes over the account's language only while nobody writes and whoever asked is there", async () => {
  const load = async (isShown?: () => boolean) => {
    // Each load has to send a request of its own, since `answerNext` waits for one.
    page.forgetSharedReads();
    const loading = page.loadOwnProfile(isShown);
    await answerNext(200, { ...anna, language: "en" });
    await loading;
    return page.currentLanguage();
  };
  class Field {}
  // Gives the faked page a text area class, so that an instance of it in `activeElement` counts as
  // a focused text field.
  vi.stubGlobal("HTMLTextAreaElement", Field);
  focused = new Field();
  expect(await load()).toBe("ru");
  focused = null;
  expect(await load(() => false)).toBe("ru");
  expect(await load()).toBe("en");
});

it("follows what another tab has changed", () => {
  expect(own()).toEqual(anna);
  storage.set("cache_user", JSON.stringify({ ...anna, bio: "elsewhere" }));
  // Browsers send this event only to the other tabs, so the test writes the storage and dispatches
  // the event itself.
  window.dispatchEvent(Object.assign(new Event("storage"), { key: "cache_user" }));
  expect(own()?.bio).toBe("elsewhere");
});
