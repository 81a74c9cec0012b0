/** Newer clients that come over the air: what the start has to do for them, and the screen that stays open. */
import { on } from "@/platform/events";
import { desktopBridge, phonePlugin } from "@/platform/host";
import { readStored } from "@/platform/storage";
import { PENDING_KEY } from "./pending-key";

export { type OtaManifest, readOtaManifest } from "./manifest";
export { isBadBundle, readPendingBundle, storePendingBundle, switchOtaBundle } from "./pending";
export { restoreOtaRoute, saveOtaRoute, setOtaRouteState } from "./route";

/** Whether this is a phone app that can switch to a newer client. */
export const otaUpdaterAvailable = (): boolean => phonePlugin("CapacitorUpdater") !== undefined;

/** The first step of the start. True when a newer client is being put in place and the page is about to reload. */
export async function bootOta(): Promise<boolean> {
  const updater = phonePlugin("CapacitorUpdater");
  // the host goes back to the client before this one unless this one reports that it works
  on("velk:ready", () => {
    desktopBridge()?.otaReady?.();
    void updater?.notifyAppReady().catch(() => {});
  });
  if (!updater || readStored(PENDING_KEY) === null) return false;
  return (await import("./starting")).startPendingBundle();
}
