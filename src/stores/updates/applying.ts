import { buildNumber } from "@/platform/config";
import { desktopBridge } from "@/platform/host";
import { appLog } from "@/platform/log";
import { otaUpdaterAvailable, readPendingBundle, saveOtaRoute, switchOtaBundle } from "@/platform/ota";
import { readNativeBuild, runsBuiltin } from "./phone-bundles";

/** Whether a newer client waits on this device. */
export async function isOtaPending(): Promise<boolean> {
  const { otaApply, otaInfo } = desktopBridge() ?? {};
  if (otaApply && otaInfo) {
    const shell = await otaInfo().catch(() => null);
    return shell?.pending === true;
  }
  const record = otaUpdaterAvailable() ? readPendingBundle() : null;
  return record !== null && !record.tried && record.build !== buildNumber;
}

/**
 * Switches to the waiting client at once: the page reloads, and shows the same screen again. False when none waits or
 * the switch failed.
 */
export async function applyOtaNow(reason: string): Promise<boolean> {
  if (!(await isOtaPending())) return false;
  appLog.info(`ota: применяю на лету (${reason})`);
  saveOtaRoute();
  const { otaApply } = desktopBridge() ?? {};
  if (otaApply) return otaApply().catch(() => false);
  const record = readPendingBundle();
  return record !== null && switchOtaBundle(record);
}

interface BundleInfo {
  /** The running client was downloaded, and didn't come with the app. */
  ota: boolean;
  /** Build of the app around it. */
  native: string;
}

/** Which client runs here; null in a browser, and when the host doesn't say. */
export async function getBundleInfo(): Promise<BundleInfo | null> {
  const { otaInfo } = desktopBridge() ?? {};
  try {
    if (otaInfo) {
      const shell = await otaInfo();
      return shell && { ota: shell.ota, native: String(shell.builtinBuild) };
    }
    if (!otaUpdaterAvailable()) return null;
    return { ota: !(await runsBuiltin()), native: String(await readNativeBuild()) };
  } catch {
    return null;
  }
}
