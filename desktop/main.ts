/*
 * Starts the shell and connects its parts. startShell installs the error log, takes the
 * single-instance lock, registers the handlers for quitting, and waits for the host before
 * setUpModules builds the rest. The order there matters: channels and pages must be in place
 * before the main window opens and its client begins to ask.
 */
import { answerBridge } from "./bridge/channels";
import { createBundles } from "./bundles";
import type { ShellHost } from "./host";
import { setUpInstaller } from "./installer";
import {
  attachContextMenu,
  createTray,
  installAppMenu,
  prepareTranslator,
  registerTranslateShortcut,
} from "./menus";
import { setUpMiniPlayer } from "./mini-player";
import { serveDist } from "./pages";
import { REPORT_PATH, setUpReportWindow } from "./report";
import { allowMediaPermissions, setupScreenShare } from "./screen";
import { createShell, type Shell, type ShellConfig } from "./shell";
import { setUpToasts } from "./toasts";

/** Joins the modules: nowhere else does one of them meet another. */
function setUpModules(shell: Shell): void {
  const { host, isDev } = shell;
  // the development server's page is as new as it gets
  const bundles = isDev ? null : createBundles(shell);
  const reportWindow = setUpReportWindow(shell, () => bundles?.info() ?? {});
  const miniPlayer = setUpMiniPlayer(shell);
  const translateClipboard = prepareTranslator(shell);
  const menus = { reportWindow, miniPlayer, translateClipboard };

  answerBridge(shell);
  shell.hear("ota-ready", "main", () => bundles?.ready());
  shell.answer("ota-info", "main", () => bundles?.info() ?? null);
  shell.answer("ota-apply", "main", () => bundles?.applyNow() ?? false);
  setUpToasts(shell);
  setUpInstaller(shell);
  allowMediaPermissions(host);
  setupScreenShare(shell);
  // Registered before openMainWindow, so that the first window gets its menu too.
  shell.onMainWindow((window) => attachContextMenu(shell, window));
  installAppMenu(shell, menus);
  // The menu's labels are translated when it is built, so a new language needs a new menu.
  shell.onShellLang(() => installAppMenu(shell, menus));

  if (bundles) {
    // Comes before serveDist, which is given the root of the bundles, and before the window loads
    // its page from there.
    bundles.init();
    serveDist(shell, { root: bundles.root, own: { [REPORT_PATH]: reportWindow.html } });
  }
  shell.openMainWindow();
  bundles?.watch();
  // The checks start here at once; what startChecks returns is run when the program quits.
  if (bundles) host.onWillQuit(bundles.startChecks());
  createTray(shell, menus);
  registerTranslateShortcut(shell, translateClipboard);
}

/** Starts the shell in whatever program stands around it. */
export async function startShell(host: ShellHost, config: ShellConfig, env = process.env): Promise<Shell> {
  const shell = createShell(host, config, { isDev: !host.isPackaged && !env.VELK_FORCE_PROD });
  const { logLine } = shell;
  // Set before anything else can fail; with this listener Node logs the error and doesn't end the
  // process.
  process.on("uncaughtException", (error) => logLine("uncaughtException", error));
  process.on("unhandledRejection", (error) => logLine("unhandledRejection", error));
  const { version, isPackaged: packaged, platform, args: argv } = host;
  logLine("start", { version, packaged, platform, argv });

  const isFirst = await host.holdLock(shell.focusMainWindow);
  logLine("singleInstanceLock", isFirst);
  if (!isFirst) {
    host.quit();
    return shell;
  }
  host.onQuitting(() => {
    // Without this the "closing" handler would hide the window and keep the program from ending.
    shell.isQuitting = true;
  });
  host.onWillQuit(() => {
    logLine("will-quit");
    host.releaseShortcuts();
  });
  host.onLastWindowClosed(() => {
    if (host.platform !== "darwin") host.quit();
  });
  host.onActivate(shell.focusMainWindow);

  await host.whenReady();
  logLine("ready");
  setUpModules(shell);
  return shell;
}
