/*
 * Runs awaitKeys against scripted replies and reads how the wait ended. Fake timers drive its
 * looks, a stubbed fetch answers them from the shared list, and a bare-bones secret object stands
 * in for the cryptography. Fetch takes one reply off the list per look, except for "cut", which
 * stays at the head until wait() removes it halfway.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import type { SecretChats } from "@/server/secret";
import { awaitKeys, type Waiting } from "./receiving";

/** What comes of each look, in order: a reply's status and fields, or no connection at all. */
let looks: Array<"cut" | [status: number, reply: object]>;
beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal("localStorage", { getItem: () => null, setItem: () => {}, removeItem: () => {} });
  vi.stubGlobal("fetch", async (url: string) => {
    // Other addresses fail without using up a reply meant for a look.
    if (!url.includes("/secret-transfer/")) throw new TypeError("cut");
    const [look] = looks;
    if (look === "cut") throw new TypeError("cut");
    looks.shift();
    return Response.json(look![1], { status: look![0] });
  });
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

const secret = { openKeys: async () => [{}, {}], importChatKeys: async (keys: object[]) => keys.length };

/** Tells how the wait ended, after a while without a connection. */
async function wait(): Promise<string | undefined> {
  let end: string | undefined;
  // With an end at infinity the time can't run out, so a case ends by keys or failure.
  const waiting = { id: "t", own: { pub: "mine" }, endsAt: Number.POSITIVE_INFINITY } as Waiting;
  awaitKeys(secret as unknown as SecretChats, waiting, {
    onKeys: (count) => void (end = `${count} keys`),
    onTimeOver: () => void (end = "time over"),
    onFailure: (error) => void (end = (error as Error).message),
  });
  await vi.advanceTimersByTimeAsync(30_000);
  if (looks[0] === "cut") looks.shift();
  await vi.advanceTimersByTimeAsync(30_000);
  return end;
}

const KEYS = { ready: true, blob: "sealed", old_pub: "theirs" };

it.each([
  ["the keys, also after the network went", ["cut", [200, {}], [502, {}], [200, KEYS]], "2 keys"],
  ["the server's refusal", [[404, { error: "Сеанс истёк" }]], "Сеанс истёк"],
  ["a stranger's key", [[200, { ...KEYS, pub: "other" }]], "Ключ сеанса не совпадает — перенос отменён"],
] as const)("waits for %s", async (_, given, end) => {
  // Copied, because fetch and wait() shift entries off the list while the table is read-only.
  looks = given.map((look) => (look === "cut" ? look : [look[0], look[1]]));
  expect(await wait()).toBe(end);
});
