import type { HostWindow, ShellHost, WindowKind } from "./host";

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

/** What every module of the shell is given. `main.ts` makes it. */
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
  tr(text: string, values?: Record<string, string | number>): string;
  getShellLang(): ShellLang;

  mainWindow(): HostWindow | null;
  /** Brings the main window forward; makes one when there is none. */
  focusMainWindow(): void;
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
}
