/*
 * Runs keepChanges on a fake clock and a fake document, to pin down when it saves and when it lets
 * go of the page.
 */
import { expect, it, vi } from "vitest";
import { createStore } from "@/platform/store";
import { keepChanges } from "./keeping";

it("saves once people pause or the page is hidden, and listens to the page no longer than that", () => {
  vi.useFakeTimers();
  // An EventTarget can't tell how many listeners it holds, so they are counted here.
  const listening = new Set<unknown>();
  const page = new EventTarget();
  vi.stubGlobal("document", {
    addEventListener: (type: string, listener: () => void) => {
      listening.add(listener);
      page.addEventListener(type, listener);
    },
    removeEventListener: (type: string, listener: () => void) => {
      listening.delete(listener);
      page.removeEventListener(type, listener);
    },
  });
  const saved: string[] = [];
  const written = createStore({ text: "" });
  keepChanges(written, ({ text }) => saved.push(text));
  expect(listening.size).toBe(0);

  written.set({ text: "a" });
  written.set({ text: "ab" });
  vi.advanceTimersByTime(1000);
  // The second change cancelled the first one's timer, so "a" alone was never saved.
  expect([saved, listening.size]).toEqual([["ab"], 0]);

  written.set({ text: "abc" });
  page.dispatchEvent(new Event("visibilitychange"));
  expect([saved, listening.size]).toEqual([["ab", "abc"], 0]);
  // Saving on hiding cancels the timer too; otherwise "abc" would be saved twice.
  vi.advanceTimersByTime(1000);
  expect(saved).toHaveLength(2);
});
