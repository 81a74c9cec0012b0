/*
 * Runs the push registration against a faked Android phone: a stubbed Capacitor platform, a
 * `fetch` that records what is registered, and listeners kept by event name, which `tell` calls as
 * the phone would. `beforeEach` resets the shared variables, a test changes what it needs, and
 * `loadApp` then imports the modules anew. That order gives each test an app that has just
 * started.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
// prepared before the first test: each loads its own copy, and its time is short
import "./push";

type Listener = (event: unknown) => void;

let listeners: Map<string, Listener[]>;
let permission: string;
let getToken: () => Promise<{ token: string }>;
let asked: number;
let sent: unknown[];
let page: EventTarget;

const tell = (event: string, detail: unknown) => {
  for (const listener of listeners.get(event) ?? []) listener(detail);
};

async function loadApp() {
  vi.resetModules();
  // A bare EventTarget is enough of a window here: the test only needs to hear the events raised
  // on it.
  page = new EventTarget();
  vi.stubGlobal("window", page);
  vi.stubGlobal("CapacitorCustomPlatform", {
    name: "android",
    plugins: {
      FirebaseMessaging: {
        checkPermissions: async () => ({ receive: permission }),
        requestPermissions: async () => {
          asked += 1;
          return { receive: "granted" };
        },
        addListener: async (event: string, listener: Listener) => {
          listeners.set(event, [...(listeners.get(event) ?? []), listener]);
        },
        // Looks the variable up at each call, so the function a test has put there is used.
        getToken: () => getToken(),
      },
      PushSecret: { get: async () => ({ secret: "s3" }) },
    },
  });
  // Imported after the reset, like the push module, so both share one log and only this test's
  // lines are counted.
  const log = await import("@/platform/log");
  const { registerPushNotifications } = await import("./push");
  const logged = () =>
    log
      .formatAppLog()
      .split("\n")
      .filter((line) => /push/i.test(line)).length;
  return { registerPushNotifications, logged };
}

beforeEach(() => {
  listeners = new Map();
  // Neither granted nor denied, so the registration has to ask.
  permission = "prompt-with-rationale";
  asked = 0;
  sent = [];
  getToken = async () => ({ token: "token-1" });
  vi.stubGlobal("navigator", { userAgent: "Android" });
  vi.stubGlobal("fetch", async (url: string, { body }: RequestInit) => {
    if (url.endsWith("/push/register/")) sent.push(JSON.parse(String(body)));
    return Response.json({});
  });
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

it("sends the server each token of this phone, and listens once however often the page mounts", async () => {
  const { registerPushNotifications } = await loadApp();
  await registerPushNotifications();
  await registerPushNotifications();
  tell("tokenReceived", { token: "token-2" });
  // `tell` doesn't wait for the sending. Two registrations send "token-1" and the event sends
  // "token-2", which makes three.
  await vi.waitFor(() => expect(sent).toHaveLength(3));
  // The faked permission stays unanswered even after it was granted, so each registration asks
  // again.
  expect(asked).toBe(2);
  expect(sent.at(-1)).toMatchObject({ token: "token-2", platform: "android", secret: "s3" });
});

it("sends a token again that didn't arrive", async () => {
  // Only timeouts are faked, so that the 30 seconds before the retry pass at once.
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
  // The recording `fetch` is kept to answer other requests and to be put back; the failing one
  // records nothing, so the one token found later comes from the retry.
  const { fetch } = globalThis;
  vi.stubGlobal("fetch", async (url: string, options: RequestInit) =>
    url.endsWith("/push/register/") ? Response.json({}, { status: 500 }) : fetch(url, options),
  );
  const { registerPushNotifications } = await loadApp();
  await registerPushNotifications();
  vi.stubGlobal("fetch", fetch);
  await vi.advanceTimersByTimeAsync(30_000);
  await vi.waitFor(() => expect(sent).toMatchObject([{ token: "token-1" }]));
});

it("does nothing without permission", async () => {
  permission = "denied";
  const { registerPushNotifications } = await loadApp();
  await registerPushNotifications();
  expect([asked, listeners.size]).toEqual([0, 0]);
});

it("ends the ringing of a call that was ended elsewhere", async () => {
  const { registerPushNotifications } = await loadApp();
  await registerPushNotifications();
  const ended: unknown[] = [];
  page.addEventListener("velk:call-ended-push", (event) => ended.push((event as CustomEvent).detail));
  // The first lacks a call id and the second has another type, so only the third is passed on, its
  // id turned from a number into text.
  tell("notificationReceived", { notification: { data: { type: "call_ended" } } });
  tell("notificationReceived", { notification: { data: { type: "message", call_id: 1 } } });
  tell("notificationReceived", { notification: { data: { type: "call_ended", call_id: 7 } } });
  expect(ended).toEqual([{ callId: "7" }]);
});

it("gives up for this run on a phone without a push service", async () => {
  const fail = vi.fn(async () => Promise.reject(new Error("java.io.IOException: SERVICE_NOT_AVAILABLE")));
  getToken = fail;
  const { registerPushNotifications, logged } = await loadApp();
  await registerPushNotifications();
  await registerPushNotifications();
  // The second registration neither asks for a token again nor adds a line to the log.
  expect(fail).toHaveBeenCalledOnce();
  expect(logged()).toBe(1);
});
