import { useEffect } from "react";
import { on } from "@/platform/events";
import { isIos, isPhoneApp } from "@/platform/host";
import { playSound } from "@/stores/notify";
import { ownProfile } from "@/stores/profile";
import { playRingtoneLoop, resolveRingtoneUrl } from "@/stores/ringtones";

const VOLUME = 0.8;

/** Heard as long as it is mounted and nobody has answered. On iPhones the system rings. */
export function Ringing() {
  useEffect(() => {
    if (isIos()) return;
    let isOver = false;
    let stop = () => {};
    const ring = async () => {
      if (isPhoneApp()) {
        stop = await playSound("/sounds/call.mp3", { volume: VOLUME, loop: true });
        if (isOver) stop();
        return;
      }
      const url = await resolveRingtoneUrl(ownProfile.get()?.ringtone);
      if (!isOver) stop = playRingtoneLoop(url, VOLUME);
    };
    const end = () => {
      isOver = true;
      stop();
    };
    void ring();
    // ends with the press on "answer": the ring would go on while the user is asked for the microphone
    const stopListening = on("velk:call-taken", end);
    return () => {
      stopListening();
      end();
    };
  }, []);
  return null;
}
