/*
 * Checks which server answers count as a good session, with a stubbed fetch and a faked clock.
 * Only the refusal and the profile without an id end it; a server fault and a broken connection
 * don't.
 */
import { afterAll, beforeAll, expect, it, vi } from "vitest";
import { hasGoodSession } from "./returning";

beforeAll(() => void vi.useFakeTimers());
afterAll(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

it.each([
  ["a profile", 200, { id: "1" }, true],
  ["a profile of nobody", 200, {}, false],
  ["a refusal", 403, { detail: "no" }, false],
  ["a fault of its own", 500, {}, true],
  ["nothing", 0, {}, true],
])("takes the server's answer, %s, for what it says of the session", async (_, status, reply, isGood) => {
  vi.stubGlobal("fetch", async () => {
    if (status === 0) throw new TypeError("Failed to fetch");
    return new Response(JSON.stringify(reply), { status });
  });
  await vi.advanceTimersByTimeAsync(60_000); // else the answer of the case before would be used again
  const verdict = hasGoodSession();
  // Runs the timers before the verdict is awaited: under a stopped clock, a request that waits on
  // one would never settle.
  await vi.runAllTimersAsync();
  expect(await verdict).toBe(isGood);
});
