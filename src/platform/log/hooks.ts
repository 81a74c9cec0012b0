/*
 * Connects page-wide events and two console methods to `appLog`. A wrapped console method logs its
 * arguments as one line, then passes them on unchanged, so the console prints as before.
 */
import { appLog } from "./appLog";
import { describeLogValue } from "./describe";

let installed = false;

function teeConsole(method: "warn" | "error"): void {
  // Taken before the method is replaced; looked up later, it would be the wrapper calling itself.
  const print = console[method].bind(console);
  console[method] = (...parts: unknown[]) => {
    appLog[method](parts.map(describeLogValue).join(" "));
    print(...parts);
  };
}

/** Lets the log also hold what the host reports: console warnings, uncaught failures, visibility, network. */
export function installAppLogHooks(): void {
  // A second run would wrap the wrappers and log each warning twice.
  if (installed) return;
  installed = true;
  appLog.info(`start ${navigator.userAgent}`);
  teeConsole("warn");
  teeConsole("error");
  window.addEventListener("error", ({ message, filename, lineno, colno }) => {
    appLog.error(`uncaught ${message} @ ${filename}:${lineno}:${colno}`);
  });
  window.addEventListener("unhandledrejection", ({ reason }) => {
    appLog.error(`unhandled ${describeLogValue(reason)}`);
  });
  document.addEventListener("visibilitychange", () => appLog.info(`visibility ${document.visibilityState}`));
  window.addEventListener("online", () => appLog.info("network online"));
  window.addEventListener("offline", () => appLog.warn("network offline"));
}
