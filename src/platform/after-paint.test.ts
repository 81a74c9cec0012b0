/*
 * Drives the queue of afterNews with fake timers and a stubbed document whose visibility the test
 * switches.
 */
import { afterEach, expect, it, vi } from "vitest";
import { afterNews } from "./after-paint";

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

it("does what follows from news later, each in its own task, and at once where nobody sees the page", async () => {
  vi.useFakeTimers();
  const page = { visibilityState: "visible" };
  vi.stubGlobal("document", page);
  const done: string[] = [];
  const follow = (name: string) =>
    afterNews(() => {
      done.push(name);
      // A microtask runs before the next task, so "end of a" ahead of "b" proves that the two had
      // separate tasks.
      queueMicrotask(() => done.push(`end of ${name}`));
    });
  follow("a");
  follow("b");
  expect(done).toEqual([]);
  await vi.runAllTimersAsync();
  expect(done).toEqual(["a", "end of a", "b", "end of b"]);

  follow("c");
  page.visibilityState = "hidden";
  follow("d");
  // The call for d empties the whole queue synchronously, c first; their microtasks haven't run
  // yet.
  expect(done.slice(4)).toEqual(["c", "d"]);
  page.visibilityState = "visible";
  // The wait begun for c ends on an empty queue, which lets e start a new one.
  await vi.runAllTimersAsync();
  follow("e");
  expect(done).not.toContain("e");
  await vi.runAllTimersAsync();
  expect(done).toContain("e");
});
