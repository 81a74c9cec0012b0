/**
 * What the shell's logic needs of the program around it. Two thin adapters give it: Electron's, and a Chromium
 * window for machines without Electron's binary. Logic and its tests know nothing else of the outside.
 */
export interface ShellHost {
  readonly platform: "win32" | "darwin" | "linux";
  /** The kernel's version, such as "22.6.0". */
  readonly kernel: string;
  /** Installed, not run from the sources. */
  readonly isPackaged: boolean;
  /** The installer's version. */
  readonly version: string;
  /** What stood after the program's name. */
  readonly args: readonly string[];
  readonly executable: string;
  readonly folders: ShellFolders;
  /** Shortened by tests. */
  readonly times: ShellTimes;

  /** The system's language, such as "en-US"; null until the host is ready. */
  locale(): string | null;
  whenReady(): Promise<void>;
  /** Whether this is the only running shell of its user-data folder; a later one calls `onSecondStart` and ends. */
  holdLock(onSecondStart: () => void): Promise<boolean>;
  /** The system asks for the program again: a click on its Dock icon. */
  onActivate(act: () => void): void;
  /** Before the windows are asked to close; also when an update begins to install. */
  onQuitting(act: () => void): void;
  onLastWindowClosed(act: () => void): void;
  /** Everything is closed, the process ends next. */
  onWillQuit(act: () => void): void;
  quit(): void;
  /** Starts the program again once this process has ended. */
  restartAfterQuit(): void;

  openWindow(options: WindowOptions): HostWindow;
  /** Answers the client's own addresses, `app://velk/…`. */
  servePages(answer: (address: string) => Promise<PageFile>): void;
  /** The address that pages served by `servePages` begin with, "/" included. */
  readonly pageBase: string;

  /** One-way messages of pages. */
  onMessage(channel: string, act: (sender: Sender, ...values: unknown[]) => void): void;
  /** Questions of pages; what `act` gives is the answer. */
  onQuestion(channel: string, act: (sender: Sender, ...values: unknown[]) => unknown): void;

  /** `null` takes the menu bar away; macOS always has one. */
  setAppMenu(entries: MenuEntry[] | null): void;
  setDockMenu(entries: MenuEntry[]): void;
  /** Throws where the desktop has no tray. */
  createTray(options: { icon: string; tooltip: string; onClick: () => void }): {
    setMenu(entries: MenuEntry[]): void;
  };
  /** False when another program holds the keys. */
  registerShortcut(keys: string, act: () => void): boolean;
  releaseShortcuts(): void;

  readClipboard(): Promise<string>;
  writeClipboard(text: string): void;
  /** Null when the user closed the dialog. */
  askSavePath(
    window: HostWindow | null,
    options: { name: string; title: string; button: string },
  ): Promise<string | null>;
  /** Texts of the dialog for what exists in the page only, such as a secret chat's file. */
  nameDownloads(texts: () => { title: string; button: string }): void;
  /** Gives the place of the pressed button. */
  ask(
    window: HostWindow,
    options: { message: string; detail: string; buttons: string[]; cancel: number; default: number },
  ): Promise<number>;
  /** The system's browser. Only `openOutside` of the window rules may call it: it checks the address. */
  openExternal(address: string): void;
  /** Hands a file to the system; gives its error text, or "". */
  openFile(path: string): Promise<string>;
  /** The host's network stack: proxies and certificates of the system hold. */
  fetch(address: string, options?: RequestInit): Promise<Response>;

  /** Screens without taskbar and Dock, the primary one first. */
  workAreas(): Area[];

  /** Answers a page's wish to capture the screen. */
  onCapture(
    act: (request: { wantsSound: boolean }, answer: (choice: CaptureChoice | null) => void) => void,
  ): void;
  listScreens(thumbnail: { width: number; height: number }): Promise<CaptureSource[]>;
  screenAccess(): "granted" | "denied" | "not-determined" | "restricted";
  /** The system's settings where macOS lets programs record the screen; elsewhere nothing. */
  openScreenSettings(): void;
  /** One set answers both requests and checks; `isClient` is false for frames of other origins. */
  setPermissions(isGranted: (permission: string, isClient: boolean) => boolean): void;

  /** Installs new versions of the program itself; null where nothing can be installed. */
  readonly updater: InstallerUpdater | null;
}

export interface ShellFolders {
  /** Settings, downloaded bundles and the page's own data. */
  userData: string;
  /** Where the system keeps logs of programs; null when it can't be had. */
  logs: string | null;
  temp: string;
  /** Of the installed program. */
  resources: string;
  /** The client that came with the installer. */
  dist: string;
  icons: string;
}

export interface ShellTimes {
  firstBundleCheckMs: number;
  bundleCheckMs: number;
  /** What a new bundle has to draw itself. */
  trialMs: number;
  /** What a page has to answer a question. */
  probeMs: number;
  /** What the client has to open its own report dialog. */
  reportMs: number;
  toastMs: number;
}

export interface Area {
  x: number;
  y: number;
  width: number;
  height: number;
}

export interface WindowOptions {
  /** Which page lives in it: decides what the page may say to the shell. */
  kind: WindowKind;
  title: string;
  width: number;
  height: number;
  minWidth?: number;
  minHeight?: number;
  position?: { x: number; y: number };
  background?: string;
  icon?: string;
  isMinimizable?: boolean;
  /**
   * A small window without a frame, on a transparent ground, above all others and absent from the taskbar. It never
   * takes the focus by being shown.
   */
  floats?: { canMove: boolean; canFocus: boolean };
  /** Developer tools can be opened, and open with the window. */
  hasDevTools?: boolean;
  /** Whether the window may lead to the address; what it may not goes to `onRefused`, as every new window does. */
  mayLoad?: (address: string) => boolean;
  onRefused?: (address: string) => void;
}

/** The main window and the report page get the desktop bridge, the others only their few channels. */
export type WindowKind = "main" | "report" | "toast" | "player";

/** What the pages of toasts and of the mini player find as `shellLink`, in place of the desktop bridge. */
export interface ShellLink {
  say(channel: string, ...values: unknown[]): void;
  hear(channel: string, act: (...values: unknown[]) => void): void;
}

/** Created hidden. After `closed` every call does nothing, and questions answer as for a page that is gone. */
export interface HostWindow {
  readonly kind: WindowKind;
  isGone(): boolean;
  load(address: string): void;
  /** Loads a page given whole. */
  loadPage(html: string): void;
  reload(): void;
  /** For a page that hangs, which carries out no reload: ends its process and loads the page anew. */
  restartPage(): void;
  /** Runs a short question in the page. */
  run(code: string): Promise<unknown>;
  send(channel: string, ...values: unknown[]): void;
  page(): { url: string; loading: boolean; crashed: boolean; visible: boolean };

  show(): void;
  showWithoutFocus(): void;
  hide(): void;
  focus(): void;
  minimize(): void;
  restore(): void;
  isMinimized(): boolean;
  isVisible(): boolean;
  /** Asks to close: `closing` may keep it. */
  close(): void;
  destroy(): void;
  area(): Area;
  moveTo(x: number, y: number): void;

  popUpMenu(entries: MenuEntry[]): void;
  copyImageAt(x: number, y: number): void;
  /** Buttons under the window's picture in the taskbar of Windows. */
  setTaskbarButtons(buttons: TaskbarButton[]): void;

  on<Name extends keyof WindowEvents>(name: Name, act: (...values: WindowEvents[Name]) => void): () => void;
}

export interface WindowEvents {
  /** The first paint is ready to be shown. */
  painted: [];
  /** The page has loaded, each time. */
  loaded: [];
  closing: [keep: () => void];
  closed: [];
  /** The user moves it; comes many times, without an end. */
  move: [];
  menu: [press: MenuPress];
  /** The page's process ended; never after `restartPage`. */
  pageGone: [reason: string, exitCode: number];
  stalled: [];
  resumed: [];
  consoleError: [message: string, source: string, line: number];
  loadFailed: [code: number, description: string, address: string, isMain: boolean];
  bridgeError: [message: string];
}

/** Who spoke: the page of a window, and only its top frame counts. */
export interface Sender {
  window: HostWindow;
  isTopFrame: boolean;
}

/** What lies under a right click. */
export interface MenuPress {
  x: number;
  y: number;
  isEditable: boolean;
  can: { undo: boolean; redo: boolean; cut: boolean; copy: boolean; paste: boolean };
  selection: string;
  link: string;
  /** Address of a picture. */
  image: string;
}

/** Standard entries carry the system's own work, and their text unless `label` gives another. */
type MenuRole =
  | "appMenu"
  | "editMenu"
  | "windowMenu"
  | "help"
  | "undo"
  | "redo"
  | "cut"
  | "copy"
  | "paste"
  | "selectAll"
  | "reload"
  | "resetZoom"
  | "zoomIn"
  | "zoomOut"
  | "togglefullscreen";

export type MenuEntry =
  | "separator"
  | {
      label?: string;
      role?: MenuRole;
      isEnabled?: boolean;
      /** Makes it an item with a tick. */
      isTicked?: boolean;
      /** Shown beside the text. */
      keys?: string;
      entries?: MenuEntry[];
      act?: (isTicked: boolean) => void;
    };

export interface TaskbarButton {
  tooltip: string;
  icon: TaskbarIcon;
  isEnabled: boolean;
  act: () => void;
}

/** 4 bytes a pixel: blue, green, red, alpha. */
export interface TaskbarIcon {
  size: number;
  pixels: Uint8Array;
}

export interface PageFile {
  body: Uint8Array | string;
  type: string;
}

export interface CaptureSource {
  id: string;
  name: string;
  /** PNG as a `data:` address; null when the system gave an empty one. */
  thumb: string | null;
  icon: string | null;
}

export interface CaptureChoice {
  sourceId: string;
  /** With the computer's sound. */
  withSound: boolean;
}

/** The program that replaces the program: reads a feed of versions beside their installers. */
export interface InstallerUpdater {
  /** Gives the feed's newest version, newer or not. */
  check(): Promise<{ version: string } | null>;
  download(): Promise<void>;
  quitAndInstall(): void;
  setFeed(address: string): void;
  onEvent(act: (event: InstallerEvent) => void): void;
}

export type InstallerEvent =
  | { kind: "available"; version: string; notes: string }
  | { kind: "none" }
  | { kind: "progress"; percent: number }
  | { kind: "downloaded"; version: string }
  | { kind: "error"; message: string }
  /** For the log. */
  | { kind: "says"; level: "info" | "warn" | "error"; message: string };
