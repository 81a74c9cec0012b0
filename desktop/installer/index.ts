/**
 * New versions of the installed program: by its own updater where that works, else by an installer that the client
 * names and the system opens.
 */
import { messageOf } from "@/platform/errors";
import type { InstallUpdateResult, UpdateCheckResult, UpdateDownloadResult } from "@/platform/host";
import type { Shell } from "../shell";
import { installDeb } from "./deb";
import { downloadInstaller } from "./download";
import { installKind, updaterSupported } from "./kind";
import { followUpdater } from "./updater";

/**
 * One hour, 3,600,000 ms.
 */
const CHECK_MS = 60 * 60_000;

/**
 * Registers the answers for the main window first and starts the hourly check last, so pages get a
 * reply even where no updater works.
 */
export function setUpInstaller(shell: Shell): void {
  const { host, logLine } = shell;
  // With `VELK_UPDATE_URL` set, a run from the sources can have an updater too.
  const updaterEnabled = host.isPackaged || Boolean(process.env.VELK_UPDATE_URL);
  const updater = updaterEnabled && host.updater ? followUpdater(shell, host.updater) : null;

  const check = (): Promise<UpdateCheckResult> | UpdateCheckResult => {
    if (!updater) return { ok: false, reason: "dev" };
    // An updater may exist for a kind of install that it can't replace; the kind then goes back as
    // the reason.
    return updaterSupported(host) ? updater.check() : { ok: false, reason: installKind(host) };
  };

  const install = async (address: unknown, name: unknown): Promise<InstallUpdateResult> => {
    let file: string;
    try {
      // Values from the page are made strings first. A missing name becomes "", for which
      // `downloadInstaller` picks its own.
      file = await downloadInstaller(shell, String(address), String(name ?? ""));
    } catch (error) {
      // No `file` here, since a failed download removes its folder.
      return { ok: false, error: messageOf(error) };
    }
    if (host.platform === "linux" && /\.deb$/i.test(file)) return installDeb(shell, file);
    // Gives "" on success, so an empty text means that the system took the file.
    const error = await host.openFile(file);
    if (!error) return { ok: true };
    logLine("openPath failed", error);
    return { ok: false, error, file };
  };

  shell.answer("install-kind", "main", () => installKind(host));
  shell.answer("install-update", "main", (_window, address, name) => install(address, name));
  shell.answer("update-check", "main", check);
  shell.answer("update-download", "main", (): Promise<UpdateDownloadResult> | UpdateDownloadResult =>
    updater ? updater.download() : { ok: false, error: "dev" },
  );
  shell.hear("update-apply", "main", () => updater?.install());

  if (!updater || !updaterSupported(host)) return;
  // The first of these checks comes after a full hour, not at the start.
  const hourly = setInterval(updater.checkQuietly, CHECK_MS);
  host.onWillQuit(() => clearInterval(hourly));
}
