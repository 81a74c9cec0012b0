import { useCallback, useEffect, useState } from "react";
import { listen } from "@/platform/cleanup";
import { translate } from "@/platform/i18n";

export interface Microphone {
  id: string;
  label: string;
}

interface Microphones {
  /** null while they load, and where nobody can tell. */
  list: readonly Microphone[] | null;
  /** Browsers hide the names until the page may use a microphone. */
  isNameless: boolean;
}

/** Other names for the system's own choice. */
const PSEUDO_DEVICES = ["default", "communications"];

function listMicrophones(devices: readonly MediaDeviceInfo[]): Microphones {
  const inputs = devices.filter(
    ({ kind, deviceId }) => kind === "audioinput" && !PSEUDO_DEVICES.includes(deviceId),
  );
  const list = inputs.map(({ deviceId, label }, at) => ({
    id: deviceId,
    label: label || translate("Микрофон {n}", { n: at + 1 }),
  }));
  const isNameless = inputs.some(({ label }) => !label);
  // before access there may be one without an id: it says nothing about what is plugged in
  return list.some(({ id }) => !id) ? { list: null, isNameless } : { list, isNameless };
}

/** The plugged-in microphones, kept up to date. `reload` is for after the access was given, which fires no event. */
export function useMicrophones(): [microphones: Microphones, reload: () => void] {
  const [microphones, setMicrophones] = useState<Microphones>({ list: null, isNameless: false });
  const reload = useCallback(() => {
    navigator.mediaDevices?.enumerateDevices().then(
      (devices) => setMicrophones(listMicrophones(devices)),
      () => {}, // nobody knows what is plugged in: nothing is called unplugged
    );
  }, []);
  useEffect(() => {
    reload();
    const { mediaDevices } = navigator;
    return mediaDevices && listen(mediaDevices, "devicechange", reload);
  }, [reload]);
  return [microphones, reload];
}
