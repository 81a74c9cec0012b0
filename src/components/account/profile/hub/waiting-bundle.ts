import { useEffect, useState } from "react";
import { Cleanup, every } from "@/platform/cleanup";
import { on } from "@/platform/events";
import { createStore, useStore } from "@/platform/store";
import { applyOtaNow, checkOtaUpdate, getBundleInfo, isOtaPending } from "@/stores/updates";

const LOOK_EVERY_MS = 60_000;

/** A newer client is on this device and can be started. Shared by the footer and the test channel's switch. */
const isWaiting = createStore(false);

export const lookForWaitingBundle = async (): Promise<void> => isWaiting.set(await isOtaPending());

interface Bundle {
  isWaiting: boolean;
  isApplying: boolean;
  /** The running one came over the air. */
  isFromAir: boolean;
  apply(): Promise<void>;
}

/** The client that runs here and the one that waits, while the screen is open. */
export function useWaitingBundle(): Bundle {
  const [isFromAir, setFromAir] = useState(false);
  const [isApplying, setApplying] = useState(false);
  useEffect(() => {
    const look = () => void lookForWaitingBundle();
    look();
    void checkOtaUpdate(true).then(look);
    void getBundleInfo().then((bundle) => setFromAir(bundle?.ota === true));
    const cleanup = new Cleanup();
    cleanup.add(on("velk:ota-pending", look));
    cleanup.add(every(LOOK_EVERY_MS, look));
    return () => cleanup.run();
  }, []);
  const apply = async () => {
    setApplying(true);
    // when it works, the page reloads and nothing below matters
    if (await applyOtaNow("кнопка")) return; // not shown: for the log
    setApplying(false);
    // a client that failed to start is forgotten: this finds the downloaded one again
    await checkOtaUpdate(true);
    await lookForWaitingBundle();
  };
  return { isWaiting: useStore(isWaiting), isApplying, isFromAir, apply };
}
