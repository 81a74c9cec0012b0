import { buildNumber, clientVersion } from "@/platform/config";
import { on } from "@/platform/events";
import { appLog } from "@/platform/log";
import { noteBadBundle, readPendingBundle, storePendingBundle, switchOtaBundle } from "./pending";

/** The start of a page while a record stands: what has become of that bundle, and whether it is its turn now. */
export async function startPendingBundle(): Promise<boolean> {
  const record = readPendingBundle();
  if (!record) return false;
  if (record.build === buildNumber) {
    // only what draws its first screen works; until then the record tells the next start which one it was
    on("velk:ready", () => {
      storePendingBundle(null);
      appLog.info(`ota: работает ${clientVersion}`);
    });
    return false;
  }
  if (!record.tried) return switchOtaBundle(record);
  noteBadBundle(record.version);
  storePendingBundle(null);
  appLog.warn(`ota: ${record.version} не запустился, остаёмся на ${clientVersion}`);
  return false;
}
