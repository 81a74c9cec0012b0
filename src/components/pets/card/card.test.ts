/*
 * Tests `ShownPet` and `formatNextCare` with a `fetch` that leaves each request open until the
 * test answers it, so a test decides when replies come. Requests gather in `asked` in the order
 * they were sent, and `next` waits for one by its number. The tests use different profile ids,
 * because the pet cache outlives a single state.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import type { Pet } from "@/server/api/records";
import { forgetSharedReads } from "@/server/http";
import { formatNextCare } from "./countdown";
import { ShownPet } from "./ShownPet";

const rex = { id: "rex", species: "dog", name: "Рекс", sex: "m", can_care: true, accessories: null } as Pet;

interface Asked {
  path: string;
  body: Partial<Pet>;
  answer: (reply: object, status?: number) => void;
}

let asked: Asked[];

beforeEach(() => {
  asked = [];
  vi.stubGlobal("fetch", (path: string, { body }: RequestInit) => {
    return new Promise<Response>((resolve) => {
      const answer = (reply: object, status = 200) => resolve(Response.json(reply, { status }));
      asked.push({ path, body: JSON.parse(String(body ?? "{}")), answer });
    });
  });
});
afterEach(() => vi.unstubAllGlobals());

/**
 * Counts from one and waits for exactly `count` requests, so an unexpected extra one makes the
 * test fail too.
 */
const next = (count: number) =>
  vi.waitFor(() => expect(asked).toHaveLength(count)).then(() => asked[count - 1]!);

/**
 * Uses up request 1 for the load, so a test's own requests start at `next(2)`.
 */
async function showRex(profileId: string): Promise<ShownPet> {
  const state = new ShownPet(profileId, true);
  const loading = state.load();
  (await next(1)).answer({ pet: rex });
  await loading;
  return state;
}

it("keeps what was tapped later when an earlier answer comes, and takes back only what was refused", async () => {
  const state = await showRex("quick");
  const hat = state.restyle({ accessories: ["hat"] });
  // The catch is attached at once: the refusal comes while the test awaits something else, and
  // would count as an unhandled rejection.
  const coat = state.restyle({ color: "mint" }).catch((error: Error) => error.message);
  const both = state.restyle({ accessories: ["hat", "beads"] });
  expect(state.shown.get()).toMatchObject({ color: "mint", accessories: ["hat", "beads"] });

  // Only the first change has been sent, as the others wait for their turn. This reply knows
  // neither mint nor beads, yet both stay visible because they are still laid on top.
  (await next(2)).answer({ pet: { ...rex, accessories: ["hat"] } });
  await hat;
  expect(state.shown.get()).toMatchObject({ color: "mint", accessories: ["hat", "beads"] });
  (await next(3)).answer({ error: "Такого окраса нет" }, 400);
  expect(await coat).toBe("Такого окраса нет");
  // Mint is gone with its refusal, while the beads, still under way, cover the agreed `["hat"]`.
  expect(state.shown.get()).toEqual({ ...rex, accessories: ["hat", "beads"] });
  const last = await next(4);
  expect(last.body).toEqual({ accessories: ["hat", "beads"] });
  last.answer({ pet: { ...rex, accessories: ["hat", "beads"] } });
  await both;
});

it("doesn't take a lost request for a lost pet", async () => {
  await showRex("lost");
  forgetSharedReads();
  const again = new ShownPet("lost", true);
  const loading = again.load();
  (await next(2)).answer({}, 404);
  await loading;
  expect(again.shown.get()).toEqual(rex);
  // Nothing was ever stored for this id, so a failed load leaves undefined, not the null that
  // would mean "no pet".
  const unknown = new ShownPet("unknown", true);
  const failing = unknown.load();
  (await next(3)).answer({}, 404);
  await failing;
  expect(unknown.shown.get()).toBeUndefined();
});

it("cares once at a time, and learns from a refusal when it may again", async () => {
  const state = await showRex("care");
  const feeding = state.care("feed").catch(() => "refused");
  // The first call marks itself as running before it awaits anything, so this one returns null
  // without a request.
  expect(await state.care("pet")).toBeNull();
  (await next(2)).answer({ error: "Рано", pet: { ...rex, can_care: false } }, 409);
  expect(await feeding).toBe("refused");
  // Now null for another reason: the refusal carried a pet with `can_care` false, and that pet was
  // accepted.
  expect(await state.care("pet")).toBeNull();
  expect(asked).toHaveLength(2);
});

it("says in how long one may care again", () => {
  const now = Date.parse("2026-05-10T12:00:00Z");
  const when = (minutes: number) => formatNextCare(new Date(now + minutes * 60_000).toISOString(), now);
  // 179 minutes are 2.98 hours, rounded down to 2; 59.4 rounds to 59; 0.3 would round to 0 and is
  // raised to 1; 0 and -5 are over, so empty.
  expect([179, 59.4, 0.3, 0, -5].map(when)).toEqual(["через 2 ч", "через 59 мин", "через 1 мин", "", ""]);
  expect(formatNextCare(null, now)).toBe("");
});
