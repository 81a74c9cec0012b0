/*
 * Ties page channels to the shell: what the page awaits through `get` is registered with `answer`,
 * what it sends through `say` with `hear`. A channel's name and kind must therefore match the
 * bridge's.
 */
import { saveFile, saveTexts } from "../save-file";
import type { Shell } from "../shell";
import { openOutside } from "../window-rules";

/** The channels that belong to no module of their own. */
export function answerBridge(shell: Shell): void {
  shell.answer("save-file", "main", (window, address, name) => saveFile(shell, window, address, name));
  shell.host.nameDownloads(() => saveTexts(shell));
  shell.hear("open-external", "main", (_window, address) => openOutside(shell, address));
  shell.answer("app-version", "main", () => shell.host.version);
  shell.hear("minimize-window", "main", (window) => window.minimize());
  shell.hear("close-window", "main", (window) => window.close());
}
