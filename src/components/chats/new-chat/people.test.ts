/*
 * Checks the rules for who is offered in the lists of people, and the timing of the delayed
 * search, without rendering anything. The first tests pass plain records to pure functions; the
 * last one runs `findPeople` on fake timers with a `fetch` whose answers it releases by hand, in
 * whatever order it needs.
 */
import { afterEach, expect, it, vi } from "vitest";
import type { Chat, ChatParticipant, PersonHit } from "@/server/api/records";
import { choosablePeople, groupCandidates, strangersAmong } from "./people";
import { findPeople } from "./people-search";

const person = (id: string, fields: Partial<ChatParticipant> = {}) => ({ id, username: id, ...fields });
const chat = (withWhom: string, fields: Partial<Chat> = {}): Chat => ({
  id: `with ${withWhom}`,
  participants: [person("me"), person(withWhom)],
  ...fields,
});
const participantsOf = ({ participants = [] }: Chat) => participants;
const ids = (people: readonly { id: string }[]) => people.map(({ id }) => id);

/**
 * Each chat tries one rule: boris has only a creation date, the bot has the latest message, vera's
 * last message counts before her older creation date, anna comes twice, and the last three are not
 * direct chats.
 */
const CHATS = [
  chat("anna", { last_message_at: "2026-01-01" }),
  chat("boris", { kind: "direct", created_at: "2026-01-03" }),
  chat("bot", {
    participants: [person("me"), person("bot", { is_bot: true })],
    last_message_at: "2026-01-09",
  }),
  chat("vera", { last_message_at: "2026-01-02", created_at: "2025-01-01" }),
  chat("anna", { id: "again", last_message_at: "2025-12-01" }),
  chat("gleb", { is_group: true }),
  chat("dina", { kind: "secret" }),
  chat("egor", { kind: "channel" }),
];

it("offers for a group whom one writes with, latest first, once and without bots", () => {
  // By last use: boris on the 3rd, vera on the 2nd, anna on the 1st; her chat from December adds
  // no second entry.
  expect(ids(groupCandidates(CHATS, participantsOf, "me"))).toEqual(["boris", "vera", "anna"]);
});

it.each([
  ["", ["boris", "Vera", "new"]],
  [" @VE", ["Vera", "new"]],
  ["zoe", ["new"]],
])("puts the fitting candidates before whom the search found, for %j", (text, expected) => {
  const candidates = [person("boris"), person("Vera")];
  const found = [person("me"), person("boris"), person("new")];
  expect(ids(choosablePeople(candidates, found, text, "me"))).toEqual(expected);
});

it("leaves out of the list's search whom the user has a direct chat with", () => {
  const found = ["zoe", "me", "anna", "gleb", "dina", "boris", "bot"].map((id) => person(id));
  // The bot is left out here because a direct chat with it exists, while a shared group (gleb) or
  // a secret chat (dina) doesn't count as one.
  expect(ids(strangersAmong(found, "me", CHATS))).toEqual(["zoe", "gleb", "dina"]);
});

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

it("looks for people after a pause, and shows only what was found for the last text", async () => {
  vi.useFakeTimers();
  const answers = new Map<string, (reply: unknown) => void>();
  vi.stubGlobal("localStorage", { getItem: () => "token" });
  vi.stubGlobal("fetch", (url: string) => {
    const query = new URL(url).searchParams.get("q")!;
    return new Promise((resolve) => {
      answers.set(query, (reply) => resolve(new Response(JSON.stringify(reply))));
    });
  });
  let shown: readonly PersonHit[] = [];
  let undo = () => {};
  // Undoes the previous search before starting the next, as the effect in `usePeopleSearch` does
  // when its text changes.
  const type = async (text: string, ms: number) => {
    undo();
    undo = findPeople(text, (found) => {
      shown = found;
    });
    await vi.advanceTimersByTimeAsync(ms);
  };
  const answer = async (query: string, reply: unknown) => {
    answers.get(query)!(reply);
    // Advancing by nothing still lets the pending promise callbacks run, so `shown` is up to date
    // afterwards.
    await vi.advanceTimersByTimeAsync(0);
  };

  // One letter is below the shortest query, so even a long pause asks nothing.
  await type("a", 1000);
  // One millisecond short of the delay: the next text cancels this wait, and "an" is never asked
  // for.
  await type("an", 349);
  await type("ann", 350);
  await type("anna", 350);
  expect([...answers.keys()]).toEqual(["ann", "anna"]);
  await answer("anna", [person("anna")]);
  // The wait for "ann" was over and its request under way when "anna" was typed, so only the undo
  // keeps this late answer from being shown.
  await answer("ann", [person("anna"), person("anni")]);
  expect(ids(shown)).toEqual(["anna"]);

  await type("anna b", 350);
  // A reply that is no list counts as nobody found, and clears the anna shown before.
  await answer("anna b", { error: "not a list" });
  expect(shown).toEqual([]);
});
