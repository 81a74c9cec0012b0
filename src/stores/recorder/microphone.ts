import { type MicSettings, on, raise } from "@/platform/events";
import { readStored, readStoredJson, writeStored } from "@/platform/storage";

const KEY = "velk:mic";
/** Written by older clients: "0" switched the noise suppression off. */
const OLD_KEY = "velk:call-noise-suppression";

const DEFAULTS: MicSettings = {
  noiseSuppression: true,
  echoCancellation: true,
  autoGainControl: true,
  deviceId: null,
};

/** How this device opens its microphone, for recordings and calls. */
export function getMicSettings(): MicSettings {
  if (readStored(KEY) === null) return { ...DEFAULTS, noiseSuppression: readStored(OLD_KEY) !== "0" };
  const stored = readStoredJson(KEY);
  return { ...DEFAULTS, ...(typeof stored === "object" && stored) };
}

export function saveMicSettings(patch: Partial<MicSettings>): MicSettings {
  const settings = { ...getMicSettings(), ...patch };
  writeStored(KEY, JSON.stringify(settings), "device");
  raise("velk:mic-settings", settings);
  return settings;
}

export const onMicSettings = (callback: (settings: MicSettings) => void): (() => void) =>
  on("velk:mic-settings", callback);

export function micConstraints(settings = getMicSettings()): MediaTrackConstraints {
  const { deviceId, echoCancellation, noiseSuppression, autoGainControl } = settings;
  return {
    echoCancellation,
    noiseSuppression,
    autoGainControl,
    // preferred, not required: it may be unplugged
    ...(deviceId && { deviceId: { ideal: deviceId } }),
  };
}

/** Changes whenever an open microphone must be opened anew. */
export function micSettingsKey(settings = getMicSettings()): string {
  const { noiseSuppression, echoCancellation, autoGainControl, deviceId } = settings;
  const switches = [noiseSuppression, echoCancellation, autoGainControl].map(Number).join("");
  return `${switches}:${deviceId ?? ""}`;
}
