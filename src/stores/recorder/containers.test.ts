/*
 * Checks which container is chosen for a recording, which extension a type gives, and how
 * microphone settings are kept. Support checks and user agents are passed in as arguments, and a
 * map emptied before each test stands in for localStorage.
 */
import { beforeEach, expect, it, vi } from "vitest";
import { chooseContainer, extensionOf } from "./containers";

const CHROMIUM = "AppleWebKit/537.36 (KHTML, like Gecko) Chrome/140.0 Safari/537.36";
const SAFARI = "AppleWebKit/605.1.15 (KHTML, like Gecko) Version/18.0 Safari/605.1.15";
const all = () => true;
const onlyWebm = (type: string) => type.startsWith("audio/webm");

it.each([
  [CHROMIUM, all, "audio/webm;codecs=opus"],
  [SAFARI, all, "audio/mp4"],
  [SAFARI, onlyWebm, "audio/webm;codecs=opus"],
  [CHROMIUM, () => false, undefined],
])("records speech in what the browser plays best: %s", (userAgent, isSupported, type) => {
  expect(chooseContainer("audio", isSupported, userAgent)).toBe(type);
  expect(chooseContainer("video", all, userAgent)).toBe("video/mp4");
});

it("names the file by what came out", () => {
  expect(extensionOf("video", "video/mp4;codecs=vp9,opus")).toBe("mp4");
  expect(extensionOf("audio", "audio/mp4")).toBe("m4a");
  expect(extensionOf("audio", "audio/ogg;codecs=opus")).toBe("ogg");
  expect(extensionOf("video", "video/x-matroska")).toBe("webm");
});

const stored = new Map<string, string>();

beforeEach(() => {
  stored.clear();
  vi.stubGlobal("localStorage", {
    getItem: (key: string) => stored.get(key) ?? null,
    setItem: (key: string, text: string) => stored.set(key, text),
  });
});

it("opens the microphone as this device has set it", async () => {
  const { getMicSettings, micConstraints, micSettingsKey, saveMicSettings } = await import("./microphone");
  expect(micSettingsKey()).toBe("111:");
  // The old key counts while the new one is absent; saving merges it in, which is why the first
  // digit stays 0 in "010:usb".
  stored.set("velk:call-noise-suppression", "0");
  expect(micSettingsKey()).toBe("011:");
  saveMicSettings({ autoGainControl: false, deviceId: "usb" });
  expect(micSettingsKey()).toBe("010:usb");
  expect(micConstraints().deviceId).toEqual({ ideal: "usb" });
  // Broken JSON gives the defaults. The old "0" no longer matters, since the new key exists.
  stored.set("velk:mic", "{");
  expect(getMicSettings()).toMatchObject({ noiseSuppression: true, deviceId: null });
});
