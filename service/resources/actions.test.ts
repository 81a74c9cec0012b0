/*
 * Checks who may write and see actions, and how an action sent as a message finds its target.
 * `meet` gives guests who make requests in their own name: `call` yields the body of an answer,
 * `refusal` its status.
 */
import { expect, test } from "vitest";
import type { Action } from "@/server/api/records";
import { meet } from "./chat-people";

test("administrators write actions, in three languages at once", async () => {
  const [anna, boris] = await meet("anna", "boris");
  anna.becomeAdmin();
  // `id` and `order` are here to be ignored: the saved action gets an id of its own and order 100.
  const wave = { name: "Привет", verb: "вижу", emoji: "👋", id: "own", order: 1 };
  expect(await boris.refusal("POST", "/actions/", wave)).toBe(403);
  expect(await boris.refusal("GET", "/actions/?all=1")).toBe(403);
  // Trimmed, this verb is empty.
  expect(await anna.refusal("POST", "/actions/", { ...wave, verb: " " })).toBe(400);
  const saved = await anna.call("POST", "/actions/", wave);
  expect(saved).toMatchObject({ order: 100, name_en: "[EN] Hello", phrase_en: "[EN] {who} see {whom}" });
  expect(saved.id).not.toBe("own");

  // Switched off, the action leaves the ordinary list but stays in the administrators' one;
  // `verb`, which the change doesn't mention, is kept.
  await anna.call("PATCH", `/actions/${saved.id}/`, { is_active: false, name_en: "Hi" });
  expect((await boris.call("GET", "/actions/")).actions).toEqual([]);
  expect((await anna.call("GET", "/actions/?all=1")).actions).toMatchObject([
    { verb: "вижу", name_en: "Hi" },
  ]);
});

test("an action is aimed at the other one of two, at nobody when it is about its sender", async () => {
  const [anna, boris, mina] = await meet("anna", "boris", "mina");
  anna.becomeAdmin();
  // Valid as it stands; each case adds the one field it is about.
  const make = (fields: Partial<Action>): Promise<Action> =>
    anna.call("POST", "/actions/", { emoji: "👋", name: "Машет", verb: "машет", ...fields });
  const [wave, solo, hidden, adult] = await Promise.all([
    make({}),
    make({ solo: true }),
    make({ is_active: false }),
    make({ adult: true }),
  ]);
  const direct = await anna.openDirect(boris);
  const group = await anna.openGroup(boris, mina);
  const send = (chat: string, { id }: Action, target_id?: string) =>
    anna.write(chat, "", { action_id: id, target_id });
  expect(await send(direct, wave)).toMatchObject({
    content: "👋 anna машет boris",
    action_target: { id: boris.id },
  });
  // The direct chat comes first, as it has just been written to. Its line depends on the reader:
  // the sender's own leaves out their name.
  const lineFor = async (reader: typeof anna) => (await reader.call("GET", "/chats/"))[0].last_message.text;
  expect([await lineFor(anna), await lineFor(boris)]).toEqual(["👋 машет boris", "👋 anna машет boris"]);
  expect(await send(group, wave, mina.id)).toMatchObject({
    action: { id: wave.id },
    action_target: { id: mina.id },
  });
  expect((await send(group, wave)).action_target).toBeNull();
  // A target is given here and still dropped, because the action is solo.
  expect((await send(direct, solo, boris.id)).action_target).toBeNull();
  for (const { id } of [hidden, adult]) {
    expect(await anna.refusal("POST", "/messages/", { chat: direct, action_id: id })).toBe(404);
  }
});
