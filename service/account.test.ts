/*
 * Drives a running service through its account routes: binding an email address, recovering a
 * password, deleting an account and handing sealed keys to another device. Each test asks for a
 * service of its own and takes access tokens from the people it joins. Codes are read straight
 * from the service, in place of a mailbox. The steps inside a test build on one another, because
 * codes are used up, addresses become bound and passwords change, so their order matters.
 */
import { expect, test } from "vitest";
import { startTestService } from "./test-service";

test("binds an address with a code, and only one account can have it", async () => {
  const client = await startTestService();
  const anna = await client.join("anna");
  const boris = await client.join("boris");
  const bind = (email: string, token: string) => client.send("POST", "/account/email/", { email }, token);
  const confirm = (code: string | null, token: string) =>
    client.send("POST", "/account/email/confirm/", { code }, token);

  expect((await bind("anna@nowhere", anna.access)).status).toBe(400);
  expect((await bind("anna@ovk.invalid", anna.access)).body).toEqual({ email: "anna@ovk.invalid" });
  const code = client.service.lastCode("anna@ovk.invalid");
  expect(code).toMatch(/^\d{6}$/);
  // The wrong account tries first, while the code is still unused. This shows that a code belongs
  // to whoever asked for it, and that a stranger's failed try doesn't use it up for its owner.
  expect((await confirm(code, boris.access)).body).toEqual({ error: "Неверный код" });
  expect((await confirm(code, anna.access)).body).toEqual({
    email: "anna@ovk.invalid",
    email_verified: true,
  });
  expect((await confirm(code, anna.access)).status).toBe(400);

  // Differs from the bound address only in capitals, so the refusal shows that case doesn't make
  // an address a new one.
  expect((await bind("Anna@OVK.invalid", boris.access)).status).toBe(400);
  // the bound address stays until the new one is confirmed
  await bind("new@ovk.invalid", anna.access);
  expect((await client.send("GET", "/profiles/current/", undefined, anna.access)).body.email).toBe(
    "anna@ovk.invalid",
  );
  // The answers inside the loop aren't checked. With the request above, the test proves only that
  // the limit is reached by the seventh request for this address.
  for (let i = 0; i < 5; i++) await bind("new@ovk.invalid", anna.access);
  expect((await bind("new@ovk.invalid", anna.access)).status).toBe(429);
});

test("recovers a password, and tells nobody who has an account", async () => {
  const client = await startTestService();
  await client.service.reset("people");
  const forget = (login: string) => client.send("POST", "/auth/password/forgot/", { login });
  const reset = (login: string, code: string | null, password = "brand-new") =>
    client.send("POST", "/auth/password/reset/", { login, code, password });

  const answers = await Promise.all(["anna", "nobody"].map(forget));
  // Both bodies are compared with each other and not with a fixed text: any difference would tell
  // a stranger which names exist.
  expect(answers[0]).toMatchObject({ status: 200, body: answers[1]?.body });
  const code = client.service.lastCode("anna@ovk.invalid");
  // The real code could happen to be 000000, and then the wrong guess has to be another one.
  const wrong = code === "000000" ? "000001" : "000000";
  // One refusal is for a wrong code, the other for a right code with an unknown login. Their
  // bodies must match too.
  const refusals = [await reset("anna", wrong), await reset("nobody", code)];
  expect(refusals[0]).toMatchObject({ status: 400, body: refusals[1]?.body });

  expect((await reset("anna@ovk.invalid", code)).status).toBe(200);
  expect((await reset("anna", code)).status).toBe(400);
  const signIn = { username: "anna", password: "brand-new" };
  expect((await client.send("POST", "/token/", signIn)).status).toBe(200);

  await forget("boris");
  const borisCode = client.service.lastCode("boris@ovk.invalid");
  const guess = borisCode === "000000" ? "000001" : "000000";
  // After five wrong guesses even the right code is refused, so six digits can't be found by
  // trying them all.
  for (let i = 0; i < 5; i++) await reset("boris", guess);
  expect((await reset("boris", borisCode)).status).toBe(400);
});

test("deleting an account frees its name and leaves nothing behind", async () => {
  const client = await startTestService();
  const phone = await client.join("anna", "phone");
  const onLaptop = await client.listen({
    id: phone.id,
    ...client.service.signIn("anna", { device_id: "laptop" }),
  });
  const form = new FormData();
  form.set("file", new File(["hello"], "hello.txt"));
  form.set("local", "1");
  const { file_url } = (await client.send("POST", "/upload/", form, phone.access)).body;
  const remove = (password: string) => client.send("POST", "/account/delete/", { password }, phone.access);

  expect((await remove("wrong")).body).toEqual({ error: "Неверный пароль" });
  expect((await remove("secret-1")).status).toBe(204);
  // Frames are read only after the socket has closed, when the notice must have arrived.
  await onLaptop.closed;
  expect(onLaptop.frames[0]).toMatchObject({ data: { type: "session_revoked", all_except: "phone" } });
  expect((await client.send("GET", "/profiles/current/", undefined, phone.access)).status).toBe(401);
  expect((await fetch(client.service.origins[0] + file_url)).status).toBe(404);
  const again = await client.send("POST", "/auth/register/", { username: "anna", password: "secret-2" });
  expect(again.status).toBe(201);
});

test("carries sealed keys between devices of one account only", async () => {
  const client = await startTestService();
  const anna = await client.join("anna");
  const boris = await client.join("boris");
  const moved: string[][] = [];
  client.service.service.on("keysMoved", (_, chats) => moved.push(chats));

  const { id, code } = (await client.send("POST", "/secret-transfer/", { pub: "new" }, anna.access)).body;
  const look = (who: string, by: string) => client.send("GET", `/secret-transfer/${by}/`, undefined, who);
  expect((await look(anna.access, code)).body).toMatchObject({ id, pub: "new" });
  expect((await look(boris.access, code)).status).toBe(404);

  const blob = { blob: "sealed", old_pub: "old", chats: ["c1"] };
  const poll = async () =>
    (await client.send("GET", `/secret-transfer/${id}/blob/`, undefined, anna.access)).body;
  expect(await poll()).toMatchObject({ ready: false, blob: null });
  expect((await client.send("POST", `/secret-transfer/${id}/blob/`, blob, boris.access)).status).toBe(404);
  // Sends the same blob twice: the single entry in `moved` below shows that a repeated upload
  // isn't announced again.
  for (let i = 0; i < 2; i++) {
    await client.send("POST", `/secret-transfer/${id}/blob/`, blob, anna.access);
  }
  expect(await poll()).toEqual({ ready: true, blob: "sealed", old_pub: "old", pub: "new" });
  expect(moved).toEqual([["c1"]]);
});
