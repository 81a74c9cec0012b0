import { spawn } from "node:child_process";
import { existsSync, mkdirSync, writeFileSync } from "node:fs";
import { dirname, join } from "node:path";
import type { Area } from "../host";
import { DevTools, type OnEvent } from "./devtools";

interface BrowserOptions {
  program: string;
  /** The browser's own folder. */
  folder: string;
  /** Draws without a screen. */
  isHeadless: boolean;
  /** Other programs may look in, too: a flow does. */
  debugPort?: string;
  onEvent: OnEvent;
}

/** Its bubbles for passwords and foreign languages would cover the client. */
const PREFERENCES = { credentials_enable_service: false, translate: { enabled: false } };

function prepareFolder(folder: string): void {
  const file = join(folder, "Default/Preferences");
  if (existsSync(file)) return;
  mkdirSync(dirname(file), { recursive: true });
  writeFileSync(file, JSON.stringify(PREFERENCES));
}

interface TargetInfo {
  targetId: string;
  openerId?: string;
}

/** The page of one window, and the way to it. */
export interface Target {
  targetId: string;
  sessionId: string;
  tools: DevTools;
}

type Awaited = { resolve(target: Target): void; reject(error: Error): void };

/** The browser ends by itself some time after its last window. */
const END_MS = 2000;

/** One running Chromium. Each of our windows is a window of an app in it, without tabs and an address line. */
export class Browser {
  readonly tools: DevTools;
  readonly #options: BrowserOptions;
  readonly #args: string[];
  /** Windows that were asked for and are on their way. */
  readonly #awaited: Awaited[] = [];
  readonly #sessions = new Set<string>();
  readonly #ended: Promise<void>;
  #hasStarted = false;

  constructor(options: BrowserOptions) {
    const { program, folder, isHeadless, debugPort, onEvent } = options;
    this.#options = options;
    prepareFolder(folder);
    this.#args = [
      `--user-data-dir=${folder}`,
      "--no-first-run",
      "--no-default-browser-check",
      // toasts show pictures of a service on this machine, too
      "--disable-features=LocalNetworkAccessChecks",
      // sounds and timers of a window in the background run on time
      "--autoplay-policy=no-user-gesture-required",
      "--disable-background-timer-throttling",
      "--disable-renderer-backgrounding",
      "--disable-backgrounding-occluded-windows",
      // as root the browser refuses to start otherwise, and warns of it in each window
      ...(process.getuid?.() === 0 ? ["--no-sandbox", "--test-type"] : []),
      ...(isHeadless ? ["--headless=new", "--disable-gpu"] : []),
    ];
    const first = isHeadless ? ["--no-startup-window"] : [this.#appOf("OVK")];
    const debug = debugPort ? [`--remote-debugging-port=${debugPort}`] : [];
    let end = () => {};
    this.#ended = new Promise((resolve) => {
      end = resolve;
    });
    this.tools = new DevTools(program, [...this.#args, ...debug, ...first], (method, params, sessionId) => {
      if (method === "Target.attachedToTarget") return this.#take(params);
      if (method === "Target.detachedFromTarget")
        this.#sessions.delete((params as { sessionId: string }).sessionId);
      if (method === "closed") {
        for (const { reject } of this.#awaited.splice(0)) reject(new Error("the browser has closed"));
        end();
      }
      onEvent(method, params, sessionId);
    });
    void this.tools
      .send("Target.setAutoAttach", {
        autoAttach: true,
        waitForDebuggerOnStart: true,
        flatten: true,
        filter: [{ type: "page" }],
      })
      .catch(() => {}); // "closed" says it
  }

  /** A page with a title: for an empty address the browser would open a window with tabs. */
  #appOf(title: string): string {
    return `--app=data:text/html,<title>${encodeURIComponent(title)}</title>`;
  }

  #take({ sessionId, targetInfo }: { sessionId: string; targetInfo: TargetInfo }): void {
    const { targetId, openerId } = targetInfo;
    const awaited = openerId ? undefined : this.#awaited.shift();
    if (awaited) {
      this.#sessions.add(sessionId);
      awaited.resolve({ sessionId, targetId, tools: this.tools });
    } else {
      // opened by a page, which has told us the address already
      void this.tools.send("Target.closeTarget", { targetId }).catch(() => {});
    }
  }

  /** Waits for the end of a browser that has lost its last window: another one in it would end, too. */
  async settle(): Promise<void> {
    const isEnding = this.#hasStarted && this.#sessions.size === 0 && this.#awaited.length === 0;
    if (isEnding) await Promise.race([this.#ended, new Promise((resolve) => setTimeout(resolve, END_MS))]);
  }

  /** Opens a window; its page stays paused until the caller lets it run. */
  openTarget(title: string, { width, height }: Area): Promise<Target> {
    const { program, isHeadless } = this.#options;
    const opened = new Promise<Target>((resolve, reject) => this.#awaited.push({ resolve, reject }));
    if (isHeadless) {
      void this.tools
        .send("Target.createTarget", { url: "about:blank", newWindow: true, width, height })
        .catch(() => {});
    } else if (this.#hasStarted) {
      // the running browser takes it over
      spawn(program, [...this.#args, this.#appOf(title)], { stdio: "ignore" }).on("error", () => {});
    }
    this.#hasStarted = true;
    return opened;
  }
}
