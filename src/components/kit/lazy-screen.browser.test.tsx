/*
 * Takes a lazily loaded screen from a failed load to a later success under fake timers, so the
 * wait costs no real time.
 */
import { act, render, screen } from "@testing-library/react";
import { Suspense } from "react";
import { afterEach, expect, it, vi } from "vitest";
import { lazyScreen } from ".";

afterEach(() => void vi.useRealTimers());

it("opens a route without its code, says so, and shows it as soon as that can be had", async () => {
  vi.useFakeTimers();
  let isThere = false;
  const Music = lazyScreen(async () => {
    if (!isThere) throw new TypeError("Failed to fetch dynamically imported module");
    return { default: () => <main>Music</main> };
  });
  // Fires the timers that are due, with their promise callbacks, inside act; 0 ms is enough for
  // the rejected load to reach the screen.
  const settle = (ms = 0) => act(() => vi.advanceTimersByTimeAsync(ms));
  render(
    <Suspense fallback={null}>
      <Music />
    </Suspense>,
  );
  await settle();
  expect(screen.getByRole("status")).toBeTruthy();
  isThere = true;
  await settle(3000);
  expect(screen.getByRole("main")).toBeTruthy();
});
