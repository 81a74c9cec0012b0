import { readStored, readStoredJson, writeStored } from "@/platform/storage";
import { saveCrashLog } from "./crash-log";
import { isPageAlive, pageId } from "./page-lock";

const BUSY_KEY = "velk:busy";

export interface BusyMarker {
  /** In Russian, for the developers who read the report. */
  what: string;
  /** ms since the epoch. */
  t: number;
  page?: string;
}

/** Says what risky work begins (it may take the whole page with it), so that a crash report can name it. */
export function setCrashBusy(what: string): void {
  saveCrashLog(true);
  writeStored(BUSY_KEY, JSON.stringify({ what, t: Date.now(), page: pageId } satisfies BusyMarker), "device");
}

export function clearCrashBusy(): void {
  writeStored(BUSY_KEY, null);
}

/** What the dead run was doing, given once; a marker of another tab that still runs stays where it is. */
export async function takeLastBusy(): Promise<BusyMarker | null> {
  const text = readStored(BUSY_KEY);
  const marker = readStoredJson(BUSY_KEY) as BusyMarker | null | undefined;
  if (typeof marker?.what !== "string") return null;
  if (await isPageAlive(marker.page)) return null;
  if (readStored(BUSY_KEY) === text) clearCrashBusy(); // else this run is busy by now
  return marker;
}
