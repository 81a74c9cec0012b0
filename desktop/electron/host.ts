/*
 * Implements the shell's host on Electron's main process. What must be said before the program is
 * ready is said first, while the host is being created; the object returned afterwards maps each
 * request of the shell to Electron calls. The windows it opens are kept in one set until they
 * close, and that set decides which window a message came from and which one a dialog belongs to.
 * Pages, permissions, downloads and screen capture are wired up only when the shell hands over its
 * callbacks.
 */
import { mkdirSync } from "node:fs";
import { release } from "node:os";
import { join, resolve } from "node:path";
import {
  app,
  autoUpdater,
  clipboard,
  desktopCapturer,
  dialog,
  globalShortcut,
  type IpcMainEvent,
  type IpcMainInvokeEvent,
  ipcMain,
  Menu,
  nativeImage,
  net,
  protocol,
  screen,
  session,
  shell as system,
  systemPreferences,
  Tray,
} from "electron";
import { DESKTOP_AGENT_TOKEN } from "@/platform/host";
import { headersOf } from "../../scripts/static-files.mjs";
import type { HostWindow, Sender, ShellHost } from "../host";
import { readTimes } from "../times";
import { buildMenu } from "./menu";
import { createUpdater } from "./updater";
import { ElectronWindow } from "./window";

const PAGE_BASE = "app://velk/";
const SCREEN_SETTINGS = "x-apple.systempreferences:com.apple.preference.security?Privacy_ScreenCapture";

/** A call shares the computer's sound along with the screen; Windows needs none of them. */
const SOUND_FEATURES: Partial<Record<NodeJS.Platform, string[]>> = {
  darwin: ["MacLoopbackAudioForScreenShare", "MacSckSystemAudioLoopbackOverride"],
  linux: ["PulseaudioLoopbackForScreenShare"],
};

/** Whatever holds only when it is said before the program is ready. */
function prepare({ VELK_USER_DATA, VELK_DEBUG_PORT }: NodeJS.ProcessEnv): void {
  // before the lock, which lies in it; at the first start there is none, and a missing folder is refused
  const userData = resolve(VELK_USER_DATA || join(app.getPath("appData"), "velk-messenger"));
  mkdirSync(userData, { recursive: true });
  app.setPath("userData", userData);
  const { commandLine } = app;
  // timers and sounds of a window in the background run on time
  commandLine.appendSwitch("disable-background-timer-throttling");
  commandLine.appendSwitch("disable-renderer-backgrounding");
  commandLine.appendSwitch("disable-backgrounding-occluded-windows");
  if (VELK_DEBUG_PORT) commandLine.appendSwitch("remote-debugging-port", VELK_DEBUG_PORT);
  // A second `enable-features` replaces the first, so the list from the command line is merged in.
  // On Linux "A,B" becomes "A,B,PulseaudioLoopbackForScreenShare". Without the switch, splitting
  // yields one empty name, which the filter drops; on Windows nothing is then left and no switch
  // is added.
  const features = [
    ...commandLine.getSwitchValue("enable-features").split(","),
    ...(SOUND_FEATURES[process.platform] ?? []),
  ].filter(Boolean);
  if (features.length > 0) commandLine.appendSwitch("enable-features", features.join(","));
  const privileges = { standard: true, secure: true, supportFetchAPI: true, corsEnabled: true, stream: true };
  // Electron takes this only before it is ready. As a standard scheme, "app" has addresses with a
  // host, and relative links and storage work as they do for web pages.
  protocol.registerSchemesAsPrivileged([{ scheme: "app", privileges }]);
  // the client's splash and the list of devices look for it
  app.userAgentFallback += ` ${DESKTOP_AGENT_TOKEN}/${app.getVersion()}`;
}

function findLogs(): string | null {
  try {
    return app.getPath("logs");
  } catch {
    return null;
  }
}

/** Scheme and host; the `origin` of an address says nothing for schemes of our own. */
function siteOf(address: string): string | null {
  const { protocol: scheme, host } = URL.canParse(address) ? new URL(address) : {};
  return host ? `${scheme}//${host}` : null;
}

export function createElectronHost(env = process.env): ShellHost {
  // Must precede the object below, whose `folders.userData` reads the path that is set here.
  prepare(env);
  const windows = new Set<ElectronWindow>();
  // Finds the window by identity. For null, a closed window or one this host didn't open it gives
  // undefined, and dialogs then open without a parent.
  const frameOf = (window: HostWindow | null) =>
    [...windows].find((other) => other === window && !other.isGone())?.frame;

  // Gives null when no open window owns the calling page, or when the calling frame is already
  // gone. `isGone` is asked first, so that a closed window's contents aren't touched.
  const senderOf = ({ sender, senderFrame }: IpcMainEvent | IpcMainInvokeEvent): Sender | null => {
    const window = [...windows].find((other) => !other.isGone() && other.frame.webContents === sender);
    return window && senderFrame ? { window, isTopFrame: senderFrame.parent === null } : null;
  };

  return {
    platform: process.platform as ShellHost["platform"],
    kernel: release(),
    isPackaged: app.isPackaged,
    version: app.getVersion(),
    args: process.argv.slice(1),
    executable: process.execPath,
    folders: {
      userData: app.getPath("userData"),
      logs: findLogs(),
      temp: app.getPath("temp"),
      resources: process.resourcesPath,
      dist: join(__dirname, "../dist"),
      icons: join(__dirname, "../assets/icons"),
    },
    times: readTimes(app.isPackaged, env),
    pageBase: PAGE_BASE,
    updater: createUpdater(env.VELK_UPDATE_URL),

    locale: () => (app.isReady() ? app.getLocale() : null),
    whenReady: () => app.whenReady(),
    async holdLock(onSecondStart) {
      // The listener is in place before the lock is asked for. A false result means another
      // instance holds the lock, and that instance gets the event.
      app.on("second-instance", onSecondStart);
      return app.requestSingleInstanceLock();
    },
    onActivate: (act) => void app.on("activate", act),
    onQuitting(act) {
      // When an update is installed, Electron closes the windows before it emits "before-quit", so
      // the updater's own event is needed to hear of it in time. Both can fire in one quit, so
      // `act` must bear a second call.
      app.on("before-quit", act);
      autoUpdater.on("before-quit-for-update", act);
    },
    onLastWindowClosed: (act) => void app.on("window-all-closed", act),
    onWillQuit: (act) => void app.on("will-quit", act),
    quit: () => app.quit(),
    // Only books the new start: it happens once this process exits, so a quit has to follow.
    restartAfterQuit: () => app.relaunch(),

    openWindow(options) {
      const window = new ElectronWindow(options);
      windows.add(window);
      window.on("closed", () => windows.delete(window));
      return window;
    },
    servePages(answer) {
      // Electron handles protocols only once it is ready. If `answer` rejects, the page's request
      // fails.
      protocol.handle("app", async ({ url }) => {
        const { body, type } = await answer(url);
        return new Response(body as BodyInit, { headers: headersOf(type) });
      });
    },

    onMessage(channel, act) {
      ipcMain.on(channel, (event, ...values) => {
        const sender = senderOf(event);
        // A message from an unknown sender is dropped in silence, as nobody waits for a reply.
        if (sender) act(sender, ...values);
      });
    },
    onQuestion(channel, act) {
      ipcMain.handle(channel, (event, ...values) => {
        const sender = senderOf(event);
        // Here a page does wait: the error rejects its promise. Electron allows one handler per
        // channel, so a second registration throws.
        if (!sender) throw new Error(`nobody asked "${channel}"`);
        return act(sender, ...values);
      });
    },

    setAppMenu: (entries) => Menu.setApplicationMenu(entries && buildMenu(entries)),
    // `app.dock` exists on macOS only.
    setDockMenu: (entries) => app.dock?.setMenu(buildMenu(entries)),
    createTray({ icon, tooltip, onClick }) {
      const image = nativeImage.createFromPath(icon);
      const tray = new Tray(process.platform === "darwin" ? image.resize({ width: 18, height: 18 }) : image);
      tray.setToolTip(tooltip);
      tray.on("click", onClick);
      tray.on("double-click", onClick);
      // This closure keeps the tray referenced; a tray that is garbage collected vanishes from the
      // screen.
      return { setMenu: (entries) => tray.setContextMenu(buildMenu(entries)) };
    },
    // Gives false when the keys couldn't be had, for example because another program holds them.
    registerShortcut: (keys, act) => globalShortcut.register(keys, act),
    // without a ready program there are none, and asking throws
    releaseShortcuts: () => app.isReady() && globalShortcut.unregisterAll(),

    readClipboard: () => clipboard.readText(),
    writeClipboard: (text) => void clipboard.writeText(text),
    async askSavePath(window, { name, title, button }) {
      const options = { defaultPath: name, title, buttonLabel: button };
      const frame = frameOf(window);
      const { canceled, filePath } = await (frame
        ? dialog.showSaveDialog(frame, options)
        : dialog.showSaveDialog(options));
      return canceled ? null : filePath;
    },
    nameDownloads(texts) {
      session.defaultSession.on("will-download", (_event, item) => {
        // Asked anew for each download, so the words can change while the program runs.
        const { title, button } = texts();
        item.setSaveDialogOptions({ title, buttonLabel: button, defaultPath: item.getFilename() });
      });
    },
    async ask(window, { message, detail, buttons, cancel, default: defaultId }) {
      const options = { type: "warning", message, detail, buttons, cancelId: cancel, defaultId } as const;
      const frame = frameOf(window);
      const { response } = await (frame
        ? dialog.showMessageBox(frame, options)
        : dialog.showMessageBox(options));
      return response;
    },
    openExternal: (address) => void system.openExternal(address).catch(() => {}),
    openFile: (path) => system.openPath(path),
    fetch: (address, options) => net.fetch(address, options),

    workAreas() {
      const primary = screen.getPrimaryDisplay();
      const others = screen.getAllDisplays().filter(({ id }) => id !== primary.id);
      // The primary display comes first, whatever order Electron lists them in.
      return [primary, ...others].map(({ workArea }) => workArea);
    },

    onCapture(act) {
      session.defaultSession.setDisplayMediaRequestHandler(({ audioRequested }, answer) =>
        act({ wantsSound: audioRequested }, (choice) => {
          // a record without streams would be an error of ours
          if (!choice) return answer(null);
          const video = { id: choice.sourceId, name: choice.sourceId };
          // Without sound the spread adds no `audio` key at all.
          answer({ video, ...(choice.withSound && { audio: "loopback" }) });
        }),
      );
    },
    async listScreens(thumbnailSize) {
      const sources = await desktopCapturer.getSources({
        types: ["screen", "window"],
        thumbnailSize,
        fetchWindowIcons: true,
      });
      // A missing or empty picture becomes null instead of a data address with nothing in it.
      const draw = (image?: Electron.NativeImage) => (image && !image.isEmpty() ? image.toDataURL() : null);
      return sources.map(({ id, name, thumbnail, appIcon }) => ({
        id,
        name,
        thumb: draw(thumbnail),
        icon: draw(appIcon),
      }));
    },
    screenAccess() {
      if (process.platform !== "darwin") return "granted";
      const status = systemPreferences.getMediaAccessStatus("screen");
      // Only macOS is asked; its "unknown" is folded into "not-determined", and other statuses
      // pass through.
      return status === "unknown" ? "not-determined" : status;
    },
    openScreenSettings() {
      if (process.platform === "darwin") void system.openExternal(SCREEN_SETTINGS).catch(() => {});
    },
    setPermissions(isGranted) {
      // True when the asker has the same scheme and host as the page in the window, so a frame
      // from another host is no client. The null test matters: two addresses without a host would
      // otherwise count as equal.
      const isClient = (contents: Electron.WebContents | null, address: string) =>
        contents !== null && siteOf(address) !== null && siteOf(address) === siteOf(contents.getURL());
      session.defaultSession.setPermissionRequestHandler((contents, permission, answer, { requestingUrl }) =>
        answer(isGranted(permission, isClient(contents, requestingUrl))),
      );
      // Pages also query permissions without requesting them; both handlers use the same rule, so
      // the two answers agree.
      session.defaultSession.setPermissionCheckHandler((contents, permission, origin) =>
        isGranted(permission, isClient(contents, origin)),
      );
    },
  };
}
