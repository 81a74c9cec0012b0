import { listen } from "@/platform/cleanup";
import { phonePlugin } from "@/platform/host";

const keepAwakeReasons = new Set<string>();
let lock: WakeLockSentinel | null = null;
let isRequesting = false;
let stopWatching: (() => void) | null = null;

async function requestLock(): Promise<void> {
  // one request at a time: of two locks only one would be released later
  if (lock || isRequesting || !navigator.wakeLock) return;
  isRequesting = true;
  try {
    const arrived = await navigator.wakeLock.request("screen");
    if (keepAwakeReasons.size === 0) {
      await arrived.release();
      return;
    }
    lock = arrived;
    arrived.addEventListener("release", () => {
      if (lock === arrived) lock = null;
    });
  } catch {
    // refused (hidden page, low battery): the screen may sleep
  } finally {
    isRequesting = false;
  }
}

function keepScreenOn(): void {
  void requestLock();
  // the platform drops the lock while the page is hidden
  stopWatching = listen(document, "visibilitychange", () => {
    if (document.visibilityState === "visible") void requestLock();
  });
}

function letScreenSleep(): void {
  stopWatching?.();
  stopWatching = null;
  const held = lock;
  lock = null;
  held?.release().catch(() => {});
}

/** Keeps the screen on while at least one reason asks for it. */
export function setKeepAwake(reason: string, on: boolean): void {
  const wasOn = keepAwakeReasons.size > 0;
  if (on) keepAwakeReasons.add(reason);
  else keepAwakeReasons.delete(reason);
  const isOn = keepAwakeReasons.size > 0;
  if (isOn === wasOn) return;
  const plugin = phonePlugin("ScreenAwake");
  if (plugin) void plugin.keep({ on: isOn }).catch(() => {});
  else if (typeof document === "undefined") return;
  else if (isOn) keepScreenOn();
  else letScreenSleep();
}
