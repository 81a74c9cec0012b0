/*
 * Checks how an installation describes itself: its name and platform from the user agent and the
 * host, and an id that is kept in storage. Globals are stubbed first and the module is imported
 * afterwards, anew for each case. A map stands in for `localStorage` and is emptied before each
 * test, so no id carries over.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { DESKTOP_AGENT_TOKEN } from "@/platform/host";
import "@/platform/host"; // the phone platform keeps for good what it sees at its first import: no phone

const CHROME = "(KHTML, like Gecko) Chrome/126.0.0.0 Safari/537.36";
const ANDROID = "Mozilla/5.0 (Linux; Android 14;";
const WINDOWS = "Mozilla/5.0 (Windows NT 10.0; Win64; x64) AppleWebKit/537.36";
const MAC = "Mozilla/5.0 (Macintosh; Intel Mac OS X 10_15_7) AppleWebKit/537.36";

/** The host is decided when the modules load. */
async function loadDevice(agent: string, host?: "ios" | "android") {
  vi.stubGlobal("navigator", { userAgent: agent });
  vi.stubGlobal("CapacitorCustomPlatform", host && { name: host, plugins: {} });
  // Without this the import would return the modules already loaded, still holding the host of the
  // previous case.
  vi.resetModules();
  return import("./index");
}

const storage = new Map<string, string>();

beforeEach(() => {
  storage.clear();
  vi.stubGlobal("localStorage", {
    getItem: (key: string) => storage.get(key) ?? null,
    setItem: (key: string, value: string) => storage.set(key, value),
  });
});
afterEach(() => vi.unstubAllGlobals());

describe("the device's name", () => {
  // The columns are the stubbed host, the expected platform, the agent and the name. The Pixel
  // agent has no "Build/", so its model is what stands before the bracket; the next agent has no
  // model at all. The desktop token is in capitals because its case must not matter, and Edge also
  // names Chrome, so the order of the browser table decides.
  it.each([
    ["android", "android", `${ANDROID} SM-S918B Build/UP1A.231005; wv) ${CHROME}`, "Android · SM-S918B"],
    ["android", "android", `${ANDROID} Pixel 8 Pro) ${CHROME}`, "Android · Pixel 8 Pro"],
    ["android", "android", "Mozilla/5.0 (Linux; Android 14)", "Android"],
    ["ios", "ios", "Mozilla/5.0 (iPad; CPU OS 17_5 like Mac OS X)", "iPad"],
    ["ios", "ios", "Mozilla/5.0 (iPhone; CPU iPhone OS 17_5 like Mac OS X)", "iPhone"],
    [
      undefined,
      "desktop",
      `${WINDOWS} ${CHROME} ${DESKTOP_AGENT_TOKEN.toUpperCase()}/1.0`,
      "Windows · приложение",
    ],
    [undefined, "web", `${MAC} ${CHROME} Edg/126.0.0.0`, "Mac · Edge"],
    [undefined, "web", `${MAC} ${CHROME}`, "Mac · Chrome"],
    [undefined, "web", "Lynx/2.9", "Компьютер · браузер"],
  ] as const)("on %s (%s): %s → %s", async (host, platform, agent, name) => {
    const { deviceInfo, canEnableAdult } = await loadDevice(agent, host);
    expect(deviceInfo()).toMatchObject({ device_name: name, platform });
    expect(canEnableAdult()).toBe(host !== "ios");
  });
});

describe("the device's id", () => {
  it("stays the same once made", async () => {
    const { deviceId } = await loadDevice(CHROME);
    const id = deviceId();
    expect(id).toMatch(/^[\da-f-]{36}$/);
    expect(deviceId()).toBe(id);
    expect(storage.get("velk:device-id")).toBe(id);
  });

  it("is made on pages without a secure context, and shared where nothing can be stored", async () => {
    const { deviceId } = await loadDevice(CHROME);
    // Leaves out `randomUUID`, so the id is made from 16 random bytes. Each is 10, written as
    // "0a": without the padding the id would be shorter than 32 digits.
    vi.stubGlobal("crypto", { getRandomValues: (bytes: Uint8Array) => bytes.fill(10) });
    expect(deviceId()).toBe("0a".repeat(16));
    // Reading from a missing storage throws, and the fixed id is returned instead of the one made
    // a line earlier: nothing is remembered outside the storage.
    vi.stubGlobal("localStorage", undefined);
    expect(deviceId()).toBe("nostorage-device");
  });
});
