/**
 * Stands in for Electron where its program can't run, as strict as that about time: some things hold only when they are
 * said before the program is ready, and all others throw until then.
 */
import { EventEmitter } from "node:events";
import { existsSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";

/**
 * Turned on by `whenReady` and never back, so each load of the module plays a single start.
 */
let isReady = false;
/** What was said, in its order. */
export const said: string[] = [];
export const switches = new Map<string, string>();
export const windows: BrowserWindow[] = [];

/**
 * Checks before it records: a call that comes too late throws and leaves no entry in `said`.
 */
function sayEarly(name: string): void {
  if (isReady) throw new Error(`${name} comes too late`);
  said.push(name);
}

function requireReady(name: string): void {
  if (!isReady) throw new Error(`${name} comes too early`);
}

/** Takes every call, once the program is ready. */
const late = (name: string, own: object = {}) =>
  new Proxy(own, {
    // The check runs when a member is read, before any call. After that a member of `own` wins,
    // and any other name gives a function that returns undefined: `Menu.popup` throws early and
    // does nothing later.
    get(target, key) {
      requireReady(`${name}.${String(key)}`);
      return Reflect.get(target, key) ?? (() => undefined);
    },
  });

export const app = Object.assign(new EventEmitter(), {
  isPackaged: false,
  userAgentFallback: "Browser",
  commandLine: {
    getSwitchValue: (name: string) => switches.get(name) ?? "",
    appendSwitch(name: string, value = "") {
      sayEarly("appendSwitch");
      switches.set(name, value);
    },
  },
  getVersion: () => "1.1.43",
  getLocale: () => "en-US",
  getPath: (name: string) => join(tmpdir(), name),
  setPath(name: string, path: string) {
    // A missing folder throws before the time is checked, and nothing is recorded.
    if (!existsSync(path)) throw new Error("there is no such folder");
    sayEarly(`setPath ${name}`);
  },
  // `push` gives the new length, at least 1, so the lock is always held, and asking for it is
  // allowed at any time.
  requestSingleInstanceLock: () => said.push("requestSingleInstanceLock") > 0,
  isReady: () => isReady,
  // The body has no `await`, so the flag turns during the call itself, before the promise is
  // awaited.
  async whenReady() {
    isReady = true;
  },
  quit() {},
});

export class BrowserWindow extends EventEmitter {
  readonly webContents = Object.assign(new EventEmitter(), { setWindowOpenHandler() {} });
  readonly buttons: string[] = [];
  constructor(readonly options: object) {
    super();
    requireReady("a window");
    // Reached only once ready, so a window refused as too early is not listed.
    windows.push(this);
  }
  isDestroyed = () => false;
  loadURL = async (address: string) => void said.push(`loadURL ${address}`);
  setThumbarButtons = (buttons: { tooltip: string }[]) => {
    // Each call adds one string: tooltips "Back" and "Play" become "Back,Play", and an empty list
    // becomes "".
    this.buttons.push(buttons.map(({ tooltip }) => tooltip).join());
    return true;
  };
}

export class Tray extends EventEmitter {
  setToolTip() {}
  setContextMenu() {}
}

export const protocol = {
  registerSchemesAsPrivileged: () => sayEarly("registerSchemesAsPrivileged"),
  handle: () => requireReady("protocol.handle"),
};
export const autoUpdater = new EventEmitter();
export const ipcMain = Object.assign(new EventEmitter(), { handle() {} });
export const globalShortcut = late("globalShortcut", { register: () => true });
export const Menu = late("Menu");
export const nativeImage = late("nativeImage");
export const screen = late("screen");
/**
 * Guarded twice: reading `defaultSession` needs the ready program, and so does reading each member
 * of what it gives.
 */
export const session = late("session", { defaultSession: late("defaultSession") });
/**
 * `fill` puts the same empty object behind all six names, so a member set on one would show on the
 * others.
 */
export const [clipboard, desktopCapturer, dialog, net, shell, systemPreferences] = Array(6).fill({});
