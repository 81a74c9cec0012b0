/*
 * Sends requests through the transport to a simulated server that takes only the token "new", so
 * the stored "old" one meets a 401 and leads to a refresh. The tests compare the requests that
 * went out, the tokens left in storage and the reasons given to `onSessionEnd`. They pin down when
 * a session ends, which takes a clear refusal or a missing refresh token, and when it must
 * survive: with a troubled server, a cut network, or tokens replaced meanwhile. Timers are fake,
 * so that a refresh and a replacement of the tokens can be made to overlap at chosen moments.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from "vitest";
import type { ForceLogoutReason } from "@/platform/events";
import {
  type Answer,
  fakeStorage,
  loadTransport,
  makeToken,
  Network,
  type SentRequest,
} from "./testing/network";

/**
 * With this detail a refusal means "revoked"; a bare 401 to the refresh means "expired".
 */
const ENDED = { detail: "Сеанс завершён с другого устройства" };

beforeEach(() => vi.useFakeTimers());
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

const tokenOf = (request: SentRequest) => request.headers.get("Authorization")?.replace("Bearer ", "");

/** A server that knows one token, and a signed-in client whose token it no longer takes. */
async function load({
  refresh = { json: { access: "new" } },
  refusal = { detail: "Token is expired" },
  stored = { access_token: "old", refresh_token: "refresh" },
}: {
  /**
   * A function runs while the refresh is being answered, so a test can change the stored tokens at
   * just that moment.
   */
  refresh?: Answer | ((request: SentRequest) => Answer);
  refusal?: unknown;
  stored?: Record<string, string>;
} = {}) {
  const network = new Network((request) => {
    if (request.path === "/health") return {};
    if (request.path === "/api/token/refresh/")
      return typeof refresh === "function" ? refresh(request) : refresh;
    // Any other token, or none, is refused with `refusal` as the body.
    return tokenOf(request) === "new" ? { json: "done" } : { status: 401, json: refusal };
  });
  const storage = fakeStorage(stored);
  const http = await loadTransport();
  // Reasons in the order they were reported; an empty list means that nobody was told of an end.
  const ended: ForceLogoutReason[] = [];
  http.onSessionEnd((reason) => ended.push(reason));
  const send = (path = "/chats/") =>
    http.authFetch(`${http.apiBase()}${path}`, { method: "POST", body: "{}" });
  return { ...http, network, storage, ended, send };
}

test("a request carries the stored token; an old one is renewed once and the request repeated", async () => {
  const { send, network, storage } = await load();
  expect(await (await send()).json()).toBe("done");
  // The refresh carries no Authorization header, so its row shows the body instead.
  expect(network.requests.map((request) => [request.path, tokenOf(request) ?? request.body])).toEqual([
    ["/api/chats/", "old"],
    ["/api/token/refresh/", '{"refresh":"refresh"}'],
    ["/api/chats/", "new"],
  ]);
  // The reply to the refresh holds only an access token, so the refresh token stays as it was.
  expect(Object.fromEntries(storage)).toEqual({ access_token: "new", refresh_token: "refresh" });
});

test("a form keeps the content type that the browser writes", async () => {
  const { authMultipartFetch, apiBase, network } = await load();
  const form = new FormData();
  expect((await authMultipartFetch(`${apiBase()}/avatar/upload/`, { method: "POST", body: form })).ok).toBe(
    true,
  );
  // This is the repeated request: the first one went out with "old" and was refused, so the same
  // form is sent twice.
  expect(network.requests.at(-1)).toMatchObject({ path: "/api/avatar/upload/", body: form });
  // The browser must write this header itself, because it holds the boundary between the form's
  // parts.
  expect(network.requests.at(-1)!.headers.has("Content-Type")).toBe(false);
});

test("a renewed token goes to the origin that answers now", async () => {
  const { send, network } = await load();
  const answer = network.answer;
  // From here on the first origin is dead, and the others answer as before.
  network.answer = (request) => (request.origin.includes("cdn1") ? "cut" : answer(request));
  expect((await send()).status).toBe(200);
  expect(network.log().at(-1)).toBe("POST cdn2 /api/chats/");
});

describe("the session ends", () => {
  // The detail decides the reason, not the status: the same 403 without it leaves the session
  // alone, as a row further down shows.
  test.each([
    { refresh: { status: 401 }, reason: "expired" },
    { refresh: { status: 401, json: ENDED }, reason: "revoked" },
    { refresh: { status: 403, json: ENDED }, reason: "revoked" },
  ])("as $reason when the refresh is refused with $refresh", async ({ refresh, reason }) => {
    const { send, ended } = await load({ refresh });
    await expect(send()).rejects.toThrow("Refresh token expired, please login again");
    expect(ended).toEqual([reason]);
  });

  test("at once when the server says that it was ended elsewhere", async () => {
    const { authMultipartFetch, apiBase, send, ended, network } = await load({ refusal: ENDED });
    await expect(send()).rejects.toThrow("Сеанс завершён — войдите снова");
    await expect(authMultipartFetch(`${apiBase()}/upload/`, { method: "POST" })).rejects.toThrow(
      "Сеанс завершён",
    );
    // Each refused request reports the end for itself, hence two entries. No refresh is tried,
    // since the refusal already says that the session is over.
    expect(ended).toEqual(["revoked", "revoked"]);
    expect(network.log(/refresh/)).toEqual([]);
  });

  // Both get the same error, but only the client that held an access token had a session whose end
  // can be reported.
  test("when nothing is there to renew a dead token with; a guest has none to end", async () => {
    const lonely = await load({ stored: { access_token: "old" } });
    await expect(lonely.send()).rejects.toThrow("Unauthorized: no refresh token");
    expect(lonely.ended).toEqual(["expired"]);
    const guest = await load({ stored: {} });
    await expect(guest.send()).rejects.toThrow("Unauthorized: no refresh token");
    expect(guest.ended).toEqual([]);
  });
});

describe("the session stays", () => {
  // None of these replies judges the refresh token: a missing path, a server in trouble, "try
  // later", or a page put in by the network, even with status 200. The caller gets its own first
  // 401 back as a reply, not as an error.
  test.each<Answer>([
    { status: 404, json: { detail: "Not found." } },
    { status: 500 },
    { status: 502, text: "<html>" },
    { status: 408, json: { detail: "slow" } },
    { status: 429, json: { detail: "later" } },
    { status: 403, text: "<html>blocked</html>" },
    { status: 200, text: "<html>hotel</html>" },
  ])("and the 401 reaches the caller when the refresh isn't judged: %j", async (refresh) => {
    const { send, ended, storage } = await load({ refresh });
    const reply = await send();
    expect([reply.status, await reply.json()]).toEqual([401, { detail: "Token is expired" }]);
    expect(ended).toEqual([]);
    expect(storage.get("access_token")).toBe("old");
  });

  test("when the refresh finds no network", async () => {
    const { send, ended, storage } = await load({ refresh: "cut" });
    // Unlike the replies above, a cut connection rejects, but the session and its token stay.
    await expect(send()).rejects.toThrow("Нет соединения с сервером");
    expect(ended).toEqual([]);
    expect(storage.get("access_token")).toBe("old");
  });

  // A 401 from these paths goes straight back to the caller: one request, no refresh and no
  // repeat.
  test.each(["/token/", "/token", "/auth/register/"])(
    "after a refused %s, which renews nothing",
    async (path) => {
      const { send, network } = await load();
      expect((await send(path)).status).toBe(401);
      expect(network.requests).toHaveLength(1);
    },
  );

  // Taken alone, either of these answers would end the session. While `replacingTokens` runs, the
  // refused poll has to wait for its outcome and is then repeated with the new token.
  test("while this device ends all others and gets new tokens, though its polls are told off", async () => {
    const { send, replacingTokens, storeTokens, ended } = await load({
      refusal: ENDED,
      refresh: { status: 401 },
    });
    let finish = () => {};
    const replacing = replacingTokens(async () => {
      await new Promise<void>((resolve) => {
        finish = resolve;
      });
      storeTokens("new", "new refresh");
    });
    const poll = send();
    // Gives the poll time to be refused while the replacement is still open; only then is that
    // allowed to finish.
    await vi.advanceTimersByTimeAsync(1000);
    finish();
    await replacing;
    expect((await poll).status).toBe(200);
    expect(ended).toEqual([]);
  });

  // The refusal of the refresh comes at about 500 ms, inside the replacement that runs from 100 to
  // 1100 ms. It must not end the session, as the new tokens are stored at the end of that span.
  test("when the old token is refused for good while its successor is on the way", async () => {
    const { send, replacingTokens, storeTokens, ended } = await load({
      refresh: { status: 401, afterMs: 500 },
    });
    const poll = send();
    await vi.advanceTimersByTimeAsync(100);
    const replacing = replacingTokens(async () => {
      await new Promise((done) => setTimeout(done, 1000));
      storeTokens("new", "new refresh");
    });
    await vi.advanceTimersByTimeAsync(1000);
    await replacing;
    expect((await poll).status).toBe(200);
    expect(ended).toEqual([]);
  });

  // This request is refused at first too. If it waited for the replacement to finish, neither
  // could end, because the replacement ends with this very reply.
  test("and the request that replaces the tokens doesn't wait for itself", async () => {
    const { send, replacingTokens } = await load();
    expect((await replacingTokens(() => send("/account/devices/revoke-others/"))).status).toBe(200);
  });

  test("when the refused refresh token is no longer the stored one", async () => {
    const { send, storeTokens, ended } = await load({
      refresh: () => {
        // By the time the refusal arrives, it concerns a token that is no longer stored. So the
        // request is repeated with "new" and no end is reported.
        storeTokens("new", "new refresh");
        return { status: 401 };
      },
    });
    expect((await send()).status).toBe(200);
    expect(ended).toEqual([]);
  });
});

test("who signed out while the token was renewed stays signed out", async () => {
  const { send, removeTokens, hasAccessToken, ended } = await load({
    refresh: () => {
      // The tokens are gone before the renewed one arrives. Storing it then would sign the user in
      // again.
      removeTokens();
      return { json: { access: "new" } };
    },
  });
  await expect(send()).rejects.toThrow("Unauthorized: no refresh token");
  expect(hasAccessToken()).toBe(false);
  expect(ended).toEqual([]);
});

describe("getFreshAccessToken", () => {
  // A token with 120 s left is used as it is, one with 30 s is renewed first. When that fails, the
  // stored one is given all the same, and even a refused refresh reports no end here. Rows without
  // `refresh` get the default answer of `load`.
  test.each([
    { lifeSeconds: 120, gives: "stored" },
    { lifeSeconds: 30, gives: "new" },
    { lifeSeconds: -5, gives: "new" },
    { lifeSeconds: 30, refresh: { status: 401 }, gives: "stored" },
    { lifeSeconds: 30, refresh: "cut" as const, gives: "stored" },
  ])("with $lifeSeconds s left and the refresh $refresh gives the $gives token", async (row) => {
    const access = makeToken(row.lifeSeconds);
    const stored = { access_token: access, refresh_token: "refresh" };
    const { getFreshAccessToken, ended } = await load({ refresh: row.refresh, stored });
    expect(await getFreshAccessToken()).toBe(row.gives === "new" ? "new" : access);
    expect(ended).toEqual([]);
  });

  test("renews a token that it can't read, and has none for a guest", async () => {
    // The default "old" is no token whose lifetime could be read, so it is renewed as if it had
    // run out.
    expect(await (await load()).getFreshAccessToken()).toBe("new");
    expect(await (await load({ stored: {} })).getFreshAccessToken()).toBeNull();
  });
});
