/*
 * Wraps electron-updater's single `autoUpdater` as an `InstallerUpdater`. Its log lines and events
 * are turned into `InstallerEvent` values, and `emit` hands each to every callback added through
 * `onEvent`. Nothing is kept for later, so a callback must be added before the check whose events
 * it wants. Settings and feed are in place before the object is returned.
 */
import { writeFileSync } from "node:fs";
import { join } from "node:path";
import { app } from "electron";
import { autoUpdater } from "electron-updater";
import type { InstallerEvent, InstallerUpdater } from "../host";

/** `feed` stands in for the release's own, also in a run from the sources. */
export function createUpdater(feed: string | undefined): InstallerUpdater | null {
  if (!app.isPackaged && !feed) return null;
  const emit = (event: InstallerEvent) => {
    for (const act of listeners) act(event);
  };
  // `emit` reads this only when something is reported, by which time it is set. As a set it calls
  // a callback once even if it was added twice.
  const listeners = new Set<(event: InstallerEvent) => void>();
  const setFeed = (url: string) => autoUpdater.setFeedURL({ provider: "generic", url });

  // A found version is only reported; fetching it waits for `download`.
  autoUpdater.autoDownload = false;
  autoUpdater.autoInstallOnAppQuit = true;
  const says = (level: "info" | "warn" | "error") => (message?: unknown) =>
    emit({ kind: "says", level, message: String(message) });
  autoUpdater.logger = { info: says("info"), warn: says("warn"), error: says("error") };
  if (!app.isPackaged) {
    autoUpdater.forceDevUpdateConfig = true;
    // it looks there for its download folder, whatever the feed
    const settings = join(app.getPath("temp"), `velk-update-${process.pid}.yml`);
    writeFileSync(settings, "provider: generic\nupdaterCacheDirName: velk-updater\n");
    autoUpdater.updateConfigPath = settings;
  }
  // Without a feed the installed program keeps the one it was packaged with; `setFeed` can still
  // replace either later.
  if (feed) setFeed(feed);

  // The notes can also come as a list or be missing; both become "".
  autoUpdater.on("update-available", ({ version, releaseNotes }) =>
    emit({ kind: "available", version, notes: typeof releaseNotes === "string" ? releaseNotes : "" }),
  );
  autoUpdater.on("update-not-available", () => emit({ kind: "none" }));
  autoUpdater.on("download-progress", ({ percent }) => emit({ kind: "progress", percent }));
  autoUpdater.on("update-downloaded", ({ version }) => emit({ kind: "downloaded", version }));
  autoUpdater.on("error", ({ message }) => emit({ kind: "error", message }));

  return {
    async check() {
      const found = await autoUpdater.checkForUpdates();
      // A check that gives null is passed on as null, and a failed one rejects for the caller.
      return found && { version: found.updateInfo.version };
    },
    download: async () => void (await autoUpdater.downloadUpdate()),
    // not silent, and the program starts again afterwards
    quitAndInstall: () => autoUpdater.quitAndInstall(false, true),
    setFeed,
    onEvent: (act) => void listeners.add(act),
  };
}
