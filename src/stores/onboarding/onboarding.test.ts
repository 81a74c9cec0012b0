/*
 * Checks the email offer and the kept aura colour against a stubbed `localStorage` and a small
 * fake server. The server answers from `profile` and merges each PATCH into it, so a test reads
 * there what has been saved and sets it to null to make requests fail.
 */
import { beforeEach, expect, it, vi } from "vitest";
import { ownProfile } from "@/stores/profile";
import {
  applyPendingAura,
  disableEmailPrompt,
  isOnboarded,
  markEmailPromptShown,
  resetEmailPrompt,
  setPendingAura,
  shouldPromptEmail,
} from ".";

const anna = { id: "1", username: "anna" };
let stored: Map<string, string>;
/** The profile as the server has it; null while nobody can reach it. */
let profile: Record<string, unknown> | null;

beforeEach(() => {
  stored = new Map();
  vi.stubGlobal("localStorage", {
    getItem: (key: string) => stored.get(key) ?? null,
    setItem: (key: string, text: string) => stored.set(key, text),
    removeItem: (key: string) => stored.delete(key),
  });
  vi.stubGlobal("fetch", async (_: string, { method, body }: RequestInit = {}) => {
    if (!profile) return new Response("{}", { status: 500 });
    if (method === "PATCH") Object.assign(profile, JSON.parse(String(body)));
    return new Response(JSON.stringify(profile));
  });
  // A copy, because a PATCH changes the record in place and `anna` is shared by the tests.
  profile = { ...anna };
});

it.each([
  [anna, true],
  [{ ...anna, email_verified: true }, false],
  [{ ...anna, email_prompt_off: true }, false],
  [null, false],
])("offers %j a recovery address: %s", (person, isDue) => expect(shouldPromptEmail(person)).toBe(isDue));

it("offers it once between two sign-ins", () => {
  markEmailPromptShown();
  expect(shouldPromptEmail(anna)).toBe(false);
  resetEmailPrompt();
  expect(shouldPromptEmail(anna)).toBe(true);
});

it("asks nothing again and again on a device that remembers nothing", () => {
  // Reading from it now throws, and a mark that can't be read counts as set.
  vi.stubGlobal("localStorage", undefined);
  expect([isOnboarded(), shouldPromptEmail(anna)]).toEqual([true, false]);
});

it("stops offering, on the other devices too, and leaves a whole record in the cache", async () => {
  disableEmailPrompt(anna);
  // Checked before the server has answered: the cache changes at once, and the request isn't
  // awaited.
  expect(ownProfile.get()).toEqual({ ...anna, email_prompt_off: true });
  await vi.waitFor(() => expect(profile).toHaveProperty("email_prompt_off", true));

  // newer fields of the cached record stay
  ownProfile.set({ ...anna, bio: "new" });
  // The cache already holds this person, so the older record passed in must not replace it.
  disableEmailPrompt(anna);
  expect(ownProfile.get()).toEqual({ ...anna, bio: "new", email_prompt_off: true });
});

it("gives the chosen aura to a profile without one, when it can be reached", async () => {
  setPendingAura("#ff6a00");
  profile = null;
  // The request fails, so the colour has to stay for the next call.
  await applyPendingAura();
  profile = { ...anna };
  await applyPendingAura();
  expect(profile.aura_color).toBe("#ff6a00");

  setPendingAura("#ff2d2d");
  // This profile has a colour: the new one is not sent, yet it is forgotten, so the bare profile
  // below gets none.
  await applyPendingAura();
  profile = { ...anna };
  await applyPendingAura();
  expect(profile).toEqual(anna);
});
