/*
 * Checks which entries chatActions offers, and in which order, for a table of chats. Each case
 * names only the fields in which it differs from a usual chat with one person, and the expected
 * actions are written as one string with spaces between.
 */
import { expect, it } from "vitest";
import { type ChatSituation, chatActions } from "./entries";

/**
 * Without is_bot this peer counts as a person, so translation and a secret chat are offered.
 */
const person = {};
const bot = { is_bot: true };

it.each<[string, Partial<ChatSituation>, string]>([
  ["somebody", {}, "profile search media wallpaper translation secretChat"],
  [
    "somebody, on a phone",
    { isSoft: true },
    "profile search call addPeople media wallpaper translation secretChat",
  ],
  ["a stranger", { isRequested: true, isSoft: true }, "profile search wallpaper translation secretChat"],
  ["a bot", { peer: bot }, "profile search media wallpaper"],
  ["the service", { kind: "system", peer: bot, isSoft: true }, "profile search call media wallpaper"],
  [
    "a group",
    { kind: "group", isGroup: true, peer: null, isSoft: true },
    "groupSettings search call media wallpaper translation",
  ],
  [
    "a group, with a pet elsewhere",
    { kind: "group", isGroup: true, peer: null, pet: "elsewhere" },
    "groupSettings search media wallpaper pet translation",
  ],
  [
    "a group without room for a pet",
    { kind: "group", isGroup: true, peer: null, pet: "elsewhere", isWithoutPets: true },
    "groupSettings search media wallpaper translation",
  ],
  [
    "a group that has lost its room while the pet was there",
    { kind: "group", isGroup: true, peer: null, pet: "here", isWithoutPets: true },
    "groupSettings search media wallpaper pet translation",
  ],
  ["a secret chat", { kind: "secret", hasKey: true }, "profile wallpaper key moveKey"],
  ["a secret chat of another device", { kind: "secret" }, "profile wallpaper"],
])("offers in a chat with %s what fits it", (_, fields, actions) => {
  // An accepted direct chat on a wide screen. The stranger's case lays isRequested and isSoft over
  // it: call, addPeople and media then drop out, since all three need an answered request.
  const usual: ChatSituation = {
    kind: "direct",
    isGroup: false,
    peer: person,
    isRequested: false,
    hasKey: false,
    isSoft: false,
    pet: null,
    isWithoutPets: false,
  };
  const entries = chatActions({ ...usual, ...fields });
  // Joining the actions makes their order part of the check.
  expect(entries.map(({ action }) => action).join(" ")).toBe(actions);
});
