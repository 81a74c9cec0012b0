import { after } from "@/platform/cleanup";
import { messageOf } from "@/platform/errors";
import { phonePlugin } from "@/platform/host";
import { appLog } from "@/platform/log";
import { readStoredJson, writeStored } from "@/platform/storage";
import { PENDING_KEY } from "./pending-key";

/** The client that this phone is to run next. */
interface OtaPendingRecord {
  /** The updater's name of the bundle; "builtin" for the one that came with the app. */
  id: string;
  /** The manifest's label. */
  version: string;
  build: number;
  /** The phone was told to switch to it. */
  tried: boolean;
}

const BAD_KEY = "velk:ota-bad";
const MOST_BAD = 10;
const SWITCH_LIMIT_MS = 5000;
/* not shown: for the log */
const REASONS = { notStored: "запись не сохранилась", noReload: "нет перезагрузки за 5 с" };

export function readPendingBundle(): OtaPendingRecord | null {
  const record = readStoredJson(PENDING_KEY) as Partial<OtaPendingRecord> | null | undefined;
  const isWhole = typeof record?.id === "string" && typeof record.version === "string";
  return isWhole && typeof record.build === "number" ? (record as OtaPendingRecord) : null;
}

export const storePendingBundle = (record: OtaPendingRecord | null): void =>
  writeStored(PENDING_KEY, record && JSON.stringify(record), "device");

/** Labels of bundles that didn't start here, oldest first. */
function readBadBundles(): string[] {
  const stored = readStoredJson(BAD_KEY);
  return Array.isArray(stored) ? stored.map(String) : [];
}

export const isBadBundle = (version: string): boolean => readBadBundles().includes(version);

export function noteBadBundle(version: string): void {
  const bad = [...readBadBundles().filter((other) => other !== version), version];
  writeStored(BAD_KEY, JSON.stringify(bad.slice(-MOST_BAD)), "device");
}

/** Loads the page from another bundle; true when the phone took the request in time. */
export async function switchOtaBundle(record: OtaPendingRecord): Promise<boolean> {
  const { id, version } = record;
  let stopWaiting = () => {};
  try {
    storePendingBundle({ ...record, tried: true });
    // without the record, as on a full disk, a bundle that doesn't start would be tried again for ever
    if (!readPendingBundle()?.tried) throw new Error(REASONS.notStored);
    const updater = phonePlugin("CapacitorUpdater");
    const limit = new Promise<never>((_, reject) => {
      stopWaiting = after(SWITCH_LIMIT_MS, () => reject(new Error(REASONS.noReload)));
    });
    await Promise.race([id === "builtin" ? updater?.reset() : updater?.set({ id }), limit]);
    return true;
  } catch (error) {
    storePendingBundle(null);
    appLog.warn(`ota: не переключился на ${version}: ${messageOf(error)}`);
    return false;
  } finally {
    stopWaiting();
  }
}
