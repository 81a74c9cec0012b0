/*
 * Drives the profile endpoints through a test service started afresh in each test, with joined
 * users as callers. Changes go in by PATCH, or by setProfile for states set up directly; the
 * answers then show what was kept, what was refused and what other people may see.
 */
import { expect, test } from "vitest";
import { startTestService } from "./test-service";

test("a change of the profile is taken whole or refused under its field", async () => {
  const client = await startTestService();
  const anna = await client.join("anna");
  await client.join("boris");
  const change = (body: Record<string, unknown>) =>
    client.send("PATCH", `/profiles/${anna.id}/`, body, anna.access);

  // Each row breaks one rule, mostly just past its limit: 501 characters of bio against 500, 13
  // presets against 12. "Boris" fails because names are compared without regard to case and boris
  // has joined.
  const refused: Array<[Record<string, unknown>, string]> = [
    [{ username: "Boris" }, "username"],
    [{ username: "x" }, "username"],
    [{ bio: "x".repeat(501) }, "bio"],
    [{ aura_color: "red" }, "aura_color"],
    [{ aura_text: "x".repeat(61) }, "error"],
    [{ aura_presets: Array(13).fill({ color: "#35d07f", text: "" }) }, "error"],
    [{ notify_silent: "yes" }, "error"],
    [{ saved_visibility: "friends" }, "error"],
    [{ ringtone: "../x" }, "error"],
    [{ notify_sound_id: "unknown" }, "error"],
  ];
  for (const [body, field] of refused) {
    // A valid bio goes along with the wrong value, so the request mixes good and bad; in the bio
    // row the row's own value replaces it.
    const answer = await change({ bio: "half done", ...body });
    // The body is part of the comparison so that a failure shows which row it was.
    expect([body, answer.status, Object.keys(answer.body)]).toEqual([body, 400, [field]]);
  }
  const changes = {
    username: "Анна К.",
    bio: "first line\nsecond",
    aura_color: "#ff8800",
    nav_tabs: ["music", "chat"],
    quick_reaction: { key: "👍", emoji: "👍" },
    active_theme: "a-retired-one",
    notify_sound_id: null,
  };
  // notify_sound_id is only an input: the profile stores the sound it points to as notify_sound,
  // so the answer can't be expected to repeat it.
  const { notify_sound_id, ...kept } = changes;
  // Keys the owner may not change are ignored, not refused, hence the 200 with the old values.
  const answer = await change({ ...changes, vibe: 99, is_admin: true, terms_accepted_at: "now", id: "x" });
  expect(answer).toMatchObject({ status: 200, body: kept });
  expect(answer.body).toMatchObject({ vibe: 0, is_admin: false, terms_accepted_at: null, id: anna.id });
  expect(answer.body).not.toHaveProperty("notify_sound_id");
});

test("two changes at the same moment both last", async () => {
  const client = await startTestService();
  const anna = await client.join("anna");
  const change = (body: object) => client.send("PATCH", `/profiles/${anna.id}/`, body, anna.access);
  // A change writes the whole profile back, so one based on an account read before another's write
  // would undo that write.
  await Promise.all([change({ notify_wall: false }), change({ notify_pet: false }), change({ bio: "hi" })]);
  const { body } = await client.send("GET", "/profiles/current/", undefined, anna.access);
  expect(body).toMatchObject({ notify_wall: false, notify_pet: false, bio: "hi" });
});

test("others see no settings, and nothing of when somebody who hides it was there", async () => {
  const client = await startTestService();
  const anna = await client.join("anna");
  const boris = await client.join("boris");
  const see = async () =>
    (await client.send("GET", "/profiles/by-username/ANNA/", undefined, boris.access)).body;
  const { socket } = await client.listen(anna);
  socket.send(JSON.stringify({ type: "active", active: true }));
  client.service.setProfile("anna", { aura_color: "#ff8800", email: "anna@ovk.invalid" });

  // The socket message is handled in its own time, so the online state is polled for.
  await expect.poll(async () => (await see()).is_online).toBe(true);
  const seen = await see();
  expect(seen).toMatchObject({ id: anna.id, aura_color: "#ff8800", last_seen: expect.any(String) });
  for (const key of ["email", "terms_accepted_at", "language", "hide_online"]) {
    expect(seen).not.toHaveProperty(key);
  }
  // The public view is cached per account record; these reads would show old values if a change
  // kept the same record.
  client.service.setProfile("anna", { hide_online: true });
  expect(await see()).toMatchObject({ is_online: false, aura_color: "", last_seen: null });
  client.service.setProfile("anna", { hide_online: false, show_last_seen: false });
  expect(await see()).toMatchObject({ is_online: true, last_seen: null });

  client.service.setProfile("anna", { vibe: 12, notify_silent: true });
  // Others see 12 - 99999 = -99987 while the sounds are off; the owner's own record still says 12.
  expect((await see()).vibe).toBe(12 - 99_999);
  expect((await client.send("GET", "/profiles/current/", undefined, anna.access)).body.vibe).toBe(12);

  expect((await client.send("GET", "/profiles/nobody/", undefined, boris.access)).status).toBe(404);
  expect((await client.send("PATCH", `/profiles/${anna.id}/`, { bio: "x" }, boris.access)).status).toBe(403);
});
