import { existsSync } from "node:fs";
import { join, resolve } from "node:path";
import type { OtaInfo } from "@/platform/host";
import type { Shell } from "../shell";
import { BundleFolder, readBuiltin } from "./disk";
import { extractInto, fetchArchive, fetchManifest, folderNameOf } from "./download";
import { countDrawn, SILENT } from "./probe";
import { type BundleEvent, freshState, nextState, type OtaBundleRef, type Step } from "./state";

/**
 * Which client the shell serves: the installer's, or a newer one that came since. A new one is on trial until it has
 * drawn itself; one that doesn't gives way to its forerunner and is never fetched again.
 */
interface Bundles {
  /** Settles what is served. Before the first page. */
  init(): void;
  /** The folder to serve from; another one after a switch, so ask each time. */
  root(): string;
  /** Looks whether a client on trial draws itself in time. Once the main window is there. */
  watch(): void;
  /** The client says that it has drawn itself. */
  ready(): void;
  /** Looks for newer clients from now on; gives the undo. */
  startChecks(): () => void;
  /** Never fails. */
  check(): Promise<void>;
  info(): OtaInfo;
  /** Switches to a client that waits, and reloads the window; false when none does. */
  applyNow(): boolean;
}

export function createBundles(shell: Shell): Bundles {
  const { host, logLine } = shell;
  const { times } = host;
  const base = `${shell.config.bucket}ota/`;
  const folder = new BundleFolder(resolve(host.folders.userData, "ota"));
  let builtin = { version: host.version, build: 0, dir: host.folders.dist };
  let state = freshState(0);
  let trial: NodeJS.Timeout | undefined;
  let isChecking = false;

  const isUsable = ({ dir, builtin: isBuiltin }: OtaBundleRef): boolean =>
    existsSync(join(isBuiltin ? builtin.dir : dir, "index.html"));
  const served = (): OtaBundleRef | null => (state.current && isUsable(state.current) ? state.current : null);

  function save(next: Step["state"]): boolean {
    try {
      folder.saveState(next);
      return true;
    } catch (error) {
      logLine("ota: не сохранил состояние", error);
      return false;
    }
  }

  /** Carries the event out and tells whether the state has changed. */
  function step(event: BundleEvent): boolean {
    const { state: next, says } = nextState(state, builtin, event, isUsable);
    if (next === state) {
      if (says) logLine(...says);
      return false;
    }
    const isSaved = save(next);
    // without a note of its trial a client that breaks the shell would be tried at every start, for ever
    if (!isSaved && next.trial && !state.trial) return false;
    state = next;
    if (says) logLine(...says);
    return true;
  }

  const ready = (): void => {
    clearTimeout(trial);
    if (step({ kind: "drawn" })) folder.prune(state);
  };

  async function endTrial(): Promise<void> {
    if (!state.trial) return;
    const { current } = state;
    const window = shell.mainWindow();
    const drawn = await countDrawn(window, times.probeMs);
    if (!state.trial || state.current !== current) return;
    if (drawn > 0) {
      logLine("ota: сигнала не было, но интерфейс отрисован — оставляем", current?.version);
      return ready();
    }
    const page = window && !window.isGone() ? window.page() : null;
    const { url = null, loading = null, crashed = null, visible = null } = page ?? {};
    logLine(`ota: нет подтверждения за ${times.trialMs / 1000} с — откат`, current?.version, {
      drawn,
      url,
      loading,
      crashed,
      visible,
    });
    step({ kind: "overdue" });
    // a page that hangs carries out no reload
    if (drawn === SILENT) window?.restartPage();
    else window?.reload();
  }

  const watch = (): void => {
    if (!state.trial) return;
    clearTimeout(trial);
    trial = setTimeout(() => void endTrial(), times.trialMs);
  };

  async function fetchNewer(): Promise<void> {
    const manifest = await fetchManifest(host, base);
    if (!manifest) return;
    const event: BundleEvent = { kind: "offer", manifest };
    if (!nextState(state, builtin, event, isUsable).isWanted) return void step(event);

    const dir = join(folder.path, folderNameOf(manifest));
    // the same archive under another label: its files are in use, by the page or for the way back
    const isFree = () => dir !== served()?.dir && !(state.trial && dir === state.previous?.dir);
    const archive = isFree() && (await fetchArchive(shell, manifest));
    if (!archive || !(await extractInto(folder, dir, archive, isFree))) return;
    const { version, build } = manifest;
    step({ kind: "downloaded", bundle: { version, build, dir } });
    folder.prune(state);
  }

  async function check(): Promise<void> {
    if (isChecking) return;
    isChecking = true;
    try {
      await fetchNewer();
    } catch (error) {
      logLine("ota: проверка не удалась", error);
    } finally {
      isChecking = false;
    }
  }

  return {
    init() {
      builtin = readBuiltin(host.folders.dist, host.version);
      state = folder.readState();
      step({ kind: "start" });
      folder.prune(state);
    },
    root: () => served()?.dir ?? builtin.dir,
    watch,
    ready,
    startChecks() {
      const first = setTimeout(check, times.firstBundleCheckMs);
      const later = setInterval(check, times.bundleCheckMs);
      return () => {
        clearTimeout(first);
        clearInterval(later);
      };
    },
    check,
    info: () => ({
      ota: served() !== null,
      version: state.current?.version ?? null,
      pending: state.pending !== null && isUsable(state.pending),
      builtinVersion: builtin.version,
      builtinBuild: builtin.build,
    }),
    applyNow() {
      if (!step({ kind: "apply" })) return false;
      shell.mainWindow()?.reload();
      watch();
      return true;
    },
  };
}
