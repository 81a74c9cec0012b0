import { openChannels } from "./channels";
import type { HostWindow, ShellHost, WindowKind } from "./host";
import { followLanguage } from "./language";
import { openLog } from "./log";
import { createWindow, loadClient } from "./main-window";
import { openSettings } from "./settings";

export type ShellLang = "ru" | "en" | "ko";

/** `settings.json` in the user-data folder. */
export interface ShellSettings {
  /** On unless it is false. */
  minimizeToTray?: boolean;
  lang?: ShellLang;
  /** The mini player is switched on. */
  playerWidget?: boolean;
  playerWidgetPos?: { x: number; y: number };
}

/** Addresses that the shell itself speaks to; the same JSON file of a release that the client is built with. */
export interface ShellConfig {
  /** Three mirrors, primary, backup. */
  apiOrigins: string[];
  /** Public folder of installers and bundles, ending in "/". */
  bucket: string;
}

/** What every module of the shell is given. */
export interface Shell {
  host: ShellHost;
  config: ShellConfig;
  /** The window loads a development server; nothing renews itself. */
  isDev: boolean;
  /** Appends a line to `main.log`. Never throws. */
  logLine(...parts: unknown[]): void;
  logFile: string;
  readSettings(): ShellSettings;
  writeSettings(patch: ShellSettings): void;
  /** Closing the window hides it. */
  trayEnabled(): boolean;
  tr(text: string, values?: Record<string, string | number>): string;
  getShellLang(): ShellLang;
  /** Runs when the client has changed the shell's language: what stands on the screen is labelled anew. */
  onShellLang(act: () => void): () => void;

  mainWindow(): HostWindow | null;
  /** Runs for the main window, and for each later one before its page loads: it may be closed and made anew. */
  onMainWindow(act: (window: HostWindow) => void): void;
  /** Brings the main window forward; makes one when there is none, but not before the first one is due. */
  focusMainWindow(): void;
  /** The first main window is due: everything that it needs is ready. */
  openMainWindow(): void;
  /** Says something to the client, or nothing when its window is gone. */
  tellClient(channel: string, ...values: unknown[]): void;
  /** Hears a channel from pages of this kind alone, and only from their top frame. */
  hear(channel: string, from: WindowKind, act: (window: HostWindow, ...values: unknown[]) => void): void;
  /** The same for questions; others get an error. */
  answer(channel: string, from: WindowKind, act: (window: HostWindow, ...values: unknown[]) => unknown): void;
  /** A quit is under way: windows close instead of hiding. */
  isQuitting: boolean;
  /** The tray's menu is built anew. */
  redrawTray(): void;
  onRedrawTray(act: () => void): void;
}

export function createShell(host: ShellHost, config: ShellConfig, { isDev = false } = {}): Shell {
  const { file: logFile, logLine } = openLog(host.folders);
  const settings = openSettings(host.folders.userData, logLine);
  const { setLang, ...language } = followLanguage(host, settings);
  const windowListeners: ((window: HostWindow) => void)[] = [];
  const trayListeners: (() => void)[] = [];
  let main: HostWindow | null = null;
  let isDue = false;

  const shell: Shell = {
    host,
    config,
    isDev,
    logLine,
    logFile,
    ...settings,
    trayEnabled: () => settings.readSettings().minimizeToTray !== false,
    ...language,
    ...openChannels(host, logLine),
    isQuitting: false,

    mainWindow: () => main,
    onMainWindow(act) {
      windowListeners.push(act);
      if (main) act(main);
    },
    openMainWindow() {
      isDue = true;
      const window = createWindow(shell);
      main = window;
      window.on("closed", () => {
        if (main === window) main = null;
      });
      for (const act of windowListeners) act(window);
      loadClient(shell, window);
    },
    focusMainWindow() {
      if (!main) {
        if (isDue && !shell.isQuitting) shell.openMainWindow();
        return;
      }
      if (main.isMinimized()) main.restore();
      main.show();
      main.focus();
    },
    tellClient(channel, ...values) {
      main?.send(channel, ...values);
    },

    redrawTray() {
      for (const act of trayListeners) act();
    },
    onRedrawTray(act) {
      trayListeners.push(act);
    },
  };
  shell.hear("set-lang", "main", (_window, value) => setLang(value));
  shell.onShellLang(() => shell.redrawTray());
  return shell;
}
