/*
 * Checks the group's rules without rendering anything: who holds which rights, whom a viewer may
 * appoint or remove, and how settings are saved when answers are slow, refused or out of order.
 * The saving tests hold each request open and end it by hand, so the order of answers is set by
 * the test and not by timing.
 */
import { expect, it, vi } from "vitest";
import type { ChatParticipant } from "@/server/api/records";
import { chatList, type GroupRight, groupRightsOf } from "@/stores/chats";
import { configure } from "./changing";
import { mayAppoint, mayRemove, sortMembers } from "./members";
import { PetLimit } from "./PetLimit";

const person = (id: string, group_role?: ChatParticipant["group_role"]): ChatParticipant => ({
  id,
  username: id,
  group_role,
});
/**
 * Deliberately out of rank order: the ranks are 2, 1, 0, 1. Boris and gleb share a rank, and the
 * stable sort keeps them as they stand here.
 */
const MEMBERS = [person("vera"), person("boris", "admin"), person("anna", "owner"), person("gleb", "admin")];

it("knows what somebody may do in a group", () => {
  // The creator gets the full set whatever my_rights says; for others "fly" is dropped because it
  // isn't a known right.
  const group = { id: "g", is_group: true, creator: "anna", my_rights: ["add", "fly"] };
  expect(groupRightsOf(group, "anna")).toHaveLength(5);
  expect(groupRightsOf(group, "boris")).toEqual(["add"]);
  // A group without a creator must not make an owner of a viewer whose id is empty.
  expect(groupRightsOf({ ...group, creator: null }, "")).toEqual(["add"]);
  expect(groupRightsOf({ ...group, kind: "channel" }, "anna")).toEqual([]);
});

// Boris may appoint gleb but not remove him, since only the owner removes administrators. Nobody
// reaches themselves or the owner, which is why anna is in no result.
it.each<[string, GroupRight[], appoints: string, removes: string]>([
  ["anna", ["remove", "admins"], "boris gleb vera", "boris gleb vera"],
  ["boris", ["remove", "admins"], "gleb vera", "vera"],
  ["boris", ["remove"], "", "vera"],
  ["vera", [], "", ""],
])("%s with the rights %j appoints %j and removes %j", (id, rights, appoints, removes) => {
  const viewer = { id, rights, ownerId: "anna" };
  const members = sortMembers(MEMBERS, "anna");
  const named = (may: typeof mayAppoint) =>
    members
      .filter((member) => may(member, viewer))
      .map((member) => member.id)
      .join(" ");
  expect(members.map((member) => member.id)).toEqual(["anna", "boris", "gleb", "vera"]);
  expect([named(mayAppoint), named(mayRemove)]).toEqual([appoints, removes]);
});

it("saves a pressed number one request at a time, and falls back to what was saved last", async () => {
  const requests: Array<{ limit: number; end: (error?: Error) => void }> = [];
  const onFailure = vi.fn();
  const save = (limit: number) =>
    new Promise<void>((resolve, reject) => {
      requests.push({ limit, end: (error) => (error ? reject(error) : resolve()) });
    });
  const pets = new PetLimit(8, save, onFailure);
  for (let press = 0; press < 5; press++) pets.change(1);
  // The first press sends 9 at once. The other four only move the shown number, which stops at the
  // maximum of 10, and they send nothing while that request is open.
  expect([pets.shown.get(), requests.map(({ limit }) => limit)]).toEqual([10, [9]]);
  requests[0]!.end();
  // Once 9 is confirmed, the loop finds 10 on show and sends that, skipping the presses in
  // between.
  await vi.waitFor(() => expect(requests.at(-1)?.limit).toBe(10));
  pets.accept(2); // an older state of the record, while newer presses are under way
  expect(pets.shown.get()).toBe(10);
  // The refusal of 10 falls back to 9, the last confirmed number, and not to the initial 8.
  requests[1]!.end(new Error("Нельзя"));
  await vi.waitFor(() => expect(pets.shown.get()).toBe(9));
  expect(onFailure).toHaveBeenCalledOnce();
});

it("keeps the newest name, however late an older one is answered", async () => {
  vi.stubGlobal("localStorage", { getItem: () => null, setItem() {}, removeItem() {} });
  const waiting: Array<() => void> = [];
  // Echoes the sent settings as the server's answer, but holds each answer until the test releases
  // it.
  vi.stubGlobal("fetch", (_: string, { body }: RequestInit = {}) => {
    const reply = Response.json(JSON.parse(String(body)));
    return new Promise((resolve) => waiting.push(() => resolve(reply)));
  });
  chatList.set([{ id: "g", is_group: true, name: "Дача" }]);
  const saved = ["Озеро", "Озеро и баня"].map((name) => configure("g", { name }));
  // Each round waits for a held request, then answers the latest one. Were both sent side by side,
  // the older name would be answered last and would end up in the list.
  for (const _ of saved) {
    await vi.waitFor(() => expect(waiting).not.toEqual([]));
    waiting.pop()!(); // the latest first
  }
  await Promise.all(saved);
  expect(chatList.get()[0]?.name).toBe("Озеро и баня");
  vi.unstubAllGlobals();
});
