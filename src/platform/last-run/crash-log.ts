import { appLogCount, formatAppLog } from "@/platform/log";
import { readStored, writeStored } from "@/platform/storage";

/** The desktop shell attaches this entry to its own reports as well. */
const LOG_KEY = "velk:crashlog";
const LINES = 300;

let savedCount = -1;

export const readCrashLog = (): string => readStored(LOG_KEY) ?? "";

/** Keeps the log's end where the next start finds it; skipped when nothing was logged since, unless forced. */
export function saveCrashLog(isForced = false): void {
  const count = appLogCount();
  if (!isForced && count === savedCount) return;
  savedCount = count;
  writeStored(LOG_KEY, formatAppLog(LINES), "device");
}
