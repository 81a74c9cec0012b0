/*
 * Checks that the side door's controls do to requests, ports and sockets what they promise, and
 * who may call it over HTTP. `client` plays the app, while `client.service` steers the service
 * behind it. A fault is set before the request it should hit, and a read by another route then
 * shows whether the change was stored. Later tests cover cross-origin headers, `reset` and the
 * choice of ports.
 */
import { expect, test } from "vitest";
import { startTestService } from "./test-service";

test("plays what networks and servers do wrong", async () => {
  const client = await startTestService();
  const { service } = client;
  const anna = await client.join("anna");
  const change = (bio: string) => client.send("PATCH", `/profiles/${anna.id}/`, { bio }, anna.access);
  const bio = async () => (await client.send("GET", "/profiles/current/", undefined, anna.access)).body.bio;

  service.hold("PATCH /profiles/*/");
  // Not awaited: the answer comes only after `release`, so waiting here would block for good.
  const held = change("held");
  // Without this wait the read below could overtake the change.
  await service.whenHeld("PATCH /profiles/*/");
  expect(await bio()).toBe("held"); // done, only the answer waits
  service.release();
  expect((await held).status).toBe(200);

  service.fail("PATCH /profiles/*/", 503, { error: "busy" });
  expect(await change("refused")).toMatchObject({ status: 503, body: { error: "busy" } });
  // `after` cuts once the change is stored, `before` cuts ahead of it, which is why the bio is
  // still "cut" at the end.
  service.plan("PATCH /profiles/*/", { cut: "after" });
  await expect(change("cut")).rejects.toThrow();
  expect(await bio()).toBe("cut");
  service.plan("PATCH /profiles/*/", { cut: "before" });
  await expect(change("never")).rejects.toThrow();
  expect(await bio()).toBe("cut");

  // A cut request is logged with status 0, as no answer went out.
  const log = service.requests("PATCH /profiles/*/");
  expect(log.map(({ body, status }) => [body, status])).toEqual([
    [{ bio: "held" }, 200],
    [{ bio: "refused" }, 503],
    [{ bio: "cut" }, 0],
    [{ bio: "never" }, 0],
  ]);
  expect(log[0]).toMatchObject({ user: anna.id, host: 0 });
});

test("one port can be dead or forbidden while the others answer", async () => {
  const client = await startTestService();
  // `fetch` rejects when no connection comes about; the catch turns that into "no answer", so that
  // a dead port can be compared like a status.
  const health = async (host: number) =>
    (await fetch(`${client.service.origins[host]}/health`).catch(() => null))?.status ?? "no answer";
  client.service.host(0, { dead: true });
  client.service.host(1, { forbidden: true });
  expect(await Promise.all([0, 1, 2].map(health))).toEqual(["no answer", 403, 200]);
  client.service.host(0, { dead: false });
  expect(await health(0)).toBe(200);
});

test("a frozen socket looks open and says nothing", async () => {
  const client = await startTestService();
  const anna = await client.join("anna");
  const { frames, closed } = await client.listen(anna);
  client.service.freezeSockets("anna");
  // Dropped, not kept for later: after the thaw only the second frame may arrive.
  client.service.pushFrame("anna", { type: "lost" });
  client.service.freezeSockets("anna", false);
  client.service.pushFrame("anna", { type: "arrives" });
  await expect.poll(() => frames).toEqual([{ type: "arrives" }]);

  // Refusing touches new sockets only; the open one needs the cut.
  client.service.refuseSockets("anna");
  client.service.cutSockets("anna");
  await closed;
  await expect(client.listen(anna)).rejects.toThrow("503");
  client.service.refuseSockets("anna", false);
  await client.listen(anna);
});

test("is shut over HTTP unless asked for, and never open to other sites", async () => {
  const call = (origin: string | undefined, type: string, page: string) =>
    fetch(`${origin}/side-door/lastCode`, {
      method: "POST",
      headers: { "Content-Type": type, Origin: page },
      body: '["anna@ovk.invalid"]',
    });
  const shut = await startTestService();
  const open = await startTestService({ sideDoor: true });
  const own = "http://localhost:5173";
  expect((await call(shut.service.origins[0], "application/json", own)).status).toBe(404);
  expect((await call(open.service.origins[0], "application/json", own)).status).toBe(200);
  // what a page may send without asking first
  expect((await call(open.service.origins[0], "text/plain", "https://elsewhere.invalid")).status).toBe(400);
  // This is the preflight that a browser makes before a JSON request to another site; without the
  // allow header in the answer it doesn't send the request itself.
  const ask = await fetch(`${open.service.origins[0]}/side-door/lastCode`, {
    method: "OPTIONS",
    headers: { Origin: "https://elsewhere.invalid" },
  });
  expect(ask.headers.get("access-control-allow-origin")).toBeNull();
});

test("pages may send what the client sends, and read what it reads", async () => {
  const { service } = await startTestService();
  const ask = async (origin: string) => {
    const { headers } = await fetch(`${service.origins[0]}/api/chats/`, {
      method: "OPTIONS",
      headers: { Origin: origin, "Access-Control-Request-Method": "DELETE" },
    });
    return [headers.get("access-control-allow-origin"), headers.get("access-control-allow-headers")];
  };
  const allowed = expect.stringMatching(/Authorization.*Content-Type.*If-None-Match/);
  expect(await ask("http://localhost:5173")).toEqual(["http://localhost:5173", allowed]);
  expect(await ask("app://velk")).toEqual(["app://velk", allowed]);
  expect((await ask("https://elsewhere.invalid"))[0]).toBeNull();
});

test("starts anew in a named state, with the same collections", async () => {
  const client = await startTestService();
  const anna = await client.join("anna");
  client.service.host(2, { dead: true });
  client.service.settings({ accessTokenSeconds: 1 });
  await client.service.reset("people");
  expect((await client.send("GET", "/profiles/current/", undefined, anna.access)).status).toBe(401);
  // The password comes from the `people` state; the anna that `join` made went with the store that
  // `reset` emptied.
  const signIn = { username: "anna", password: "anna-demo" };
  // The last argument picks port 2, declared dead above: a sign-in there shows that `reset` clears
  // host faults too.
  expect((await client.send("POST", "/token/", signIn, "", 2)).status).toBe(200);
  // Was 1 before the reset, which puts back the settings copied when the side door was made.
  expect(client.service.settings().accessTokenSeconds).toBeGreaterThan(60);
});

test("takes other ports when the wanted ones are in use", async () => {
  const first = await startTestService();
  const ports = first.service.origins.map((origin) => Number(new URL(origin).port));
  const second = await startTestService({ ports });
  const both = [...first.service.origins, ...second.service.origins];
  expect(new Set(both).size).toBe(10);
  // Origins that differ only in their port have equal lengths when the ports have equally many
  // digits.
  expect(new Set(both.map((origin) => origin.length)).size).toBe(1);
});
