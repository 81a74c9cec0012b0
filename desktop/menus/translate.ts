import { messageOf } from "@/platform/errors";
import type { HostWindow } from "../host";
import type { Shell } from "../shell";

/** Works in every program, so that one copies there and reads the translation here. */
export const TRANSLATE_SHORTCUT = "CommandOrControl+Shift+Y";

/** Gives what hands the copied text to the client's translator. */
export function prepareTranslator(shell: Shell): () => Promise<void> {
  const listening = new WeakSet<HostWindow>();
  let waiting: string | null = null;

  shell.onMainWindow((window) => {
    window.on("pageGone", () => listening.delete(window));
  });
  // the client listens once it has drawn itself, later than its page has loaded
  shell.hear("ota-ready", "main", (window) => {
    listening.add(window);
    if (waiting !== null) window.send("translate-clipboard", waiting);
    waiting = null;
  });

  return async function translateClipboard() {
    shell.focusMainWindow();
    const text = await shell.host.readClipboard().catch(() => "");
    const window = shell.mainWindow();
    if (window && listening.has(window)) window.send("translate-clipboard", text);
    else waiting = text;
  };
}

export function registerTranslateShortcut({ host, logLine }: Shell, translateClipboard: () => void): void {
  try {
    if (!host.registerShortcut(TRANSLATE_SHORTCUT, translateClipboard))
      logLine("shortcut busy", TRANSLATE_SHORTCUT);
  } catch (error) {
    logLine("shortcut failed", messageOf(error));
  }
}
