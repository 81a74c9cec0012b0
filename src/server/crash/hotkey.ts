import { listen } from "@/platform/cleanup";
import { desktopBridge, hostPlatform } from "@/platform/host";
import { openBugReportDialog } from "./dialog";

declare global {
  interface Window {
    /** The desktop shell's report menu calls it; without an answer it takes the page for dead. */
    __velkReport?: () => void;
  }
}

/** Ctrl or Cmd + Shift + B sends the log from anywhere; phones have no such keys. */
export function installBugReportHotkey(): void {
  if (hostPlatform() !== "web" && !desktopBridge()) return;
  window.__velkReport = () => openBugReportDialog();
  const onKey = (event: KeyboardEvent) => {
    // the key's place, not its letter: other layouts have another one there
    if (event.code !== "KeyB" || !event.shiftKey || !(event.ctrlKey || event.metaKey)) return;
    event.preventDefault(); // browsers use the same keys for their bookmarks
    event.stopImmediatePropagation();
    if (!event.repeat) openBugReportDialog();
  };
  listen(window, "keydown", onKey, { capture: true });
}
