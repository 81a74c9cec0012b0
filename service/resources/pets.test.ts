/*
 * Exercises the pet routes through the calls of several guests: adopting and dressing, visiting a
 * chat, caring, and the limit a group sets. The tests check both the answer to the one who acts
 * and what others then see or receive as events. The last test needs no guests and feeds made-up
 * care histories straight to the mood function with a fixed clock.
 */
import { expect, test, vi } from "vitest";
import type { Pet } from "@/server/api/records";
import { type KeptPet, moodOf } from "../pets";
import { type Guest, meet } from "./chat-people";

/**
 * A granted pet has an empty name, so a second request names it and sets the other fields. The pet
 * returned is the one from that second answer.
 */
const adopt = async (owner: Guest, fields: object = {}): Promise<Pet> => {
  await owner.call("POST", "/pets/grant/", { profile_id: owner.id, species: "bunny" });
  return (await owner.call("PATCH", "/pets/mine/", { name: "Кекс", ...fields })).pet;
};
const here = async (guest: Guest): Promise<string[]> =>
  (await guest.call("GET", "/pets/here/")).pets.map(({ name }: Pet) => name);

test("a pet is adopted once, and wears only what its species knows", async () => {
  const [anna, boris] = await meet("anna", "boris");
  expect((await boris.call("GET", `/pets/of/${anna.id}/`)).pet).toBeNull();
  expect(await anna.refusal("DELETE", "/pets/mine/")).toBe(404);
  expect(await boris.refusal("POST", "/pets/grant/", { profile_id: anna.id, species: "cat" })).toBe(403);
  expect(await anna.refusal("POST", "/pets/grant/", { profile_id: anna.id, species: "../cat" })).toBe(400);

  const pet = await adopt(anna, { sex: "f", color: "mint", accessories: ["crown"] });
  // A second grant hands back the pet that is already there and ignores the species asked for, so
  // the bunny stays a bunny and keeps its crown.
  const again = await anna.call("POST", "/pets/grant/", { profile_id: anna.id, species: "dog" });
  expect(again.pet).toMatchObject({ id: pet.id, species: "bunny", color: "mint", accessories: ["crown"] });
  // One bad field at a time: a name that is blank once trimmed, values the species does not have,
  // and a string where a list is expected. "constructor" would be found by a careless lookup on a
  // plain object.
  for (const wrong of [
    { name: "  " },
    { color: "toad" },
    { accessories: ["hat"] },
    { accessories: "crown" },
    { sex: "x" },
    { species: "constructor" },
  ]) {
    expect(await anna.refusal("PATCH", "/pets/mine/", wrong), JSON.stringify(wrong)).toBe(400);
  }
  // A new species clears colour and accessories, since the old ones may not exist for it, while
  // name and sex stay.
  const frog = (await anna.call("PATCH", "/pets/mine/", { species: "frog" })).pet;
  expect(frog).toMatchObject({ name: "Кекс", sex: "f", color: "", accessories: null });
});

test("who is in the chat sees the pet come and go, and nobody else learns where it is", async () => {
  const [anna, boris, mina] = await meet("anna", "boris", "mina");
  const chat = await anna.openDirect(boris);
  await adopt(anna);
  const pet = (await anna.call("PATCH", "/pets/mine/", { chat_id: chat })).pet;
  // The chat is described from the viewer's side: the owner sees it titled "boris", while Boris's
  // event below says "anna".
  expect(pet).toMatchObject({ chat_id: chat, chat: { title: "boris" } });
  expect(await boris.event("pet_moved")).toMatchObject({ pet: { chat: { title: "anna" } } });
  expect([await here(boris), await here(mina)]).toEqual([["Кекс"], []]);
  // Mina is not in the chat, so she may see the pet itself but gets null for its whereabouts.
  expect((await mina.call("GET", `/pets/of/${anna.id}/`)).pet).toMatchObject({ chat: null, chat_id: null });
  expect(await mina.refusal("POST", `/pets/${pet.id}/home/`)).toBe(403);

  await boris.events();
  await anna.call("PATCH", "/pets/mine/", { chat_id: null });
  expect(await boris.event("pet_moved")).toMatchObject({ gone: true, pet: { chat_id: null } });
  // Anna is no member of this chat, and she is told 404, as if it did not exist.
  const strangers = await boris.openDirect(mina);
  expect(await anna.refusal("PATCH", "/pets/mine/", { chat_id: strangers })).toBe(404);
});

test("everybody cares once a day, which lifts the pet and their own vibe", async () => {
  const [anna, boris] = await meet("anna", "boris");
  const { id } = await adopt(anna);
  const cared = await boris.call("POST", `/pets/${id}/care/`, { action: "feed" });
  expect(cared).toMatchObject({
    vibe: 1,
    vibe_gain: 1,
    pet: { can_care: false, today: [{ who: { username: "boris" } }] },
  });
  // The wait is counted per person: Boris has used up his turn, yet the owner can still care for
  // the same pet.
  expect(await anna.event("pet")).toMatchObject({
    action: "feed",
    by: { username: "boris" },
    pet: { can_care: true },
  });
  // The refusal carries the same next_care_at as the first answer, so a different action neither
  // gets round the wait nor prolongs it.
  const early = await boris.ask("POST", `/pets/${id}/care/`, { action: "pet" });
  expect(early).toMatchObject({ status: 409, body: { next_care_at: cared.pet.next_care_at, pet: { id } } });
  // The entry stands in Boris's history, as he earned the point, and names the owner of the pet he
  // cared for.
  expect((await boris.call("GET", "/vibe/history/")).items).toMatchObject([
    { kind: "pet_care", action: "feed", pet: "Кекс", who: { username: "anna" } },
  ]);
});

test("a group has room for so many, and its pets go home with their owners or when the room shrinks", async () => {
  const [anna, boris, mina] = await meet("anna", "boris", "mina");
  const chat = await anna.openGroup(boris, mina);
  for (const owner of [anna, boris, mina]) await adopt(owner, { name: owner.person.login });
  await anna.call("POST", `/chats/${chat}/configure/`, { pet_limit: 2 });
  for (const owner of [anna, boris]) await owner.call("PATCH", "/pets/mine/", { chat_id: chat });
  // Two pets already fill the limit of 2, so the third is refused, and the answer lists those that
  // hold the places.
  const full = await mina.ask("PATCH", "/pets/mine/", { chat_id: chat });
  expect(full).toMatchObject({
    status: 409,
    body: { code: "pets_full", limit: 2, pets: [{ owner: { username: "anna" } }, { name: "boris" }] },
  });

  // Going from 2 places to 1 sends home Boris's pet, which came in second, and leaves Anna's. The
  // event names nobody as the sender.
  await anna.call("POST", `/chats/${chat}/configure/`, { pet_limit: 1 });
  expect(await boris.event("pet")).toMatchObject({ action: "home", by: null, chat: { name: "Дача" } });
  expect(await here(mina)).toEqual(["anna"]);
  await anna.call("POST", `/chats/${chat}/leave/`);
  // The pet's way home is polled for, not expected to be finished when the leave call returns.
  await vi.waitFor(async () => expect(await here(mina)).toEqual([]));
});

test("a mood tells what the pet has missed", () => {
  const now = Date.parse("2026-05-10T12:00:00Z");
  const ago = (hours: number) => new Date(now - hours * 3_600_000).toISOString();
  // Builds a history from pairs of action and age in hours. The pet itself is 1000 hours old, so
  // an empty history means long neglect and not a new pet.
  const mood = (...cares: Array<["feed" | "pet", hours: number]>) =>
    moodOf(
      {
        created_at: ago(1000),
        cares: cares.map(([action, hours]) => ({ by: "", action, at: ago(hours) })),
      } as unknown as KeptPet,
      now,
    );
  expect(mood()).toBe("sick");
  expect(mood(["feed", 97], ["pet", 98])).toBe("sad");
  // Feeding and petting are judged apart: a meal 5 hours ago does not make up for 73 hours without
  // petting, and the next case shows the reverse.
  expect(mood(["pet", 73], ["feed", 5])).toBe("lonely");
  expect(mood(["feed", 49], ["pet", 5])).toBe("hungry");
  expect(mood(["feed", 30], ["pet", 25])).toBe("bored");
  expect(mood(["feed", 30], ["pet", 13])).toBe("content");
  expect(mood(["feed", 30], ["pet", 2])).toBe("happy");
  // Three meals within nine hours count as too many, although nothing else has gone wrong for
  // long.
  expect(mood(["feed", 9], ["feed", 5], ["feed", 1])).toBe("overfed");
});
