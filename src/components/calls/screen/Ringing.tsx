import { useEffect } from "react";
import { isIos, isPhoneApp } from "@/platform/host";
import { playSound } from "@/stores/notify";
import { ownProfile } from "@/stores/profile";
import { playRingtoneLoop, resolveRingtoneUrl } from "@/stores/ringtones";

const VOLUME = 0.8;

async function ring(): Promise<() => void> {
  if (isPhoneApp()) {
    const stop = await playSound("/sounds/call.mp3", { volume: VOLUME, loop: true });
    return () => stop?.();
  }
  return playRingtoneLoop(await resolveRingtoneUrl(ownProfile.get()?.ringtone), VOLUME);
}

/** Heard as long as it is mounted. On iPhones the system rings. */
export function Ringing() {
  useEffect(() => {
    if (isIos()) return;
    let isOver = false;
    const starting = ring();
    // what begins too late ends at once
    void starting.then((stop) => isOver && stop());
    return () => {
      isOver = true;
      void starting.then((stop) => stop());
    };
  }, []);
  return null;
}
