/*
 * Builds a `ShellHost` from a Chromium process, a local page server and the system's own commands.
 * What a page says reaches `receive`, which looks up the act registered for the channel and
 * returns its answer. Browsers are started on demand by `findBrowser`, and anew after one has
 * closed. The server's port and the granted permissions are read at that start, so `whenReady` and
 * `setPermissions` belong before the first window. Leaving goes through `quit`, which closes the
 * windows, and `end`, which closes the browser and exits.
 */
import { spawn } from "node:child_process";
import { existsSync, mkdirSync } from "node:fs";
import { homedir, release, tmpdir } from "node:os";
import { basename, join, parse } from "node:path";
import { messageOf } from "@/platform/errors";
import { version } from "../../package.json";
import type { Area, MenuEntry, Sender, ShellHost } from "../host";
import { readTimes } from "../times";
import { Browser } from "./browser";
import { readClipboard, writeClipboard } from "./clipboard";
import { holdLock } from "./lock";
import type { ShellMessage } from "./messages";
import { PageServer } from "./pages";
import { Terminal } from "./terminal";
import { ChromiumWindow, type Receive } from "./window";

const OPENERS: Partial<Record<NodeJS.Platform, [program: string, ...args: string[]]>> = {
  linux: ["xdg-open"],
  darwin: ["open"],
  win32: ["cmd", "/c", "start", ""],
};

/** Permissions as the browser names them, by what the shell calls them. */
const PERMISSIONS: Record<string, string[]> = {
  media: ["audioCapture", "videoCapture"],
  notifications: ["notifications"],
  "clipboard-read": ["clipboardReadWrite"],
  "clipboard-sanitized-write": ["clipboardSanitizedWrite"],
  "display-capture": ["displayCapture"],
  "screen-wake-lock": ["wakeLockScreen"],
  geolocation: ["geolocation"],
};

/** Quitting waits no longer than this for a browser that hangs. */
const BROWSER_END_MS = 5000;

/** Asked of a page: only pages know which part of the screen is free. */
const SCREEN =
  "({ x: screen.availLeft, y: screen.availTop, width: screen.availWidth, height: screen.availHeight })";

function findUserData(env: NodeJS.ProcessEnv): string {
  const home = homedir();
  const folders: Partial<Record<NodeJS.Platform, string | undefined>> = {
    darwin: join(home, "Library/Application Support"),
    win32: env.APPDATA,
  };
  // macOS never gets as far as `XDG_CONFIG_HOME`, while Windows does when `APPDATA` is unset.
  const folder = folders[process.platform] ?? env.XDG_CONFIG_HOME ?? join(home, ".config");
  return env.VELK_USER_DATA || join(folder, "velk-messenger");
}

/** A browser asks nobody where to: a new name in the folder for downloads. */
function findFreePath(folder: string, name: string): string {
  // `basename` drops any folders in the suggested name, so the file stays in `folder`. If
  // `report.pdf` is taken, the next try is `report (1).pdf`, then `report (2).pdf`.
  const { name: stem, ext } = parse(basename(name) || "OVK");
  for (let count = 0; ; count++) {
    const path = join(folder, count ? `${stem} (${count})${ext}` : stem + ext);
    if (!existsSync(path)) return path;
  }
}

/** The shell in windows of Chromium, for machines without Electron's program. `program` is the browser. */
export function createChromiumHost(program: string, env = process.env): ShellHost {
  const userData = findUserData(env);
  mkdirSync(userData, { recursive: true });
  const downloads = env.XDG_DOWNLOAD_DIR ?? join(homedir(), "Downloads");
  const terminal = new Terminal();
  const pages = new PageServer();
  const windows = new Set<ChromiumWindow>();
  // One act per channel: registering another for the same channel replaces it.
  const heard = new Map<string, (sender: Sender, ...values: unknown[]) => void>();
  const answered = new Map<string, (sender: Sender, ...values: unknown[]) => unknown>();
  const acts = {
    quitting: [] as (() => void)[],
    lastClosed: [] as (() => void)[],
    willQuit: [] as (() => void)[],
  };
  let browser: Browser | null = null;
  let granted: string[] = [];
  // Stands in until a loaded window has told the real one.
  let workArea: Area = { x: 0, y: 0, width: 1280, height: 800 };
  let hasEnded = false;
  let willRestart = false;

  const open = (address: string) => {
    const [opener = "", ...args] = OPENERS[process.platform] ?? [];
    // `BROWSER` wins over the system's opener and gets the address alone. The promise never
    // rejects: a program that can't be started resolves it with the error's message.
    const child = spawn(env.BROWSER ?? opener, [...(env.BROWSER ? [] : args), address], { stdio: "ignore" });
    return new Promise<string>((resolve) => {
      child.on("error", ({ message }) => resolve(message));
      child.on("spawn", () => resolve(""));
    });
  };

  const startBrowser = (): Browser => {
    const started = new Browser({
      program,
      folder: join(userData, "chromium"),
      isHeadless: Boolean(env.OVK_HEADLESS),
      debugPort: env.VELK_DEBUG_PORT,
      onEvent(method, params, sessionId) {
        // Forgotten before the windows hear of it, so that a window opened from now on starts a
        // new browser.
        if (method === "closed") browser = null;
        const lostSession =
          method === "Target.detachedFromTarget" && (params as { sessionId: string }).sessionId;
        // A copy, because the "closed" handler of a window deletes from the set.
        for (const window of [...windows]) {
          if (method === "closed") window.lost();
          else if (lostSession) window.lost(lostSession);
          else window.hear(method, params, sessionId);
        }
      },
    });
    // Sends without waiting; a refusal is ignored.
    const tell = (command: string, params: Record<string, unknown>) =>
      void started.tools.send(command, params).catch(() => {});
    tell("Browser.setDownloadBehavior", { behavior: "allow", downloadPath: downloads });
    // The list is read here only, so a later `setPermissions` takes effect with the next browser.
    tell("Browser.grantPermissions", { origin: `http://localhost:${pages.port}`, permissions: granted });
    return started;
  };

  const findBrowser = async () => {
    await browser?.settle();
    // During the wait the old browser may have closed and set `browser` to null. No `await` stands
    // between this check and the assignment, so two windows opened together share one browser.
    browser ??= startBrowser();
    return browser;
  };

  const receive: Receive = async (window, isTopFrame, { channel, values, question }) => {
    const sender = { window, isTopFrame };
    // Without a number there is nothing to answer, and a channel that nobody hears is passed over.
    if (question === undefined) {
      heard.get(channel)?.(sender, ...values);
      return null;
    }
    // Any failure, a missing act included, becomes an answer with `error`, which the page turns
    // into a rejected promise. Without an answer its question would stay open for good.
    try {
      const act = answered.get(channel);
      if (!act) throw new Error(`nobody answers "${channel}"`);
      return { question, value: (await act(sender, ...values)) ?? null } satisfies ShellMessage;
    } catch (error) {
      return { question, value: null, error: messageOf(error) };
    }
  };

  const end = () => {
    // `quit` can come several times, by signal or from the shell, but the `willQuit` acts must run
    // once.
    if (hasEnded) return;
    hasEnded = true;
    for (const act of acts.willQuit) act();
    const finish = () => {
      if (willRestart) {
        // `process.argv` starts with the path of node and the script, so the same command runs
        // again. Detached and without a reference, it outlives this process.
        const [node = "", ...args] = process.argv;
        spawn(node, args, { stdio: "inherit", detached: true }).unref();
      }
      process.exit(0);
    };
    // Kept in a variable, because "closed" may set `browser` to null before the process exits.
    const program = browser?.tools.process;
    if (!program || program.exitCode !== null) return finish();
    program.on("exit", finish);
    void browser?.tools.send("Browser.close").catch(() => {});
    // Needs no clearing, since `finish` ends this process. A killed browser exits too, so `finish`
    // runs either way.
    setTimeout(() => program.kill("SIGKILL"), BROWSER_END_MS);
  };
  const quit = () => {
    for (const act of acts.quitting) act();
    for (const window of [...windows]) window.close();
    // Only this line leads to `end`. If windows take time to close, the `lastClosed` acts run
    // after the last of them, and ending then takes another call of `quit`.
    if (windows.size === 0) end();
  };
  for (const signal of ["SIGINT", "SIGTERM"]) process.on(signal, quit);

  return {
    platform: process.platform as ShellHost["platform"],
    kernel: release(),
    isPackaged: false,
    version,
    args: process.argv.slice(2),
    executable: process.execPath,
    folders: {
      userData,
      logs: join(userData, "logs"),
      temp: tmpdir(),
      resources: join(__dirname, ".."),
      dist: join(__dirname, "../dist"),
      icons: join(__dirname, "../assets/icons"),
    },
    times: readTimes(false, env),
    // Read anew each time, as this object is made before `pages.start` runs.
    get pageBase() {
      return `http://localhost:${pages.port}/`;
    },
    updater: null,

    locale: () => Intl.DateTimeFormat().resolvedOptions().locale,
    whenReady: () => pages.start(userData),
    holdLock: (onSecondStart) => holdLock(userData, onSecondStart),
    onActivate() {},
    onQuitting: (act) => void acts.quitting.push(act),
    onLastWindowClosed: (act) => void acts.lastClosed.push(act),
    onWillQuit: (act) => void acts.willQuit.push(act),
    quit,
    restartAfterQuit() {
      willRestart = true;
    },

    openWindow(options) {
      // Gets the function and not a browser, because the current one may close and be replaced.
      const window = new ChromiumWindow(findBrowser, options, receive);
      windows.add(window);
      window.on("loaded", async () => {
        // A page that can't answer leaves the last known area in place.
        const found = await window.run(SCREEN).catch(() => null);
        if (found) workArea = found as Area;
      });
      window.on("closed", () => {
        windows.delete(window);
        // While the shell is ending, the last window must not set off these acts again.
        if (windows.size === 0 && !hasEnded) for (const act of acts.lastClosed) act();
      });
      return window;
    },
    servePages(answer) {
      pages.answer = answer;
    },
    onMessage: (channel, act) => void heard.set(channel, act),
    onQuestion: (channel, act) => void answered.set(channel, act),

    setAppMenu: (entries) => terminal.setMenu("app", entries ?? []),
    setDockMenu: (entries: MenuEntry[]) => terminal.setMenu("dock", entries),
    createTray: () => ({ setMenu: (entries) => terminal.setMenu("tray", entries) }),
    registerShortcut: () => true, // the tray's menu has an entry for it
    releaseShortcuts() {},

    readClipboard,
    writeClipboard,
    async askSavePath(_window, { name }) {
      mkdirSync(downloads, { recursive: true });
      return findFreePath(downloads, name);
    },
    nameDownloads() {},
    ask: (_window, { message, detail, buttons }) => terminal.ask(`${message}. ${detail}`, buttons),
    openExternal: (address) => void open(address),
    openFile: open,
    fetch: (address, options) => fetch(address, options),
    workAreas: () => [workArea],

    /** The browser has its own question for a screen. */
    onCapture() {},
    listScreens: async () => [],
    screenAccess: () => "granted",
    openScreenSettings() {},
    setPermissions(isGranted) {
      // One name of the shell can stand for several of the browser's: with only `media` and
      // `geolocation` granted, the list is `audioCapture`, `videoCapture`, `geolocation`.
      granted = Object.entries(PERMISSIONS).flatMap(([name, names]) => (isGranted(name, true) ? names : []));
    },
  };
}
