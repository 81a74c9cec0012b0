/*
 * Runs a fresh test service in each test and speaks to it over HTTP and WebSocket, to pin down
 * when accounts, tokens and sessions are accepted, refused or ended. Where a signed-in person is
 * needed, `join` supplies one; further sessions come from `client.service.signIn`, which asks for
 * no password. A session belongs to a user and a device, so the device named at sign-in decides
 * whether two sign-ins share one.
 */
import { once } from "node:events";
import { connect } from "node:net";
import { expect, test } from "vitest";
import { startTestService } from "./test-service";

/**
 * Reads the middle part of a token without checking its seal. A token without dots gives an empty
 * text, on which `JSON.parse` throws.
 */
const payloadOf = (token: string) =>
  JSON.parse(Buffer.from(token.split(".")[1] ?? "", "base64url").toString());

test("creates accounts and refuses impossible ones", async () => {
  const client = await startTestService();
  const register = (username: string, password = "secret-1", rest = {}) =>
    client.send("POST", "/auth/register/", { username, password, ...rest });

  expect(await register("Anna", "secret-1", { accept_terms: true })).toMatchObject({
    status: 201,
    body: { username: "Anna" },
  });
  // The third value is the field that must carry the error. The first row fails because "Anna" was
  // registered above: names are compared without regard to case.
  const refusals: Array<[string, string, string]> = [
    ["anna", "secret-1", "username"],
    ["a", "secret-1", "username"],
    ["..", "secret-1", "username"],
    ["a/b", "secret-1", "username"],
    ["boris", "short", "password"],
  ];
  for (const [username, password, field] of refusals) {
    const answer = await register(username, password);
    expect([username, answer.status]).toEqual([username, 400]);
    expect(answer.body[field]).toEqual([expect.any(String)]);
  }
  const twice = await Promise.all([register("mina"), register("MINA")]);
  expect(twice.map(({ status }) => status).sort()).toEqual([201, 400]);
});

test("signs in with the login, whatever the nickname is now", async () => {
  const client = await startTestService();
  const anna = await client.join("anna");
  await client.send("PATCH", `/profiles/${anna.id}/`, { username: "Аня" }, anna.access);
  const signIn = (username: string, password: string) =>
    client.send("POST", "/token/", { username, password, device_id: "d2" });
  expect((await signIn("Аня", "secret-1")).status).toBe(401);
  expect((await signIn("anna", "wrong")).status).toBe(401);
  expect((await signIn("ANNA", "secret-1")).body).toEqual({
    access: expect.stringMatching(/^eyJ[\w-]{7,}\.[\w-]{10,}\.[\w-]{10,}$/),
    refresh: expect.any(String),
  });
});

test("an expired access token is refused and renewed, a refresh token never ends by itself", async () => {
  // With -1 a token is stale when signed: at 1000.4 s its `exp` is 1000 - 1 = 999, and 999,000 ms
  // is not after 1,000,400 ms. So no waiting is needed.
  const client = await startTestService({ settings: { accessTokenSeconds: -1 } });
  const anna = await client.join("anna");
  const ask = (token: string) => client.send("GET", "/profiles/current/", undefined, token);
  const refused = await ask(anna.access);
  expect(refused.status).toBe(401);
  // Expired and ended both answer 401; only the detail tells them apart. `check` looks at the
  // session before the expiry, so the missing phrase shows that the session still runs.
  expect(refused.body.detail).not.toContain("Сеанс завершён");
  client.service.settings({ accessTokenSeconds: 60 });
  const { access } = (await client.send("POST", "/token/refresh/", { refresh: anna.refresh })).body;
  expect((await ask(access)).body.id).toBe(anna.id);
  expect(payloadOf(anna.refresh).exp).toBeUndefined();
  // neither kind passes for the other, and nobody can write one himself
  expect((await ask(anna.refresh)).status).toBe(401);
  expect((await client.send("POST", "/token/refresh/", { refresh: access })).status).toBe(401);
  // Head and seal are kept while the body names another user. The seal covers head and body
  // together, so it no longer fits.
  const [head, , seal] = access.split(".");
  const forged = Buffer.from(JSON.stringify({ ...payloadOf(access), user_id: "x" })).toString("base64url");
  expect((await ask(`${head}.${forged}.${seal}`)).status).toBe(401);
});

test("ending a device's session tells it, closes its socket and revokes its tokens", async () => {
  const client = await startTestService();
  const phone = await client.join("anna", "phone");
  const laptop = { ...phone, ...client.service.signIn("anna", { device_id: "laptop" }) };
  const [onPhone, onLaptop] = [await client.listen(phone), await client.listen(laptop)];

  const { devices } = (await client.send("GET", "/account/devices/", undefined, laptop.access)).body;
  expect(
    devices.map((device: { device_id: string; current: boolean }) => [device.device_id, device.current]),
  ).toEqual([
    ["laptop", true],
    ["phone", false],
  ]);
  expect((await client.send("POST", "/account/devices/tv/revoke/", {}, laptop.access)).status).toBe(404);
  expect((await client.send("POST", "/account/devices/phone/revoke/", {}, laptop.access)).status).toBe(200);

  // The notice goes out before the close, so once the socket is closed the phone's frames are
  // complete.
  await onPhone.closed;
  const notice = { type: "notification", data: { type: "session_revoked", device_id: "phone" } };
  expect(onPhone.frames).toEqual([notice]);
  expect(onLaptop.frames).toEqual([notice]);
  for (const answer of [
    await client.send("GET", "/profiles/current/", undefined, phone.access),
    await client.send("POST", "/token/refresh/", { refresh: phone.refresh }),
  ]) {
    expect(answer).toMatchObject({
      status: 401,
      body: { detail: expect.stringContaining("Сеанс завершён") },
    });
  }
  await expect(client.listen(phone)).rejects.toThrow("401");
  expect((await client.send("GET", "/profiles/current/", undefined, laptop.access)).status).toBe(200);
});

test("a second tab goes on with the session; after a sign-out the old tokens stay dead", async () => {
  const client = await startTestService();
  const first = await client.join("anna", "phone");
  // Same user and device, hence the same session: its number stays 1 and the first tab's tokens go
  // on counting.
  const second = client.service.signIn("anna", { device_id: "phone" });
  const ask = async (token: string) =>
    (await client.send("GET", "/profiles/current/", undefined, token)).status;
  expect(await ask(first.access)).toBe(200);
  await client.send("POST", "/account/devices/phone/revoke/", {}, second.access);
  // Revoking raised the number from 1 to 2, and the new sign-in goes on with 2. Were it to start
  // at 1 again, the two older tokens would come back to life.
  const third = client.service.signIn("anna", { device_id: "phone" });
  expect([await ask(first.access), await ask(second.access), await ask(third.access)]).toEqual([
    401, 401, 200,
  ]);
});

test("ending all others replaces the caller's tokens, which stay good for requests under way", async () => {
  const client = await startTestService();
  const phone = await client.join("anna", "phone");
  const laptop = { ...phone, ...client.service.signIn("anna", { device_id: "laptop" }) };
  // Without a device the session gets a random id of its own, so it is one of the two that are
  // revoked below, next to the phone's.
  const unnamed = client.service.signIn("anna");
  const onPhone = await client.listen(phone);
  const answer = await client.send("POST", "/account/devices/revoke-others/", {}, laptop.access);
  expect(answer.body).toEqual({ revoked: 2, access: expect.any(String), refresh: expect.any(String) });
  await onPhone.closed;
  expect(onPhone.frames[0]).toEqual({
    type: "notification",
    data: { type: "session_revoked", all_except: "laptop" },
  });
  const ask = async (token: string) =>
    (await client.send("GET", "/profiles/current/", undefined, token)).status;
  // The laptop's number went from 1 to 2, with 1 still accepted for 60 seconds, so its old and new
  // tokens both pass. The other two sessions were ended, which leaves no such grace.
  expect(await Promise.all([laptop, answer.body, phone, unnamed].map(({ access }) => ask(access)))).toEqual([
    200, 200, 401, 401,
  ]);
});

test("a session without a device signs out under any name", async () => {
  const client = await startTestService();
  await client.join("anna", "phone");
  const unnamed = client.service.signIn("anna");
  // The name matches no session of the user. As the caller's own session has no device name, that
  // session is the one that ends.
  await client.send("POST", "/account/devices/made-later/revoke/", {}, unnamed.access);
  expect((await client.send("GET", "/profiles/current/", undefined, unnamed.access)).status).toBe(401);
});

test("the socket belongs to its user, answers pings and knows who is there", async () => {
  const client = await startTestService();
  const anna = await client.join("anna");
  const boris = await client.join("boris");
  await expect(client.listen({ id: boris.id, access: anna.access })).rejects.toThrow("403");
  await expect(client.listen({ id: anna.id, access: "eyJ" })).rejects.toThrow("401");
  const isOnline = async () =>
    (await client.send("GET", `/profiles/${anna.id}/`, undefined, boris.access)).body.is_online;

  const { socket, frames } = await client.listen(anna);
  expect(await isOnline()).toBe(false);
  socket.send(JSON.stringify({ type: "active", active: true }));
  socket.send("not JSON");
  socket.send(JSON.stringify({ type: "ping" }));
  // Frames of one socket keep their order, so the pong shows that `active` came in before it. As
  // the only frame, it also shows that the broken text got no answer and didn't close the socket.
  await expect.poll(() => frames).toEqual([{ type: "pong" }]);
  expect(await isOnline()).toBe(true);
  socket.terminate();
  await expect.poll(isOnline).toBe(false);
});

test("a socket's request that makes no sense is refused, and the service goes on", async () => {
  const { service } = await startTestService();
  const { port } = new URL(service.origins[3] ?? "");
  // Plain TCP, because the path `//` has to reach the service exactly as written; it doesn't parse
  // as a URL reference, its host being empty.
  const visitor = connect(Number(port), "127.0.0.1");
  visitor.write("GET // HTTP/1.1\r\nHost: a\r\nConnection: Upgrade\r\nUpgrade: websocket\r\n\r\n");
  const [answer] = await once(visitor, "data");
  expect(String(answer)).toContain("404 Not Found");
  await once(visitor, "close");
});
