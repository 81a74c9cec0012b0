/*
 * Counts how many requests reach the fake network when callers read the same address. By default
 * each GET answers with its own running number, so equal numbers mean a shared reply and a higher
 * one means a new request. The clock is fake, and load() puts the network in place before it loads
 * the transport.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { type Answer, fakeStorage, loadTransport, Network } from "./testing/network";

beforeEach(() => {
  vi.useFakeTimers();
  fakeStorage();
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

async function load(answer: (count: number) => Answer = (count) => ({ json: count, afterMs: 100 })) {
  const network = new Network((request) => (request.method === "GET" ? answer(request.count) : {}));
  const http = await loadTransport();
  const read = (options?: RequestInit) =>
    http.authFetch(`${http.apiBase()}/chats/`, options).then((reply) => reply.json());
  // The clock has to move while the read is pending: the default reply takes 100 ms of fake time,
  // so awaiting read() alone would never end.
  const readOnce = async () => {
    const reading = read();
    await vi.advanceTimersByTimeAsync(100);
    return reading;
  };
  return { ...http, network, read, readOnce };
}

test("equal reads share a reply while it runs and 1.5 s after, each with its own copy", async () => {
  const { read, readOnce } = await load();
  const together = Promise.all([read(), read()]);
  await vi.advanceTimersByTimeAsync(100);
  expect(await together).toEqual([1, 1]);
  // The reply came at 100 ms and is shared until 1600. The read at 1400 still gets 1 and moves the
  // clock to 1500; 100 ms more reach the limit.
  await vi.advanceTimersByTimeAsync(1300);
  expect(await readOnce()).toBe(1);
  await vi.advanceTimersByTimeAsync(100);
  expect(await readOnce()).toBe(2);
});

test("reads with other headers are separate", async () => {
  const { read } = await load();
  const both = Promise.all([read(), read({ headers: { "If-None-Match": '"1"' } })]);
  await vi.advanceTimersByTimeAsync(100);
  expect(await both).toEqual([1, 2]);
});

test.each(["POST", "PATCH", "DELETE"])(
  "after a %s, also one that was under way, reads are fresh",
  async (method) => {
    const { read, authFetch, apiBase } = await load();
    const before = read();
    await vi.advanceTimersByTimeAsync(50);
    await authFetch(`${apiBase()}/chats/1/`, { method });
    // Starts at 50 ms, while the first read is still under way; that one goes on and gets its own
    // reply, 1.
    const after = read();
    await vi.advanceTimersByTimeAsync(100);
    expect(await Promise.all([before, after])).toEqual([1, 2]);
  },
);

test("after a frame of the socket reads are fresh", async () => {
  const { readOnce, forgetSharedReads } = await load();
  expect(await readOnce()).toBe(1);
  forgetSharedReads();
  expect(await readOnce()).toBe(2);
});

test("a refusal isn't shown again to one who asks again", async () => {
  const { readOnce } = await load((count) => ({ json: count, status: count === 1 ? 404 : 200 }));
  expect([await readOnce(), await readOnce()]).toEqual([1, 2]);
});

test("one who no longer waits doesn't take the reply from the others", async () => {
  const { read } = await load();
  const gone = new AbortController();
  const outcomes = Promise.allSettled([read({ signal: gone.signal }), read()]);
  await vi.advanceTimersByTimeAsync(50);
  gone.abort();
  await vi.advanceTimersByTimeAsync(50);
  expect(await outcomes).toMatchObject([{ status: "rejected" }, { status: "fulfilled", value: 1 }]);
});

test("what nobody waits for any more ends, and is asked for anew", async () => {
  const { read } = await load((count) => (count === 1 ? "silence" : { json: count }));
  const gone = new AbortController();
  const given = read({ signal: gone.signal });
  // The only waiter leaves, so the request is stopped and its entry removed; the next read is
  // request 2.
  gone.abort();
  await expect(given).rejects.toThrow();
  expect(await read()).toBe(2);
  // Lets the sharing time of reply 2 run out, so a timer that still counts is a leftover.
  await vi.advanceTimersByTimeAsync(1500);
  expect(vi.getTimerCount()).toBe(0);
});
