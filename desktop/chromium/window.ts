import { readFileSync } from "node:fs";
import { join } from "node:path";
import { DESKTOP_AGENT_TOKEN } from "@/platform/host";
import type { Area, HostWindow, WindowEvents, WindowOptions } from "../host";
import { WindowListeners } from "../window-listeners";
import type { Browser, Target } from "./browser";
import { LEAVING, type PageMessage, type ShellMessage } from "./messages";

type Frame = { id: string; parentId?: string; url: string };
type Context = { id: number; auxData?: { frameId?: string; isDefault?: boolean } };
type Remote = { value?: unknown; description?: string };

/** Who answers what pages say. */
export type Receive = (
  window: ChromiumWindow,
  isTopFrame: boolean,
  message: PageMessage,
) => Promise<ShellMessage | null>;

/** The empty page that each window begins with. */
const START_PAGE = /^(about:|data:text\/html,<title>)/;

/** For so long after a page began to leave, the browser's question whether it may is answered with yes. */
const LEAVING_MS = 30_000;

/**
 * A window of the browser in the place of one of ours. It can't be hidden, so it is minimised. The browser asks us before
 * it closes one, but not when the user has never touched its page: then a window that the shell keeps comes back minimised
 * and loads its page anew.
 */
export class ChromiumWindow implements HostWindow {
  readonly kind: WindowOptions["kind"];
  readonly #findBrowser: () => Promise<Browser>;
  readonly #options: WindowOptions;
  readonly #receive: Receive;
  readonly #listeners = new WindowListeners();
  /** Null while the browser opens the page, and once the window is gone. */
  #target: Target | null = null;
  /** The client's page has loaded, and not only the empty one that each window begins with. */
  #hasPage = false;
  /** Frames of strangers call, too: each call names its context. */
  readonly #contexts = new Map<number, { isTopFrame: boolean }>();
  /** What the page shows, or is to show. */
  #address = "";
  #area: Area;
  /** False: the system chooses where the window opens. */
  #hasPlace: boolean;
  #isGone = false;
  #isVisible = false;
  #isMinimized = false;
  #isLoading = false;
  #isCrashed = false;
  #hasPainted = false;
  /** The page's process is ended by us, and its end is no crash. */
  #isRestarting = false;
  /** When the page began to give way to another one; 0 while it stays. */
  #leftAt = 0;

  constructor(findBrowser: () => Promise<Browser>, options: WindowOptions, receive: Receive) {
    const { kind, width, height, position = { x: 0, y: 0 } } = options;
    this.#findBrowser = findBrowser;
    this.#options = options;
    this.#receive = receive;
    this.kind = kind;
    this.#area = { ...position, width, height };
    this.#hasPlace = options.position !== undefined;
    void this.#open().catch(() => this.destroy());
  }

  #send<Result = unknown>(method: string, params: object = {}): Promise<Result> {
    if (!this.#target) return Promise.reject(new Error("the window has no page"));
    return this.#target.tools.send<Result>(method, params as Record<string, unknown>, this.#target.sessionId);
  }
  /** For what needs no answer, and fails only when the window is gone. */
  #tell(method: string, params?: object): void {
    void this.#send(method, params).catch(() => {});
  }

  async #open(): Promise<void> {
    const browser = await this.#findBrowser();
    const target = await browser.openTarget(this.#options.title, this.#area);
    if (this.#isGone) {
      await target.tools.send("Target.closeTarget", { targetId: target.targetId });
      return;
    }
    this.#target = target;
    const { userAgent } = await target.tools.send<{ userAgent: string }>("Browser.getVersion");
    const about = {
      hasBridge: this.kind === "main" || this.kind === "report",
      platform: process.platform,
    };
    const script = readFileSync(join(__dirname, "chromium-page.cjs"), "utf8");
    await Promise.all([
      this.#send("Page.enable"),
      this.#send("Runtime.enable"),
      this.#send("Log.enable"),
      this.#send("Inspector.enable"),
      this.#send("Fetch.enable", { patterns: [{ resourceType: "Document" }] }),
      this.#send("Emulation.setUserAgentOverride", { userAgent: `${userAgent} ${DESKTOP_AGENT_TOKEN}` }),
      this.#send("Runtime.addBinding", { name: "ovkSay" }),
      this.#send("Page.addScriptToEvaluateOnNewDocument", {
        source: `{ const ovkWindow = ${JSON.stringify(about)}; ${script} }`,
      }),
      this.#send("Runtime.runIfWaitingForDebugger"),
    ]);
    this.#place();
    if (this.#address) this.load(this.#address);
  }

  /** An event of this window's page, or nothing for another's. */
  hear(method: string, params: never, sessionId: string): void {
    if (!this.#target || sessionId !== this.#target.sessionId) return;
    (this.#events[method] as ((params: never) => void) | undefined)?.(params);
  }

  readonly #events: Record<string, (params: never) => void> = {
    "Runtime.executionContextCreated": ({ context: { id, auxData } }: { context: Context }) => {
      const isTopFrame = Boolean(auxData?.isDefault) && auxData?.frameId === this.#target?.targetId;
      this.#contexts.set(id, { isTopFrame });
    },
    "Runtime.executionContextsCleared": () => this.#contexts.clear(),
    "Runtime.bindingCalled": async (call: { payload: string; executionContextId: number }) => {
      const context = this.#contexts.get(call.executionContextId);
      const message = JSON.parse(call.payload) as PageMessage;
      if (message.channel === LEAVING) {
        this.#leftAt = Date.now();
        return;
      }
      const answer = await this.#receive(this, context?.isTopFrame ?? false, message);
      if (answer) this.#say(answer, call.executionContextId);
    },
    "Page.frameNavigated": ({ frame }: { frame: Frame }) => {
      if (frame.parentId || START_PAGE.test(frame.url)) return;
      this.#hasPage = true;
      this.#address = frame.url;
      this.#isCrashed = false;
      this.#leftAt = 0;
    },
    "Page.navigatedWithinDocument": ({ frameId, url }: { frameId: string; url: string }) => {
      if (frameId === this.#target?.targetId) this.#address = url;
    },
    "Page.frameStartedLoading": ({ frameId }: { frameId: string }) => {
      if (frameId === this.#target?.targetId) this.#isLoading = true;
    },
    "Page.loadEventFired": () => {
      this.#isLoading = false;
      if (this.#hasPage) this.#loaded();
    },
    "Page.javascriptDialogOpening": ({ type }: { type: string }) => {
      if (type !== "beforeunload") return; // the browser shows the others
      const isLeaving = Date.now() - this.#leftAt < LEAVING_MS;
      this.#tell("Page.handleJavaScriptDialog", { accept: isLeaving });
      if (!isLeaving) this.close();
    },
    "Page.windowOpen": ({ url }: { url: string }) => this.#options.onRefused?.(url),
    "Fetch.requestPaused": (request: { requestId: string; frameId: string; request: { url: string } }) =>
      this.#judge(request.requestId, request.frameId, request.request.url),
    "Inspector.targetCrashed": () => {
      this.#isCrashed = true;
      if (!this.#isRestarting) return this.#listeners.emit("pageGone", "crashed", 0);
      this.#isRestarting = false;
      this.load(this.#address);
    },
    "Runtime.consoleAPICalled": ({ type, args }: { type: string; args: Remote[] }) => {
      if (type !== "error") return;
      const words = args.map(({ value, description }) => description ?? String(value));
      this.#listeners.emit("consoleError", words.join(" "), "", 0);
    },
    "Runtime.exceptionThrown": ({ exceptionDetails: thrown }: { exceptionDetails: Thrown }) =>
      this.#listeners.emit(
        "consoleError",
        thrown.exception?.description ?? thrown.text,
        thrown.url ?? "",
        thrown.lineNumber,
      ),
    "Log.entryAdded": ({ entry }: { entry: { level: string; text: string; url?: string } }) => {
      if (entry.level === "error") this.#listeners.emit("consoleError", entry.text, entry.url ?? "", 0);
    },
  };

  #loaded(): void {
    if (!this.#hasPainted) {
      this.#hasPainted = true;
      this.#listeners.emit("painted");
    }
    this.#listeners.emit("loaded");
  }

  /** Only the page itself is judged: its frames lead where the page's own policy lets them. */
  #judge(requestId: string, frameId: string, address: string): void {
    const isOurs = frameId !== this.#target?.targetId || address === this.#address;
    if (isOurs || this.#options.mayLoad?.(address)) {
      this.#tell("Fetch.continueRequest", { requestId });
      return;
    }
    this.#tell("Fetch.failRequest", { requestId, errorReason: "Aborted" });
    this.#leftAt = 0;
    this.#options.onRefused?.(address);
  }

  #say(message: ShellMessage, contextId?: number): void {
    this.#tell("Runtime.evaluate", {
      expression: `globalThis.ovkHear?.(${JSON.stringify(message)})`,
      ...(contextId !== undefined && { contextId }),
    });
  }

  /** The page is gone without our doing. */
  lost(sessionId?: string): void {
    if (!this.#target || (sessionId !== undefined && sessionId !== this.#target.sessionId)) return;
    this.#target = null;
    this.#hasPage = false;
    this.#contexts.clear();
    let isKept = false;
    this.#listeners.emit("closing", () => {
      isKept = true;
    });
    if (isKept) void this.#open().catch(() => this.destroy());
    else this.destroy();
  }

  #place(): void {
    const { x, y, width, height } = this.#area;
    // a new one stays where it is until it has something to show: minimised it would draw nothing
    const isShown = (this.#isVisible || !this.#hasPainted) && !this.#isMinimized;
    const target = this.#target;
    if (!target) return;
    const move = async () => {
      const { tools } = target;
      const { windowId } = await tools.send<{ windowId: number }>("Browser.getWindowForTarget", {
        targetId: target.targetId,
      });
      // the browser refuses a state and a position in one call
      const state = isShown ? "normal" : "minimized";
      await tools.send("Browser.setWindowBounds", { windowId, bounds: { windowState: state } });
      if (isShown) {
        const bounds = { width, height, ...(this.#hasPlace && { left: x, top: y }) };
        await tools.send("Browser.setWindowBounds", { windowId, bounds });
      }
    };
    void move().catch(() => {});
  }

  isGone = () => this.#isGone;
  load(address: string): void {
    this.#address = address;
    this.#isCrashed = false;
    this.#leftAt = Date.now();
    void this.#send<{ errorText?: string }>("Page.navigate", { url: address }).then(
      ({ errorText }) => errorText && this.#listeners.emit("loadFailed", -2, errorText, address, true),
      () => {}, // it loads once there is a page
    );
  }
  loadPage(html: string): void {
    this.load(`data:text/html;charset=utf-8;base64,${Buffer.from(html).toString("base64")}`);
  }
  reload(): void {
    this.#leftAt = Date.now();
    if (this.#isCrashed) this.load(this.#address);
    else this.#tell("Page.reload");
  }
  restartPage(): void {
    if (this.#isCrashed) {
      this.load(this.#address);
      return;
    }
    this.#isRestarting = true;
    this.#tell("Page.crash");
  }
  async run(code: string): Promise<unknown> {
    if (!this.#target) return undefined;
    const { result, exceptionDetails } = await this.#send<{ result: Remote; exceptionDetails?: Thrown }>(
      "Runtime.evaluate",
      { expression: code, awaitPromise: true, returnByValue: true },
    );
    if (exceptionDetails) throw new Error(exceptionDetails.text);
    return result.value;
  }
  send(channel: string, ...values: unknown[]): void {
    this.#say({ channel, values });
  }
  page = () => ({
    url: this.#address,
    loading: this.#isLoading,
    crashed: this.#isCrashed,
    visible: this.#isVisible,
  });

  show(): void {
    this.#isVisible = true;
    this.#place();
  }
  showWithoutFocus(): void {
    this.show();
  }
  hide(): void {
    this.#isVisible = false;
    this.#place();
  }
  focus(): void {
    this.#tell("Page.bringToFront");
  }
  minimize(): void {
    this.#isMinimized = true;
    this.#place();
  }
  restore(): void {
    this.#isMinimized = false;
    this.#place();
  }
  isMinimized = () => this.#isMinimized;
  isVisible = () => this.#isVisible && !this.#isGone;
  close(): void {
    if (this.#isGone) return;
    let isKept = false;
    this.#listeners.emit("closing", () => {
      isKept = true;
    });
    if (!isKept) this.destroy();
  }
  destroy(): void {
    if (this.#isGone) return;
    this.#isGone = true;
    const target = this.#target;
    this.#target = null;
    void target?.tools.send("Target.closeTarget", { targetId: target.targetId }).catch(() => {});
    this.#listeners.emit("closed");
  }
  area = () => this.#area;
  moveTo(x: number, y: number): void {
    this.#area = { ...this.#area, x, y };
    this.#hasPlace = true;
    this.#place();
  }

  /** The browser shows menus of its own. */
  popUpMenu(): void {}
  copyImageAt(): void {}
  setTaskbarButtons(): void {}

  on<Name extends keyof WindowEvents>(name: Name, act: (...values: WindowEvents[Name]) => void): () => void {
    return this.#listeners.on(name, act);
  }
}

interface Thrown {
  text: string;
  url?: string;
  lineNumber: number;
  exception?: Remote;
}
