export { openBugReportDialog } from "./dialog";
export { startCrashGuard } from "./guard";
export { installBugReportHotkey } from "./hotkey";
export { type BugReportOptions, describeClient, submitBugReport } from "./report";
