/*
 * Runs the watcher on fake time in a stubbed page and counts how often it has the shell switch
 * clients. `watch` loads the modules afresh and starts the watcher; the tests then move the clock,
 * the visibility or the path. The stubs are objects that the tests keep changing, so the watcher
 * sees each change at once.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";

const MINUTE_MS = 60_000;

/** As often as the shell was told to put the waiting client in place. */
let applied: number;
let document: EventTarget & { visibilityState: string; querySelectorAll: () => object[] };
let location: { pathname: string; search: string };
let storage: Map<string, string>;

/** A desktop shell with a newer client, and a page that nobody touches. */
async function watch() {
  vi.resetModules();
  vi.stubGlobal("desktopBridge", {
    otaInfo: async () => ({ pending: true }),
    otaApply: async () => {
      applied++;
      return true;
    },
  });
  const { watchOtaApply } = await import("./watching");
  watchOtaApply();
  // Imported after the same reset as the watcher, so `markBusy` and `addBackAction` change the
  // very state that it reads.
  return { ...(await import("@/platform/log")), ...(await import("@/platform/viewport")) };
}

async function hide(ms: number) {
  // Set before the event, because the listener reads the state and not the event.
  document.visibilityState = "hidden";
  document.dispatchEvent(new Event("visibilitychange"));
  await vi.advanceTimersByTimeAsync(ms);
  document.visibilityState = "visible";
  document.dispatchEvent(new Event("visibilitychange"));
  // Moves no time, but lets the promises run that `tryToApply` awaits before it applies anything.
  await vi.advanceTimersByTimeAsync(0);
}

beforeEach(() => {
  // Comes before the import, as the watcher notes the time of the last input when it starts.
  vi.useFakeTimers();
  applied = 0;
  storage = new Map();
  location = { pathname: "/chat", search: "" };
  const page = { visibilityState: "visible", documentElement: {}, getElementById: () => null };
  document = Object.assign(new EventTarget(), { ...page, querySelectorAll: (): object[] => [] });
  vi.stubGlobal("window", new EventTarget());
  vi.stubGlobal("document", document);
  vi.stubGlobal("location", location);
  vi.stubGlobal("HTMLInputElement", class {});
  vi.stubGlobal("navigator", { userAgent: "", language: "ru" });
  vi.stubGlobal("localStorage", {
    getItem: (key: string) => storage.get(key) ?? null,
    setItem: (key: string, value: string) => storage.set(key, value),
    removeItem: (key: string) => storage.delete(key),
  });
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

it("puts a newer client in place when nobody has touched this one for long, and not again the same day", async () => {
  const { formatAppLog } = await watch();
  // The touch at minute 9 starts the ten idle minutes anew: nothing by minute 18, applied by
  // minute 20.
  await vi.advanceTimersByTimeAsync(9 * MINUTE_MS);
  window.dispatchEvent(new Event("pointerdown"));
  await vi.advanceTimersByTimeAsync(9 * MINUTE_MS);
  expect(applied).toBe(0);
  await vi.advanceTimersByTimeAsync(2 * MINUTE_MS);
  expect(applied).toBe(1);
  expect(storage.get("velk:ota-restore")).toContain('"/chat"');
  // Still within the twelve hours: each minute's look is refused, yet logged once, thanks to
  // `toldOf`. The hour after it passes the limit.
  await vi.advanceTimersByTimeAsync(11 * 60 * MINUTE_MS);
  expect([applied, formatAppLog().match(/дождётся запуска \(простой\)/g)?.length]).toEqual([1, 1]);
  await vi.advanceTimersByTimeAsync(60 * MINUTE_MS);
  expect(applied).toBe(2);
});

it("takes a page that is hidden for a while, or comes back after long", async () => {
  await watch();
  // One second short of `HIDDEN_MS`, and coming back stops the timer.
  await hide(19_000);
  expect(applied).toBe(0);
  // Not a calm screen, so both the timer at 20 seconds and the return after more than three
  // minutes are refused.
  location.pathname = "/profile/edit";
  await hide(4 * MINUTE_MS - 1);
  expect(applied).toBe(0);
  location.pathname = "/wall";
  await hide(20_000);
  expect(applied).toBe(1);
});

// Each row breaks another condition of `isSafeToApplyOta`; thirty minutes would otherwise be idle
// long enough three times over.
it.each<[string, (client: Awaited<ReturnType<typeof watch>>) => void]>([
  ["a call", ({ markBusy }) => markBusy("call", true)],
  ["an open dialog", ({ addBackAction }) => addBackAction(() => {})],
  ["a code that is awaited", () => void (location.pathname = "/auth")],
  ["a film", () => void (document.querySelectorAll = () => [{ paused: false, muted: false, volume: 1 }])],
])("waits for %s", async (_, begin) => {
  begin(await watch());
  await vi.advanceTimersByTimeAsync(30 * MINUTE_MS);
  expect(applied).toBe(0);
});
