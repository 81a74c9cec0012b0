/*
 * Checks that a mounted component redraws itself at a new minute and at midnight, with nothing but
 * timers to cause it.
 */
import { act, cleanup, render } from "@testing-library/react";
import { afterEach, expect, it, vi } from "vitest";
import { useMinute, useToday } from ".";

const Clock = () => `${useToday()} ${useMinute() % 60}`;

afterEach(() => {
  cleanup();
  vi.useRealTimers();
});

it("lets texts about today and the last minutes grow old where nothing else happens", () => {
  vi.useFakeTimers({ now: new Date(2027, 0, 20, 23, 58, 30) });
  const { container } = render(<Clock />);
  const seen = [30, 60, 60].map((seconds) => {
    // The extra 100 ms outlast the hooks' 50 ms margin: the first step ends at 23:59:00.1, just
    // after the renewal.
    act(() => vi.advanceTimersByTime(seconds * 1000 + 100));
    return container.textContent;
  });
  expect(seen).toEqual(["Wed Jan 20 2027 59", "Thu Jan 21 2027 0", "Thu Jan 21 2027 1"]);
});
