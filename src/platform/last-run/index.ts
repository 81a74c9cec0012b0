/** What a run leaves in storage for the next one, which may have to tell of a crash. */
export { type BusyMarker, clearCrashBusy, setCrashBusy, takeLastBusy } from "./busy";
export { readCrashLog, saveCrashLog } from "./crash-log";
export { actForEndedPage, holdPageLock, isPageAlive, pageId, whenPageEnds } from "./page-lock";
