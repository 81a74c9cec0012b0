/*
 * Runs the position module against a fake phone: its stored values, its location plugin and its
 * answers to permission questions. The module is imported anew after the globals are stubbed, so
 * that no test inherits what another one left in it.
 */
import { afterEach, expect, test, vi } from "vitest";

afterEach(() => vi.unstubAllGlobals());

/**
 * `state` is what the phone says before anybody asks; a request then grants the coarse location
 * only.
 */
async function loadPhone(state: string) {
  // A new map for each load, like a freshly installed app.
  const stored = new Map<string, string>();
  const requestPermissions = vi.fn(async () => ({ location: "denied", coarseLocation: "granted" }));
  const checkPermissions = async () => ({ location: state });
  const getCurrentPosition = vi.fn(async () => ({ coords: { latitude: 1, longitude: 2 } }));
  vi.stubGlobal("localStorage", {
    getItem: (key: string) => stored.get(key) ?? null,
    setItem: (key: string, value: string) => stored.set(key, value),
  });
  vi.stubGlobal("CapacitorCustomPlatform", {
    name: "android",
    plugins: { Geolocation: { checkPermissions, requestPermissions, getCurrentPosition } },
  });
  vi.resetModules();
  return { geo: await import("./position"), requestPermissions, getCurrentPosition };
}

test("the phone apps ask once, and only who hasn't answered yet", async () => {
  const { geo, requestPermissions } = await loadPhone("prompt-with-rationale");
  await geo.askGeoOnFirstLaunch();
  await geo.askGeoOnFirstLaunch();
  expect(requestPermissions).toHaveBeenCalledOnce();
  // The storage is empty again, so it is the earlier refusal that prevents the question, not a
  // remembered launch.
  const answered = await loadPhone("denied");
  await answered.geo.askGeoOnFirstLaunch();
  expect(answered.requestPermissions).not.toHaveBeenCalled();
});

test("a coarse permission is enough; failures say what to do", async () => {
  const { geo, getCurrentPosition } = await loadPhone("denied");
  // The precise location stays denied throughout; an accuracy that the plugin leaves out becomes
  // null.
  expect(await geo.getPosition()).toEqual({ lat: 1, lng: 2, accuracy: null });
  // Fails the next call only. The plugin's message alone decides the kind of error.
  getCurrentPosition.mockRejectedValueOnce(new Error("Timeout expired"));
  await expect(geo.getPosition()).rejects.toMatchObject({ kind: "timeout" });
  getCurrentPosition.mockRejectedValueOnce(new Error("Location permission is missing"));
  await expect(geo.getPosition()).rejects.toMatchObject({ kind: "denied" });
  // Five decimals, filled up with zeros.
  expect(geo.formatCoords(55.7558, 37.6173)).toBe("55.75580, 37.61730");
});

test("an iPhone opens the app's own page of the system settings", async () => {
  const [open, openPage] = [vi.fn(), vi.fn(async () => {})];
  // The browser plugin is there on purpose, to show that it is passed over.
  vi.stubGlobal("CapacitorCustomPlatform", { name: "ios", plugins: { Browser: { open: openPage } } });
  vi.resetModules();
  const geo = await import("./position");
  // Replaced after the import: `open` must be looked up at the moment of the call.
  vi.stubGlobal("window", { open });
  geo.openAppSettings();
  // the browser plugin would fail on it without a word
  expect([open.mock.calls[0]?.[0], openPage.mock.calls]).toEqual(["app-settings:", []]);
});
