import { answerBridge } from "./bridge/channels";
import type { ShellHost } from "./host";
import {
  attachContextMenu,
  createTray,
  installAppMenu,
  type MenuParts,
  prepareTranslator,
  registerTranslateShortcut,
} from "./menus";
import { setUpMiniPlayer } from "./mini-player";
import { serveDist } from "./pages";
import { REPORT_PATH, setUpReportWindow } from "./report";
import { createShell, type ShellConfig } from "./shell";
import { setUpToasts } from "./toasts";

/** Starts the shell in whatever window program stands around it. Its modules are joined here and nowhere else. */
export async function startShell(host: ShellHost, config: ShellConfig, env = process.env): Promise<void> {
  const isDev = !host.isPackaged && !env.VELK_FORCE_PROD;
  const shell = createShell(host, config, { isDev });
  const { logLine } = shell;
  process.on("uncaughtException", (error) => logLine("uncaughtException", error));
  process.on("unhandledRejection", (error) => logLine("unhandledRejection", error));
  const { version, isPackaged: packaged, platform, args: argv } = host;
  logLine("start", { version, packaged, platform, argv });

  answerBridge(shell);
  setUpToasts(shell);
  const report = setUpReportWindow(shell, () => ({}));
  const menus: MenuParts = {
    translateClipboard: prepareTranslator(shell),
    report,
    miniPlayer: setUpMiniPlayer(shell),
  };

  const isFirst = await host.holdLock(shell.focusMainWindow);
  logLine("singleInstanceLock", isFirst);
  if (!isFirst) return host.quit();

  host.onQuitting(() => {
    shell.isQuitting = true;
  });
  host.onWillQuit(() => {
    logLine("will-quit");
    host.releaseShortcuts();
  });
  host.onLastWindowClosed(() => {
    if (host.platform !== "darwin") host.quit();
  });

  await host.whenReady();
  installAppMenu(shell, menus);
  shell.onShellLang(() => installAppMenu(shell, menus));
  logLine("ready");
  if (!isDev) serveDist(shell, { root: () => host.folders.dist, own: { [REPORT_PATH]: report.html } });
  shell.onMainWindow((window) => attachContextMenu(shell, window));
  shell.openMainWindow();
  createTray(shell, menus);
  registerTranslateShortcut(shell, menus.translateClipboard);
  host.onActivate(shell.focusMainWindow);
}
