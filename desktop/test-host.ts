/*
 * Stands in for the platform under the shell, in memory apart from real files, so that tests can
 * act as page, user and system. The shell hands its callbacks to the host and its windows; a test
 * then sets them off, as when `say` on a window goes through the host to the act registered for
 * that channel. The other way, what the shell does is kept in public fields such as `heard`,
 * `loads` and `outside`. Fields that hold answers are set by the test before the shell asks.
 * `startTestShell` must come before any message, since `createShell` registers the channels.
 */
import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterAll } from "vitest";
import type {
  Area,
  CaptureChoice,
  CaptureSource,
  HostWindow,
  InstallerEvent,
  InstallerUpdater,
  MenuEntry,
  PageFile,
  Sender,
  ShellHost,
  TaskbarButton,
  WindowEvents,
  WindowKind,
  WindowOptions,
} from "./host";
import { createShell, type Shell, type ShellConfig } from "./shell";
import { readTimes } from "./times";

/**
 * Holds the folder of each host that was given none, so a single removal after the tests clears
 * them. The hook is registered on import, which therefore has to happen in a test run.
 */
const root = mkdtempSync(join(tmpdir(), "ovk-shell-"));
afterAll(() => rmSync(root, { recursive: true, force: true }));

/**
 * The shell's surroundings for tests in Node: windows without a screen, pages that the test plays itself. Files are
 * real and lie in a folder of their own; a second host on the same folder is the next start.
 */
export class TestHost implements ShellHost {
  platform: ShellHost["platform"] = "linux";
  kernel = "6.1.0";
  isPackaged = true;
  version = "1.1.43";
  args: string[] = [];
  executable = "/opt/ovk/ovk";
  /**
   * `true` makes `readTimes` ignore the environment, so a variable set on the machine can't change
   * the tests' timing.
   */
  times = readTimes(true);
  readonly pageBase = "app://velk/";
  readonly folders: ShellHost["folders"];
  updater: TestUpdater | null = null;

  /** All that were opened, closed ones too. */
  readonly windows: TestWindow[] = [];
  systemLocale: string | null = "ru-RU";
  isFirst = true;
  hasQuit = false;
  willRestart = false;
  appMenu: MenuEntry[] | null = null;
  dockMenu: MenuEntry[] = [];
  /** Null until there is one; make `hasTray` false for a desktop without. */
  tray: { tooltip: string; onClick: () => void; menu: MenuEntry[] } | null = null;
  hasTray = true;
  readonly shortcuts = new Map<string, () => void>();
  busyShortcuts: string[] = [];
  clipboard = "";
  /** What went to the system's browser. */
  readonly outside: string[] = [];
  /** Files handed to the system. */
  readonly opened: string[] = [];
  openFileError = "";
  /** Answers the save dialog; null closes it. */
  savePath: string | null = null;
  /** Questions that were asked, and the button that answers the next ones. */
  readonly questions: { message: string; detail: string; buttons: string[] }[] = [];
  pressed = 0;
  areas: Area[] = [{ x: 0, y: 0, width: 1920, height: 1040 }];
  sources: CaptureSource[] = [];
  access: ReturnType<ShellHost["screenAccess"]> = "granted";
  /** Answers the shell's own requests. */
  onFetch: (address: string, options?: RequestInit) => Response | Promise<Response> = (address) => {
    // What `fetch` throws when there is no network: a test that sets no answer runs offline.
    // `fetch` below is async, so the shell gets a rejection.
    throw new TypeError(`fetch failed: ${address}`);
  };

  #messages = new Map<string, (sender: Sender, ...values: unknown[]) => void>();
  #questions = new Map<string, (sender: Sender, ...values: unknown[]) => unknown>();
  #acts = { secondStart: new Set<() => void>(), activate: new Set<() => void>() };
  #quitting = new Set<() => void>();
  #lastClosed = new Set<() => void>();
  #willQuit = new Set<() => void>();
  #pages: ((address: string) => Promise<PageFile>) | null = null;
  #capture: Parameters<ShellHost["onCapture"]>[0] | null = null;
  #isGranted: (permission: string, isClient: boolean) => boolean = () => false;

  /**
   * Of these only `folder` itself is created here; the folders named inside it are not, so the
   * shell or the test has to make those it writes to.
   */
  constructor(readonly folder = mkdtempSync(join(root, "host-"))) {
    this.folders = {
      userData: join(folder, "data"),
      logs: join(folder, "logs"),
      temp: folder,
      resources: join(folder, "resources"),
      dist: join(folder, "dist"),
      icons: join(folder, "icons"),
    };
  }

  // --- what a test does from outside ---

  /** The open window of a kind, the newest one. */
  window(kind: WindowKind): TestWindow {
    const found = this.windows.findLast((window) => window.kind === kind && !window.isGone());
    if (!found) throw new Error(`no ${kind} window`);
    return found;
  }
  startAgain(): void {
    for (const act of this.#acts.secondStart) act();
  }
  activate(): void {
    for (const act of this.#acts.activate) act();
  }
  /** A page asks for a file of its own. */
  async readPage(address: string): Promise<PageFile> {
    if (!this.#pages) throw new Error("no pages are served");
    return this.#pages(address);
  }
  /** A page asks to share the screen; gives what the shell chose. */
  capture(wantsSound = false): Promise<CaptureChoice | null> {
    // Settles when the shell calls `done`, at once or later; while no capture act is registered it
    // stays pending.
    return new Promise((done) => this.#capture?.({ wantsSound }, done));
  }
  isGranted(permission: string, isClient = true): boolean {
    return this.#isGranted(permission, isClient);
  }
  say(sender: Sender, channel: string, values: unknown[]): void {
    // Values are cloned, as between a page and the program: neither side can change the other's
    // objects, and a function among them throws. A message that nobody hears is dropped, while a
    // question that nobody answers rejects.
    this.#messages.get(channel)?.(sender, ...structuredClone(values));
  }
  async question(sender: Sender, channel: string, values: unknown[]): Promise<unknown> {
    const act = this.#questions.get(channel);
    if (!act) throw new Error(`nobody answers "${channel}"`);
    return structuredClone(await act(sender, ...structuredClone(values)));
  }
  windowGone(): void {
    // Called by a window after it has marked itself gone, so closing the last one gives 0. Hidden
    // windows still count.
    if (this.windowCount() === 0) for (const act of this.#lastClosed) act();
  }

  // --- the shell's side ---

  locale = () => this.systemLocale;
  whenReady = async () => {};
  async holdLock(onSecondStart: () => void): Promise<boolean> {
    if (this.isFirst) this.#acts.secondStart.add(onSecondStart);
    return this.isFirst;
  }
  onActivate(act: () => void): void {
    this.#acts.activate.add(act);
  }
  onQuitting(act: () => void): void {
    this.#quitting.add(act);
  }
  onLastWindowClosed(act: () => void): void {
    this.#lastClosed.add(act);
  }
  onWillQuit(act: () => void): void {
    this.#willQuit.add(act);
  }
  /**
   * The quitting acts run first, so that `isQuitting` can be set before a window is asked to close
   * and would hide instead. A window that refuses ends the quit and `hasQuit` stays false; a later
   * call starts from the beginning.
   */
  quit(): void {
    if (this.hasQuit) return;
    for (const act of this.#quitting) act();
    for (const window of this.windows) window.close();
    // `hasQuit` is checked again because closing the last window runs the `onLastWindowClosed`
    // acts, and one of these may call `quit` itself. That inner call finds no open windows and
    // finishes; without the check the `#willQuit` acts would run twice.
    if (this.hasQuit || this.windowCount() > 0) return;
    this.hasQuit = true;
    for (const act of this.#willQuit) act();
  }
  restartAfterQuit(): void {
    this.willRestart = true;
  }

  openWindow(options: WindowOptions): TestWindow {
    const window = new TestWindow(this, options);
    this.windows.push(window);
    return window;
  }
  windowCount = () => this.windows.filter((window) => !window.isGone()).length;
  servePages(answer: (address: string) => Promise<PageFile>): void {
    this.#pages = answer;
  }
  onMessage(channel: string, act: (sender: Sender, ...values: unknown[]) => void): void {
    // One act per channel: without this, a second one would silently replace the first in the map.
    if (this.#messages.has(channel)) throw new Error(`"${channel}" is heard twice`);
    this.#messages.set(channel, act);
  }
  onQuestion(channel: string, act: (sender: Sender, ...values: unknown[]) => unknown): void {
    if (this.#questions.has(channel)) throw new Error(`"${channel}" is answered twice`);
    this.#questions.set(channel, act);
  }

  setAppMenu(entries: MenuEntry[] | null): void {
    this.appMenu = entries;
  }
  setDockMenu(entries: MenuEntry[]): void {
    this.dockMenu = entries;
  }
  createTray({ tooltip, onClick }: { icon: string; tooltip: string; onClick: () => void }) {
    if (!this.hasTray) throw new Error("this desktop has no tray");
    // The same object stays behind the returned `setMenu`, so a test that reads `tray.menu` sees
    // the menu set last.
    const tray: NonNullable<TestHost["tray"]> = { tooltip, onClick, menu: [] };
    this.tray = tray;
    return {
      setMenu(entries: MenuEntry[]) {
        tray.menu = entries;
      },
    };
  }
  registerShortcut(keys: string, act: () => void): boolean {
    if (this.busyShortcuts.includes(keys)) return false;
    this.shortcuts.set(keys, act);
    return true;
  }
  releaseShortcuts(): void {
    this.shortcuts.clear();
  }

  readClipboard = async () => this.clipboard;
  writeClipboard(text: string): void {
    this.clipboard = text;
  }
  askSavePath = async () => this.savePath;
  nameDownloads(): void {}
  async ask(
    _window: HostWindow,
    { message, detail, buttons }: { message: string; detail: string; buttons: string[] },
  ): Promise<number> {
    this.questions.push({ message, detail, buttons });
    // Read when the question is asked: a test must set `pressed` before that, and a later change
    // touches only later questions.
    return this.pressed;
  }
  openExternal(address: string): void {
    this.outside.push(address);
  }
  async openFile(path: string): Promise<string> {
    this.opened.push(path);
    return this.openFileError;
  }
  fetch = async (address: string, options?: RequestInit) => this.onFetch(address, options);
  workAreas = () => this.areas;
  onCapture(act: Parameters<ShellHost["onCapture"]>[0]): void {
    this.#capture = act;
  }
  listScreens = async () => this.sources;
  screenAccess = () => this.access;
  openScreenSettings(): void {
    this.opened.push("screen settings");
  }
  setPermissions(isGranted: (permission: string, isClient: boolean) => boolean): void {
    this.#isGranted = isGranted;
  }
}

/** A window whose page is the test: it says things to the shell and sees what comes back. */
export class TestWindow implements HostWindow {
  readonly kind: WindowKind;
  /** Addresses loaded, a reload as "reload", a new process as "restart". */
  readonly loads: string[] = [];
  /** The page given whole. */
  html = "";
  /** What the shell told the page. */
  readonly heard: [channel: string, ...values: unknown[]][] = [];
  readonly popUps: MenuEntry[][] = [];
  readonly copiedImages: { x: number; y: number }[] = [];
  taskbarButtons: TaskbarButton[] = [];
  hasFocus = false;
  /** Answers `run`. */
  onRun: (code: string) => unknown = () => undefined;
  state = { url: "", loading: false, crashed: false };

  #host: TestHost;
  #isGone = false;
  #isVisible = false;
  #isMinimized = false;
  #area: Area;
  #listeners: { [Name in keyof WindowEvents]?: Set<(...values: WindowEvents[Name]) => void> } = {};

  constructor(
    host: TestHost,
    readonly options: WindowOptions,
  ) {
    const { kind, width, height, position = { x: 0, y: 0 } } = options;
    this.#host = host;
    this.kind = kind;
    this.#area = { ...position, width, height };
  }

  // --- what a test does from outside ---

  emit<Name extends keyof WindowEvents>(name: Name, ...values: WindowEvents[Name]): void {
    // Runs over a copy: a listener added or removed by one of these acts takes effect from the
    // next event.
    for (const act of [...(this.#listeners[name] ?? [])]) act(...values);
  }
  /** The page says something to the shell; a frame in it does so with `isTopFrame` false. */
  say(channel: string, ...values: unknown[]): void {
    this.#host.say(this.#sender(true), channel, values);
  }
  ask(channel: string, ...values: unknown[]): Promise<unknown> {
    return this.#host.question(this.#sender(true), channel, values);
  }
  sayFromFrame(channel: string, ...values: unknown[]): void {
    this.#host.say(this.#sender(false), channel, values);
  }
  askFromFrame(channel: string, ...values: unknown[]): Promise<unknown> {
    return this.#host.question(this.#sender(false), channel, values);
  }
  /** What the shell told the page on one channel. */
  heardOn(channel: string): unknown[][] {
    return this.heard.filter(([name]) => name === channel).map(([, ...values]) => values);
  }
  #sender(isTopFrame: boolean): Sender {
    return { window: this, isTopFrame };
  }

  // --- the shell's side ---

  isGone = () => this.#isGone;
  /**
   * Nothing is loaded and no event follows; a test that needs the page painted, stalled or gone
   * emits that itself.
   */
  load(address: string): void {
    this.loads.push(address);
    this.state.url = address;
  }
  loadPage(html: string): void {
    this.html = html;
    this.state.url = "data:";
  }
  reload(): void {
    this.loads.push("reload");
  }
  restartPage(): void {
    this.loads.push("restart");
  }
  run = async (code: string) => (this.#isGone ? undefined : this.onRun(code));
  send(channel: string, ...values: unknown[]): void {
    // Cloned at once, so `heard` keeps the values as they were sent, even when the shell changes
    // its object later.
    if (!this.#isGone) this.heard.push([channel, ...structuredClone(values)]);
  }
  page = () => ({ ...this.state, visible: this.#isVisible });

  show(): void {
    this.#isVisible = true;
  }
  showWithoutFocus(): void {
    this.#isVisible = true;
  }
  hide(): void {
    this.#isVisible = false;
    this.hasFocus = false;
  }
  focus(): void {
    for (const window of this.#host.windows) window.hasFocus = false;
    this.hasFocus = true;
  }
  minimize(): void {
    this.#isMinimized = true;
  }
  restore(): void {
    this.#isMinimized = false;
  }
  isMinimized = () => this.#isMinimized;
  isVisible = () => this.#isVisible && !this.#isGone;
  /**
   * The closing listeners get a function that keeps the window; it must be called before they
   * return, since `isKept` is read right after. A window that is kept stays as it was: hiding it
   * is the listener's work.
   */
  close(): void {
    if (this.#isGone) return;
    let isKept = false;
    this.emit("closing", () => {
      isKept = true;
    });
    if (!isKept) this.destroy();
  }
  /**
   * Skips the closing event, so no listener can refuse. The order counts: the window is gone
   * before "closed" runs, so a listener that checks `isGone` won't destroy it again, and the host
   * is told last, when listeners have already let go of the window.
   */
  destroy(): void {
    if (this.#isGone) return;
    this.#isGone = true;
    this.emit("closed");
    this.#host.windowGone();
  }
  area = () => this.#area;
  moveTo(x: number, y: number): void {
    this.#area = { ...this.#area, x, y };
  }

  popUpMenu(entries: MenuEntry[]): void {
    this.popUps.push(entries);
  }
  copyImageAt(x: number, y: number): void {
    this.copiedImages.push({ x, y });
  }
  setTaskbarButtons(buttons: TaskbarButton[]): void {
    this.taskbarButtons = buttons;
  }
  on<Name extends keyof WindowEvents>(name: Name, act: (...values: WindowEvents[Name]) => void): () => void {
    const listeners = (this.#listeners[name] ??= new Set() as never) as Set<typeof act>;
    listeners.add(act);
    return () => listeners.delete(act);
  }
}

/** The updater of an installed program; a test sets the feed's answer and lets events come. */
export class TestUpdater implements InstallerUpdater {
  newest: { version: string } | null = null;
  error: Error | null = null;
  feed = "";
  checks = 0;
  downloads = 0;
  installs = 0;
  #listeners = new Set<(event: InstallerEvent) => void>();

  emit(event: InstallerEvent): void {
    for (const act of this.#listeners) act(event);
  }
  async check(): Promise<{ version: string } | null> {
    // Counted before the error is thrown, so failed tries count too. `error` stays set and fails
    // the other calls as well until the test clears it.
    this.checks++;
    if (this.error) throw this.error;
    return this.newest;
  }
  async download(): Promise<void> {
    this.downloads++;
    if (this.error) throw this.error;
  }
  quitAndInstall(): void {
    this.installs++;
    // Not async, so here the error reaches the caller as a throw and not as a rejected promise.
    if (this.error) throw this.error;
  }
  setFeed(address: string): void {
    this.feed = address;
  }
  onEvent(act: (event: InstallerEvent) => void): void {
    this.#listeners.add(act);
  }
}

/** Text of each entry of a menu, "-" for a separator; switched-off ones in brackets. */
export function labelsOf(entries: MenuEntry[]): string[] {
  return entries.map((entry) => {
    if (entry === "separator") return "-";
    const label = entry.label ?? entry.role ?? "";
    return entry.isEnabled === false ? `(${label})` : label;
  });
}

/** Clicks the entry of a menu with this text, as a user does. */
export function press(entries: MenuEntry[], label: string): void {
  // Looks at `label` alone: an entry that has only a role can't be pressed, though `labelsOf`
  // shows the role.
  const entry = entries.find((other) => other !== "separator" && other.label === label);
  if (!entry || entry === "separator" || entry.isEnabled === false) throw new Error(`no "${label}" to press`);
  // Passes the state after the click: a ticked entry gives false, one without a tick gives true.
  entry.act?.(!entry.isTicked);
}

/**
 * Five origins in the order that `apiOrigins` asks for: 1 to 3 are the mirrors, 4 the primary, 5
 * the backup. The names end in `.invalid`, which is reserved and resolves to nothing, so a stray
 * request reaches no server.
 */
export const TEST_CONFIG: ShellConfig = {
  apiOrigins: [1, 2, 3, 4, 5].map((number) => `https://api${number}.ovk.invalid`),
  bucket: "https://files.ovk.invalid/bucket/",
};

/** A shell with its main window open, as a module finds it. */
export function startTestShell(
  host = new TestHost(),
  options: { isDev?: boolean } = {},
): { host: TestHost; shell: Shell; window: TestWindow } {
  const shell = createShell(host, TEST_CONFIG, options);
  shell.openMainWindow();
  const window = host.window("main");
  // No page paints here, so the event is given by hand. A module set up afterwards still gets the
  // window through `onMainWindow`, but has missed this event.
  window.emit("painted");
  return { host, shell, window };
}
