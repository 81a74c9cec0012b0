/*
 * Plays failures of the network against the transport and checks where requests go, how often, and
 * which origin is in use afterwards. A fake Network decides by host and path whether a request is
 * answered, cut or left in silence, and its log shows the order of hosts. Waits run on a mocked
 * clock, which the tests move by hand to reach a repeat, a timeout or the end of all timers. The
 * first group covers single requests, the second the probe at start-up, and the last test the
 * addresses built from the list of origins.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from "vitest";
import { type Answer, fakeStorage, loadTransport, Network, type SentRequest } from "./testing/network";

beforeEach(() => {
  vi.useFakeTimers();
  fakeStorage();
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

const hostOf = (address: string) => new URL(address).hostname.split(".")[0];

/** Outcome of a call, so that a failure during a turn of the clock isn't unhandled. */
const settle = (call: Promise<Response>) =>
  call.then(
    (reply) => reply.status,
    (error: Error) => error.name,
  );

/** Hosts that don't answer at all, and what the others say. */
const network = (dead: string[], answer: (request: SentRequest) => Answer = () => ({})) =>
  new Network((request) => {
    // A dead host cuts its health check as well; any other passes it, even where its answer to
    // requests is an error.
    if (dead.includes(hostOf(request.origin)!)) return "cut";
    return request.path === "/health" ? {} : answer(request);
  });

describe("a request", () => {
  test("that reads is repeated after 250, 700 and 1500 ms, then asked of the others; its reply counts", async () => {
    const net = network([], () => ({ status: 503 }));
    const { authFetch, apiBase } = await loadTransport();
    const outcome = settle(authFetch(`${apiBase()}/chats/`));
    // Milliseconds to move on, and the requests sent by then. The repeats come at 249 + 1, 699 + 1
    // and 1499 + 1 ms; with the last one the four other origins are asked too, so 3 becomes 8.
    // Another 5 s add nothing.
    for (const [ms, sent] of [
      [249, 1],
      [1, 2],
      [699, 2],
      [1, 3],
      [1499, 3],
      [1, 8],
      [5000, 8],
    ] as const) {
      await vi.advanceTimersByTimeAsync(ms);
      expect(net.requests).toHaveLength(sent);
    }
    expect(await outcome).toBe(503);
    // Every origin said 503, so there was none worth moving to.
    expect(hostOf(apiBase())).toBe("cdn1");
  });

  test.each([
    { method: "GET", path: "/chats/", tries: 4 },
    { method: "POST", path: "/token/", tries: 1 },
  ])("leaves a mirror that has lost its server: $method $path", async ({ method, path, tries }) => {
    const ill = ["cdn1", "cdn2"];
    const net = network([], ({ origin }) => ({ status: ill.includes(hostOf(origin)!) ? 502 : 200 }));
    const { authFetch, apiBase } = await loadTransport();
    const outcome = settle(authFetch(`${apiBase()}${path}`, { method }));
    await vi.runAllTimersAsync();
    expect(await outcome).toBe(200);
    // The read spends its first try and three repeats on cdn1, the sign-in a single try; after
    // that both ask cdn2 and cdn3 once.
    const hosts = [...Array(tries).fill("cdn1"), "cdn2", "cdn3"];
    expect(net.log()).toEqual(hosts.map((host) => `${method} ${host} /api${path}`));
    expect(hostOf(apiBase())).toBe("cdn3");
  });

  test("that changes something is sent once, whatever the reply; the next one goes to a living origin", async () => {
    const net = new Network(({ origin }) => ({ status: hostOf(origin) === "cdn1" ? 502 : 200 }));
    const { authFetch, apiBase } = await loadTransport();
    // Reads apiBase() at each call, so the second write follows a move made after the first.
    const write = () => settle(authFetch(`${apiBase()}/messages/`, { method: "POST", body: "{}" }));
    expect(await write()).toBe(502);
    // Lets the move to cdn2 finish, which goes on after the caller has its 502.
    await vi.advanceTimersByTimeAsync(0);
    expect(await write()).toBe(200);
    expect(net.log()).toEqual(["POST cdn1 /api/messages/", "POST cdn2 /api/messages/"]);
  });

  test.each([
    { dead: ["cdn1", "cdn2"], method: "GET", body: undefined, sentTo: ["cdn1", "cdn2", "cdn3"] },
    { dead: ["cdn1", "cdn2"], method: "POST", body: "{}", sentTo: ["cdn1", "cdn2", "cdn3"] },
    { dead: ["cdn1"], method: "POST", body: new FormData(), sentTo: ["cdn1", "cdn2"] },
  ])("passes over dead origins: $method past $dead", async ({ dead, method, body, sentTo }) => {
    // These hosts fail their health check too, so even a POST may go on to the next one. Compare
    // the cut by a living origin below.
    const net = network(dead);
    const { authFetch, apiBase } = await loadTransport();
    expect(await settle(authFetch(`${apiBase()}/messages/`, { method, body }))).toBe(200);
    expect(net.log()).toEqual(sentTo.map((host) => `${method} ${host} /api/messages/`));
    expect(hostOf(apiBase())).toBe(sentTo.at(-1));
  });

  test.each([
    ["GET", "/chats/"],
    ["POST", "/token/"],
  ])("leaves an origin that swallows it, and others that do the same: %s %s", async (method, path) => {
    // Silence covers /health as well, unlike in `network`, where living hosts answer it at once.
    const net = new Network((request) =>
      ["cdn1", "cdn2"].includes(hostOf(request.origin)!) ? "silence" : { json: "here" },
    );
    const { authFetch, apiBase } = await loadTransport();
    const asking = authFetch(`${apiBase()}${path}`, { method }).then((reply) => reply.json());
    // 10 s until cdn1 counts as silent, then 3 s for each of two health checks that get no answer:
    // 16 s in all.
    await vi.advanceTimersByTimeAsync(10_000 + 2 * 3000);
    expect(await asking).toBe("here");
    // cdn2 is missing because it failed its health check and so wasn't sent the request itself.
    expect(net.log()).toEqual([`${method} cdn1 /api${path}`, `${method} cdn3 /api${path}`]);
  });

  test("that changes something stays with a silent origin, but moves the next one on", async () => {
    const net = new Network((request) => (hostOf(request.origin) === "cdn1" ? "silence" : {}));
    const { authFetch, apiBase } = await loadTransport();
    const change = () => settle(authFetch(`${apiBase()}/chats/1/`, { method: "PATCH" }));
    void change(); // who knows what became of it
    // 10 s of silence and 3 s for the health check of cdn1; after that new requests start at cdn2.
    // The first change stays pending and isn't sent again, as the log shows.
    await vi.advanceTimersByTimeAsync(10_000 + 3000);
    expect(await change()).toBe(200);
    expect(net.log()).toEqual(["PATCH cdn1 /api/chats/1/", "PATCH cdn2 /api/chats/1/"]);
  });

  test("that reads waits for a slow origin that is well", async () => {
    // Only the read takes 45 s. The health check is answered at once, which is why the silence
    // doesn't move the request.
    const net = network([], () => ({ json: "here", afterMs: 45_000 }));
    const { authFetch, apiBase } = await loadTransport();
    const outcome = settle(authFetch(`${apiBase()}/messages/search/`));
    await vi.advanceTimersByTimeAsync(45_000);
    expect(await outcome).toBe(200);
    expect(net.log()).toHaveLength(1);
    // One more timer here would mean that the watch for silence or a health check wasn't stopped.
    expect(vi.getTimerCount()).toBe(1); // the shared reply's
  });

  test("isn't sent a second time when a living origin may have taken it", async () => {
    // Cuts the request but not /health: cdn1 is alive, so it may have carried out the write before
    // the connection broke. A second sending could do it twice, so the caller gets the failure.
    const net = network([], () => "cut");
    const { authFetch, apiBase } = await loadTransport();
    expect(await settle(authFetch(`${apiBase()}/messages/`, { method: "POST", body: "{}" }))).toBe(
      "TypeError",
    );
    expect(net.log()).toEqual(["POST cdn1 /api/messages/"]);
  });

  test("without any network leaves the origin where it is", async () => {
    const net = network(["cdn1", "cdn2", "cdn3", "api1", "api2"]);
    const { authFetch, apiBase } = await loadTransport();
    const outcome = settle(authFetch(`${apiBase()}/chats/`));
    await vi.runAllTimersAsync();
    expect(await outcome).toBe("TypeError");
    // All timers have run out, so 20 is the final count.
    expect(net.requests).toHaveLength(4 * 5);
    // switchApiOrigin moves to an origin that has answered, and here none did.
    expect(hostOf(apiBase())).toBe("cdn1");
  });

  test.each([
    { primary: 200, gives: 200, origin: "api1" },
    { primary: 404, gives: 404, origin: "api1" },
    { primary: 403, gives: 403, origin: "cdn1" },
  ])("refused by a mirror is judged by the primary host: $primary", async ({ primary, gives, origin }) => {
    // Every host but api1 refuses with 403. When api1 says something else, even 404, its word
    // counts and the client moves there; when it says 403 too, the refusal is genuine and cdn1
    // stays in use.
    const net = network([], (request) => ({ status: hostOf(request.origin) === "api1" ? primary : 403 }));
    const { authFetch, apiBase } = await loadTransport();
    expect(await settle(authFetch(`${apiBase()}/chats/`, { method: "DELETE" }))).toBe(gives);
    expect(net.log()).toEqual(["DELETE cdn1 /api/chats/", "DELETE api1 /api/chats/"]);
    expect(hostOf(apiBase())).toBe(origin);
  });

  test("cancelled on purpose is neither moved nor repeated", async () => {
    const net = network([], () => "silence");
    const { authFetch, apiBase } = await loadTransport();
    const request = new AbortController();
    const outcome = settle(authFetch(`${apiBase()}/messages/1/`, { method: "POST", signal: request.signal }));
    // Lets the request get under way, so that the abort hits one already sent.
    await vi.advanceTimersByTimeAsync(10);
    request.abort();
    expect(await outcome).toBe("AbortError");
    // Runs out whatever timers are left: a late repeat would show in the count.
    await vi.runAllTimersAsync();
    expect(net.requests).toHaveLength(1);
  });
});

describe("the health probe", () => {
  test.each([
    { ill: [], origin: "cdn1" },
    { ill: ["cdn1"], origin: "cdn2" },
    { ill: ["cdn1", "cdn2", "cdn3"], origin: "api1" },
    { ill: ["cdn1", "cdn2", "cdn3", "api1", "api2"], origin: "cdn1" },
  ])("with $ill ill finds $origin", async ({ ill, origin }) => {
    new Network((request) => ({ status: (ill as string[]).includes(hostOf(request.origin)!) ? 503 : 200 }));
    const { startHealthProbe, apiBase, mediaUrl } = await loadTransport();
    startHealthProbe();
    // The probe asks one origin after another and stops at the first that is well. With all five
    // ill it reaches the end without a move, so cdn1 remains.
    await vi.runAllTimersAsync();
    expect(hostOf(apiBase())).toBe(origin);
    expect(hostOf(mediaUrl("media/a.png"))).toBe(origin);
  });

  test("waits 3 s for a silent mirror", async () => {
    new Network((request) => (hostOf(request.origin) === "cdn1" ? "silence" : {}));
    const { startHealthProbe, apiBase } = await loadTransport();
    startHealthProbe();
    // One millisecond before the limit cdn1 is still in use. The next one aborts its check, and
    // cdn2 answers without delay.
    await vi.advanceTimersByTimeAsync(2999);
    expect(hostOf(apiBase())).toBe("cdn1");
    await vi.advanceTimersByTimeAsync(1);
    expect(hostOf(apiBase())).toBe("cdn2");
  });

  test("judges nothing while the device is offline, and runs again when it is back", async () => {
    // Stands in for the window, on which the probe listens for "online".
    const page = new EventTarget();
    vi.stubGlobal("window", page);
    vi.stubGlobal("navigator", { onLine: false });
    const net = new Network(() => "cut");
    const { startHealthProbe, apiBase } = await loadTransport();
    startHealthProbe();
    await vi.runAllTimersAsync();
    // After the first failed check the probe sees that the device is offline and waits, instead of
    // asking the other four.
    expect(net.requests).toHaveLength(1);

    // Must come before the event: still offline, the probe would go back to waiting as soon as
    // cdn1 failed again.
    vi.stubGlobal("navigator", { onLine: true });
    net.answer = (request) => (hostOf(request.origin) === "cdn1" ? "cut" : {});
    page.dispatchEvent(new Event("online"));
    await vi.runAllTimersAsync();
    expect(hostOf(apiBase())).toBe("cdn2");
  });
});

test("addresses follow the list of origins", async () => {
  const { mediaUrl, uploadTargets, WS_URLS, API_ORIGINS } = await loadTransport();
  // The three mirrors are left out: sockets go to the last two hosts, with "https" turned into
  // "wss".
  expect(WS_URLS).toEqual(API_ORIGINS.slice(3).map((origin) => `${origin.replace("https", "wss")}/ws`));
  // With cdn1 in use every origin is still to come, so the list is complete and in order.
  expect(uploadTargets("/upload/")).toEqual(API_ORIGINS.map((origin) => `${origin}/api/upload/`));
  // Empty paths give an empty address, a missing slash is added, and addresses with a scheme of
  // their own stay as they are.
  for (const [path, url] of [
    [null, ""],
    ["", ""],
    ["/media/a.png", `${API_ORIGINS[0]}/media/a.png`],
    ["media/a.png", `${API_ORIGINS[0]}/media/a.png`],
    ["https://elsewhere.example/a", "https://elsewhere.example/a"],
    ["blob:1", "blob:1"],
    ["data:image/png,1", "data:image/png,1"],
  ] as const) {
    expect(mediaUrl(path)).toBe(url);
  }
});
