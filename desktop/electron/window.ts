/*
 * Carries out the shell's `HostWindow` with an Electron `BrowserWindow`. `openFrame` turns the
 * options into a hidden frame; the constructor then sets the rules for navigation and translates
 * Electron's events into those of `WindowEvents`, all before a caller can load anything. Later
 * calls reach the frame through `#use`, which answers with a fallback once the window is
 * destroyed.
 */
import { join } from "node:path";
import { BrowserWindow, nativeImage } from "electron";
import type { Area, HostWindow, MenuEntry, TaskbarButton, WindowEvents, WindowOptions } from "../host";
import { WindowListeners } from "../window-listeners";
import { buildMenu } from "./menu";

/** Pages of the client and of reports get the whole bridge, the others only their few channels. */
const hasBridge = ({ kind }: WindowOptions) => kind === "main" || kind === "report";

function openFrame(options: WindowOptions): BrowserWindow {
  const { width, height, minWidth, minHeight, position, background, icon, floats } = options;
  // True only on macOS and for a floating window that may take the focus; a toast without focus
  // stays an ordinary window.
  const isMacPlayer = process.platform === "darwin" && floats?.canFocus;
  const window = new BrowserWindow({
    show: false,
    title: options.title,
    width,
    height,
    minWidth,
    minHeight,
    ...position,
    backgroundColor: background,
    icon,
    minimizable: options.isMinimizable ?? !floats,
    ...(floats && {
      frame: false,
      transparent: true,
      hasShadow: false,
      resizable: false,
      maximizable: false,
      fullscreenable: false,
      alwaysOnTop: true,
      skipTaskbar: true,
      movable: floats.canMove,
      focusable: floats.canFocus,
    }),
    // of all windows only a panel lies above full-screen programs while ours keeps its place in the Dock
    ...(isMacPlayer && { type: "panel" }),
    webPreferences: {
      preload: join(__dirname, "electron-page.cjs"),
      additionalArguments: hasBridge(options) ? ["--has-bridge"] : [],
      contextIsolation: true,
      nodeIntegration: false,
      sandbox: true,
      // sounds of new messages ring without a click
      autoplayPolicy: "no-user-gesture-required",
      backgroundThrottling: false,
      devTools: options.hasDevTools ?? false,
    },
  });
  // Being a panel is not enough: the window must also be told to appear on all workspaces, those
  // of full-screen programs included.
  if (isMacPlayer) {
    const skipTransformProcessType = true; // it would take the Dock's icon away, and the player's menu with it
    window.setVisibleOnAllWorkspaces(true, { visibleOnFullScreen: true, skipTransformProcessType });
  }
  if (options.hasDevTools) window.webContents.openDevTools({ mode: "detach" });
  return window;
}

export class ElectronWindow implements HostWindow {
  readonly kind: WindowOptions["kind"];
  readonly frame: BrowserWindow;
  readonly #listeners = new WindowListeners();
  /** The page's process is ended by us, and its end is no crash. */
  #isRestarting = false;
  /**
   * The last buttons given, kept because the "show" handler has to set them again.
   */
  #taskbarButtons: Electron.ThumbarButton[] = [];

  constructor(options: WindowOptions) {
    this.kind = options.kind;
    this.frame = openFrame(options);
    this.#keepInside(options);
    this.#tell();
  }

  #keepInside({ mayLoad, onRefused }: WindowOptions): void {
    const contents = this.frame.webContents;
    // Every new window is denied, whatever its address; `onRefused` learns the address and may
    // open it elsewhere.
    contents.setWindowOpenHandler(({ url }) => {
      onRefused?.(url);
      return { action: "deny" };
    });
    // a browser would ask the user; here nobody does, and the program could neither end nor load a newer client
    contents.on("will-prevent-unload", (event) => event.preventDefault());
    // Raised when the page itself wants to leave, not by `load`, so the shell's own loads skip
    // `mayLoad`. Without a `mayLoad` every such move is refused and reported.
    contents.on("will-navigate", (event) => {
      if (mayLoad?.(event.url)) return;
      event.preventDefault();
      onRefused?.(event.url);
    });
  }

  #tell(): void {
    const { frame } = this;
    const contents = frame.webContents;
    const emit = this.#listeners.emit;
    frame.once("ready-to-show", () => emit("painted"));
    // The listener gets a function that keeps the window open. It must call it while the event is
    // being handled: Electron looks at the answer as soon as the handlers return, so one given
    // after an `await` comes too late.
    frame.on("close", (event) => emit("closing", () => event.preventDefault()));
    frame.on("closed", () => emit("closed"));
    // a hidden window leaves the taskbar, and comes back to it without its buttons
    frame.on("show", () => this.#taskbarButtons.length > 0 && frame.setThumbarButtons(this.#taskbarButtons));
    frame.on("move", () => emit("move"));
    frame.on("unresponsive", () => emit("stalled"));
    frame.on("responsive", () => emit("resumed"));
    contents.on("did-finish-load", () => emit("loaded"));
    // An end caused by `restartPage` is used up here: the flag is cleared, the page loads anew and
    // no `pageGone` goes out. Any later end counts as a crash again.
    contents.on("render-process-gone", (_event, { reason, exitCode }) => {
      if (!this.#isRestarting) return emit("pageGone", reason, exitCode);
      this.#isRestarting = false;
      contents.reload();
    });
    contents.on("console-message", ({ level, message, sourceId, lineNumber }) => {
      // Warnings and plain messages of the page are dropped.
      if (level === "error") emit("consoleError", message, sourceId, lineNumber);
    });
    contents.on("did-fail-load", (_event, code, description, address, isMain) =>
      emit("loadFailed", code, description, address, isMain),
    );
    contents.on("preload-error", (_event, _path, error) => emit("bridgeError", error.message));
    contents.on("context-menu", (_event, params) => {
      const { canUndo, canRedo, canCut, canCopy, canPaste } = params.editFlags;
      // Electron shows no menu by itself. The listener gets what lies under the pointer and can
      // answer with `popUpMenu`.
      emit("menu", {
        x: params.x,
        y: params.y,
        isEditable: params.isEditable,
        can: { undo: canUndo, redo: canRedo, cut: canCut, copy: canCopy, paste: canPaste },
        selection: params.selectionText,
        link: params.linkURL,
        image: params.mediaType === "image" ? params.srcURL : "",
      });
    });
  }

  /** Every call to a window that is gone would throw. */
  #use<Result>(act: (frame: BrowserWindow) => Result, otherwise: Result): Result {
    // `otherwise` is worked out before the call even when it isn't needed, so it should be a plain
    // value without effects.
    return this.isGone() ? otherwise : act(this.frame);
  }

  isGone = () => this.frame.isDestroyed();
  load(address: string): void {
    // a failure comes as an event
    this.#use((frame) => void frame.loadURL(address).catch(() => {}), undefined);
  }
  loadPage(html: string): void {
    // Base64 keeps signs such as "#" and "%" in the page from being read as parts of the address.
    this.load(`data:text/html;charset=utf-8;base64,${Buffer.from(html).toString("base64")}`);
  }
  reload(): void {
    this.#use((frame) => frame.webContents.reload(), undefined);
  }
  restartPage(): void {
    this.#use(({ webContents }) => {
      // A page that has already crashed has no process left to end, so "render-process-gone" would
      // not come. The flag would then stay set and hide the next real crash.
      if (webContents.isCrashed()) return webContents.reload();
      // Set before the process is ended, because the handler of "render-process-gone" reads it to
      // tell this end from a crash.
      this.#isRestarting = true;
      webContents.forcefullyCrashRenderer();
    }, undefined);
  }
  async run(code: string): Promise<unknown> {
    // Being `async`, this also turns a throw into a rejection. A window that is gone gives
    // undefined, the same as code without a result.
    return this.#use((frame) => frame.webContents.executeJavaScript(code), undefined);
  }
  send(channel: string, ...values: unknown[]): void {
    this.#use((frame) => frame.webContents.send(channel, ...values), undefined);
  }
  page() {
    // `crashed` is false here, so a closed window does not look like one whose page needs a
    // restart.
    const gone = { url: "", loading: false, crashed: false, visible: false };
    return this.#use((frame) => {
      const { webContents } = frame;
      return {
        url: webContents.getURL(),
        loading: webContents.isLoading(),
        crashed: webContents.isCrashed(),
        visible: frame.isVisible(),
      };
    }, gone);
  }

  show(): void {
    this.#use((frame) => frame.show(), undefined);
  }
  showWithoutFocus(): void {
    this.#use((frame) => frame.showInactive(), undefined);
  }
  hide(): void {
    this.#use((frame) => {
      if (process.platform !== "darwin" || !frame.isFullScreen()) return frame.hide();
      // from its own full screen a window would leave a black one behind
      frame.once("leave-full-screen", () => frame.hide());
      // Leaving full screen takes a while, so hiding waits for its event; the listener above is
      // added first so that it can't miss it.
      frame.setFullScreen(false);
    }, undefined);
  }
  focus(): void {
    this.#use((frame) => frame.focus(), undefined);
  }
  minimize(): void {
    this.#use((frame) => frame.minimize(), undefined);
  }
  restore(): void {
    this.#use((frame) => frame.restore(), undefined);
  }
  isMinimized = () => this.#use((frame) => frame.isMinimized(), false);
  isVisible = () => this.#use((frame) => frame.isVisible(), false);
  close(): void {
    this.#use((frame) => frame.close(), undefined);
  }
  destroy(): void {
    this.#use((frame) => frame.destroy(), undefined);
  }
  area(): Area {
    return this.#use((frame) => frame.getBounds(), { x: 0, y: 0, width: 0, height: 0 });
  }
  moveTo(x: number, y: number): void {
    // Electron takes whole pixels only, while a reckoned place may have fractions: 100.6 becomes
    // 101.
    this.#use((frame) => frame.setPosition(Math.round(x), Math.round(y)), undefined);
  }

  popUpMenu(entries: MenuEntry[]): void {
    this.#use((window) => buildMenu(entries).popup({ window }), undefined);
  }
  copyImageAt(x: number, y: number): void {
    this.#use((frame) => frame.webContents.copyImageAt(x, y), undefined);
  }
  setTaskbarButtons(buttons: TaskbarButton[]): void {
    // Stored before the frame is touched, so that the "show" handler has the newest buttons even
    // if the window is hidden now. The bitmap carries no header: a `size` of 16 needs 16 × 16 × 4
    // = 1024 bytes in `pixels`.
    this.#taskbarButtons = buttons.map(({ tooltip, icon: { size, pixels }, isEnabled, act }) => ({
      tooltip,
      icon: nativeImage.createFromBitmap(Buffer.from(pixels), { width: size, height: size }),
      flags: [isEnabled ? "enabled" : "disabled"],
      click: act,
    }));
    // An empty list takes the buttons away, and the "show" handler then has nothing to set.
    this.#use((frame) => void frame.setThumbarButtons(this.#taskbarButtons), undefined);
  }
  /**
   * Gives the function that takes `act` off again. It works without `#use`, as it touches only the
   * listeners and not the frame.
   */
  on<Name extends keyof WindowEvents>(name: Name, act: (...values: WindowEvents[Name]) => void): () => void {
    return this.#listeners.on(name, act);
  }
}
