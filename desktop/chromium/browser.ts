import { spawn } from "node:child_process";
import { existsSync, mkdirSync, writeFileSync } from "node:fs";
import { dirname, join } from "node:path";
import type { Area } from "../host";
import { DevTools, type OnEvent } from "./devtools";

export interface BrowserOptions {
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

export interface Target {
  targetId: string;
  sessionId: string;
}

type Act = (target: Target) => void;

/** One running Chromium. Each of our windows is a window of an app in it, without tabs and an address line. */
export class Browser {
  readonly tools: DevTools;
  readonly #options: BrowserOptions;
  readonly #args: string[];
  /** Windows that were asked for and are on their way. */
  readonly #awaited: Act[] = [];
  #hasStarted = false;

  constructor(options: BrowserOptions) {
    const { program, folder, isHeadless, debugPort, onEvent } = options;
    this.#options = options;
    prepareFolder(folder);
    this.#args = [
      `--user-data-dir=${folder}`,
      "--no-first-run",
      "--no-default-browser-check",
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
    this.tools = new DevTools(program, [...this.#args, ...debug, ...first], (method, params, sessionId) => {
      if (method === "Target.attachedToTarget") this.#take(params);
      else onEvent(method, params, sessionId);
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

  /** With an empty page in its place the window would have tabs. */
  #appOf(title: string): string {
    return `--app=data:text/html,<title>${encodeURIComponent(title)}</title>`;
  }

  #take({ sessionId, targetInfo }: { sessionId: string; targetInfo: TargetInfo }): void {
    const { targetId, openerId } = targetInfo;
    const act = openerId ? undefined : this.#awaited.shift();
    if (act) act({ sessionId, targetId });
    // opened by a page, which has told us the address already
    else void this.tools.send("Target.closeTarget", { targetId }).catch(() => {});
  }

  /** Its page waits until it is let run. */
  openTarget(title: string, { width, height }: Area): Promise<Target> {
    const { program, isHeadless } = this.#options;
    const opened = new Promise<Target>((resolve) => this.#awaited.push(resolve));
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
