// Placeholder until the crash guard is built: the door's names and types stand.
export const startCrashGuard = (): void => {};
export const setCrashBusy = (_what: string): void => {};
export const clearCrashBusy = (): void => {};
export interface BugReportOptions {
  title?: string;
  hint?: string;
  cancel?: string;
  log?: string;
  note?: string;
  meta?: Record<string, unknown>;
}
export const openBugReportDialog = (_options?: BugReportOptions): void => {};
export const installBugReportHotkey = (): void => {};
