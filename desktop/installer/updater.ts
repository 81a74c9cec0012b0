/** Passes the state of the program's own updater on to the client, and switches to the mirror when the feed fails. */
import { messageOf } from "@/platform/errors";
import type { UpdateCheckResult, UpdateDownloadResult, UpdateState } from "@/platform/host";
import type { InstallerEvent, InstallerUpdater } from "../host";
import type { Shell } from "../shell";
import { installerFolders } from "./download";

/** A version that is being downloaded or waits for the next start: later checks must not offer it again. */
type Held = Extract<UpdateState, { state: "downloading" | "downloaded" }> & { version: string };

export function followUpdater(shell: Shell, updater: InstallerUpdater) {
  const { logLine } = shell;
  /** A feed named by VELK_UPDATE_URL has no mirror. */
  let canMoveFeed = !process.env.VELK_UPDATE_URL;
  let held: Held | null = null;
  /** The newest version that a check found. */
  let found = "";
  /**
   * Requests under way. Error events are ignored meanwhile: the request reports the failure itself, once the mirror has
   * failed too.
   */
  let requests = 0;

  const push = (state: UpdateState) => shell.tellClient("update-state", state);
  const fail = (error: unknown) => push({ state: "error", message: messageOf(error) });

  const onEvent = (event: InstallerEvent) => {
    switch (event.kind) {
      case "says":
        return logLine(event.level === "info" ? "updater" : `updater ${event.level}`, event.message);
      case "available":
        found = event.version;
        if (held?.state === "downloading") held.version = found;
        if (held && held.version !== found) held = null;
        return push(held ?? { state: "available", version: found, notes: event.notes });
      case "none":
        return push(held ?? { state: "none" });
      case "progress":
        held = { state: "downloading", version: found, percent: Math.round(event.percent) || 0 };
        return push(held);
      case "downloaded":
        held = { state: "downloaded", version: event.version };
        return push(held);
      case "error":
        // if the installation has failed, the program goes on, and closing must hide the window again
        shell.isQuitting = false;
        if (requests === 0) fail(event.message);
    }
  };

  /** Both feeds hold the same files; once moved, it stays with the mirror. */
  const switchFeedToMirror = (): boolean => {
    if (!canMoveFeed) return false;
    canMoveFeed = false;
    logLine("updater feed → mirror");
    updater.setFeed(installerFolders(shell).mirror);
    return true;
  };

  /** Runs `act`, and once more at the mirror. */
  const ask = async <T>(act: () => Promise<T>, again = act): Promise<T> => {
    requests += 1;
    try {
      return await act().catch((error) => {
        if (!switchFeedToMirror()) throw error;
        return again();
      });
    } finally {
      requests -= 1;
    }
  };

  updater.onEvent(onEvent);

  return {
    async check(): Promise<UpdateCheckResult> {
      if (held?.state === "downloading") {
        push(held);
        return { ok: true, version: held.version };
      }
      try {
        const newest = await ask(() => updater.check());
        return { ok: true, version: newest?.version ?? null };
      } catch (error) {
        if (held) {
          push(held);
          return { ok: true, version: held.version };
        }
        fail(error);
        return { ok: false, error: messageOf(error) };
      }
    },

    /** A check in the background: nobody waits for its answer. */
    async checkQuietly(): Promise<void> {
      if (held?.state === "downloading") return;
      requests += 1;
      await updater.check().catch((error) => !held && fail(error));
      requests -= 1;
    },

    async download(): Promise<UpdateDownloadResult> {
      held = { state: "downloading", version: found, percent: 0 };
      const download = () => updater.download();
      try {
        await ask(download, () => updater.check().then(download));
        return { ok: true };
      } catch (error) {
        held = null;
        fail(error);
        return { ok: false, error: messageOf(error) };
      }
    },

    install(): void {
      // the updater may close the windows before the program is told to quit
      shell.isQuitting = true;
      setImmediate(() => {
        try {
          updater.quitAndInstall();
        } catch (error) {
          shell.isQuitting = false;
          logLine("quitAndInstall failed", messageOf(error));
          fail(error);
        }
      });
    },
  };
}
