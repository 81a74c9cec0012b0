/*
 * Plays a live update within one page: the route is saved, the address replaced by the new
 * client's start path, and the route restored. Only Date is faked, so the record's age can be set
 * while timers stay real.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { restoreOtaRoute, saveOtaRoute, setOtaRouteState } from ".";

const home = location.href;
beforeEach(() => {
  vi.useFakeTimers({ toFake: ["Date"] });
  setOtaRouteState(() => ({ chatId: "7" }));
});
afterEach(() => {
  vi.useRealTimers();
  history.replaceState(null, "", home);
});

/** Reloads into a new client, which starts at the given path. */
function reload(from: string, to: string, afterMs = 1000) {
  history.replaceState(null, "", from);
  saveOtaRoute();
  history.replaceState(null, "", to);
  vi.advanceTimersByTime(afterMs);
  restoreOtaRoute();
  return location.pathname + location.search;
}

it("comes back to the screen that was open, once", () => {
  expect(reload("/saved?x=1", "/chat")).toBe("/saved?x=1");
  // as the router keeps its own entries
  expect(history.state).toEqual({ usr: { chatId: "7" }, key: "ota-restore", idx: 0 });
  // The first restore used up the record, so this one finds nothing to apply.
  history.replaceState(null, "", "/chat");
  restoreOtaRoute();
  expect(location.pathname).toBe("/chat");
});

// Each row breaks one condition: the start path must be / or /chat, the age below 120,000 ms, and
// the saved path not under /auth.
it.each([
  ["a link was opened", "/music", "/u/anna", 0],
  ["that was long ago", "/music", "/chat", 120_000],
  ["nobody was signed in", "/auth", "/chat", 0],
])("stays where it is when %s", (_why, from, to, afterMs) => {
  expect(reload(from, to, afterMs)).toBe(to);
});
