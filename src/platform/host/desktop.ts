/** The desktop shell writes this token into its user agent; the boot script and the device record look for it. */
export const DESKTOP_AGENT_TOKEN = "OVKDesktop";

/** What the desktop shell's toast shows. */
export interface ToastPayload {
  title?: string;
  body?: string;
  /** One toast a chat: the newer one takes its place, and a click gives the id back. */
  chatId?: string;
  avatar?: string;
}

export interface SaveFileResult {
  success: boolean;
  /** Where it was written. */
  path?: string;
  /** The user closed the dialog. */
  canceled?: true;
  error?: string;
}

/** A screen or window that can be shared. */
export interface ScreenSource {
  id: string;
  name: string;
  /** A whole screen. */
  screen: boolean;
  /** A picture as a `data:` address, like the icon of the window's application. */
  thumb: string | null;
  icon: string | null;
}

export interface ScreenPickOptions {
  /** The computer's sound may be shared along. */
  audio?: boolean;
}

type ScreenAccess = "granted" | "denied" | "not-determined" | "restricted";

/** What the shell's own updater is at; it pushes each change. */
export type UpdateState =
  | { state: "available"; version: string; notes: string }
  | { state: "none" }
  | { state: "downloading"; percent: number }
  | { state: "downloaded"; version: string }
  | { state: "error"; message: string };

/** How the shell was installed. */
export type InstallKind = "native" | "appimage" | "deb" | "other";

export type UpdateCheckResult =
  /** The newest version that the feed names, whether newer or not. */
  | { ok: true; version: string | null }
  /** This installation can't update itself. */
  | { ok: false; reason: "dev" | InstallKind; error?: undefined }
  | { ok: false; reason?: undefined; error: string };

export type UpdateDownloadResult = { ok: true } | { ok: false; error: string };

export type InstallUpdateResult =
  /** Handed to the system; `restart` when the application starts anew by itself. */
  | { ok: true; restart?: true }
  /** `file` is where the installer lies, when there is one. */
  | { ok: false; error: string; file?: string };

/** Which bundle of the client the shell serves. */
export interface OtaInfo {
  /** A downloaded one. */
  ota: boolean;
  version: string | null;
  /** Another one waits for the next start. */
  pending: boolean;
  builtinVersion: string;
  builtinBuild: number;
}

/** What the shell adds to a report that its own window sends. */
export interface ReportInfo {
  mainLog: string;
  pageErrors: string[];
  /** Empty in development. */
  ota: Partial<OtaInfo>;
  /** The main window's page; null without a window. */
  window: { url: string; loading: boolean; crashed: boolean; visible: boolean } | null;
  lang: string;
}

/** What the mini player, the taskbar's buttons and the Dock's menu show. */
export interface PlayerWidgetState {
  hasTrack: boolean;
  title: string;
  artist: string;
  playing: boolean;
  /** A live station is on: there is no previous and no next. */
  live: boolean;
  /** Seconds. */
  time: number;
  /** Seconds; 0 while unknown. */
  duration: number;
}

export type PlayerCommand = "prev" | "toggle" | "next" | "stop";

/** Listens to what the shell pushes; gives the undo. */
type Subscribe<Values extends unknown[]> = (callback: (...values: Values) => void) => () => void;

/** All that the bridge script of the shell puts into the page, in its order. */
export interface WholeDesktopBridge {
  minimizeWindow(): void;
  /** "win32", "darwin" or "linux". */
  platform: string;
  /** False where the shell shows none. */
  notify(payload: ToastPayload): Promise<boolean>;
  onOpenChat: Subscribe<[chatId: string]>;
  closeWindow(): void;
  saveFile(url: string, name: string): Promise<SaveFileResult>;
  installUpdate(url: string, name: string): Promise<InstallUpdateResult>;
  openExternal(url: string): void;
  checkUpdate(): Promise<UpdateCheckResult>;
  downloadUpdate(): Promise<UpdateDownloadResult>;
  applyUpdate(): void;
  onUpdate: Subscribe<[state: UpdateState]>;
  appVersion(): Promise<string>;
  otaReady(): void;
  /** Null in development. */
  otaInfo(): Promise<OtaInfo | null>;
  /** Whether another bundle was switched in. */
  otaApply(): Promise<boolean>;
  reportInfo(): Promise<ReportInfo>;
  reportReloadMain(): void;
  reportSent(id: string): void;
  installKind(): Promise<InstallKind>;
  setLang(language: string): void;
  /** The whole state, or `time` and `duration` alone. */
  playerState(state: Partial<PlayerWidgetState>): void;
  onPlayerCmd: Subscribe<[command: PlayerCommand]>;
  setPlayerWidget(on: boolean): void;
  playerWidgetEnabled(): Promise<boolean>;
  onTranslateClipboard: Subscribe<[text: string]>;
  onScreenPick: Subscribe<[sources: ScreenSource[], options: ScreenPickOptions]>;
  /** Null cancels the sharing that waits. */
  pickScreen(id: string | null, withAudio?: boolean): void;
  /** The shell can add the computer's sound. */
  screenAudio: true;
  screenAccess(): Promise<ScreenAccess>;
  openScreenSettings(): void;
}

/** The shell's operations. An older shell may lack any of them: probe each member. */
export type DesktopBridge = Partial<WholeDesktopBridge>;

/** The shell around the page, or nothing in a browser and in the phone apps. */
export function desktopBridge(): DesktopBridge | undefined {
  return (globalThis as { desktopBridge?: DesktopBridge }).desktopBridge;
}
