/**
 * Pages for measuring, controlled over the browser's own protocol. Pages that Playwright opens can't be measured: the
 * browser decodes every reply a second time in their main thread, and never treats them as hidden.
 */

import { wait } from "./figures.mjs";

/** @typedef {import("@playwright/test").CDPSession} Tools */

const WIDTH = 1280;
const HEIGHT = 800;

export class BenchPage {
  #tools;
  #contextId = "";
  #sessionId = "";
  #calls = 0;

  /**
   * Opens a page in a browser that nobody has used.
   * @param {Tools} tools of the whole browser
   * @param {string} address @param {Array<() => void>} scripts run in every page before its own
   */
  static async open(tools, address, scripts = []) {
    const page = new BenchPage(tools);
    page.#contextId = (await tools.send("Target.createBrowserContext")).browserContextId;
    const targetId = await page.openTab({ width: WIDTH, height: HEIGHT });
    page.#sessionId = (await tools.send("Target.attachToTarget", { targetId })).sessionId;
    await page.send("Page.enable");
    await page.setFocused(true);
    for (const script of [installProbe, ...scripts]) {
      await page.send("Page.addScriptToEvaluateOnNewDocument", { source: `(${script})()` });
    }
    await page.go(address);
    return page;
  }

  /** @param {Tools} tools */
  constructor(tools) {
    this.#tools = tools;
  }

  /** The first tab gets a size; each further tab hides the one before. @param {object} [size] */
  async openTab(size) {
    const target = { url: "about:blank", browserContextId: this.#contextId, ...size };
    return (await this.#tools.send("Target.createTarget", target)).targetId;
  }

  /** @param {string} method @param {object} [params] @returns {Promise<any>} */
  send(method, params = {}) {
    this.#calls += 1;
    const id = this.#calls;
    return new Promise((resolve, reject) => {
      const hear = (/** @type {{sessionId: string, message: string}} */ { sessionId, message }) => {
        const reply = JSON.parse(message);
        if (sessionId !== this.#sessionId || reply.id !== id) return;
        this.#tools.off("Target.receivedMessageFromTarget", hear);
        if (reply.error) reject(new Error(`${method}: ${reply.error.message}`));
        else resolve(reply.result);
      };
      this.#tools.on("Target.receivedMessageFromTarget", hear);
      const message = JSON.stringify({ id, method, params });
      this.#tools.send("Target.sendMessageToTarget", { sessionId: this.#sessionId, message }).catch(reject);
    });
  }

  /** Runs a function in the page. @param {(...input: any[]) => any} act @param {any[]} input @returns {Promise<any>} */
  async run(act, ...input) {
    const expression = `(${act})(...${JSON.stringify(input)})`;
    const params = { expression, awaitPromise: true, returnByValue: true };
    const { result, exceptionDetails } = await this.send("Runtime.evaluate", params);
    if (exceptionDetails) throw new Error(exceptionDetails.exception?.description ?? exceptionDetails.text);
    return result.value;
  }

  /** @param {string} url */
  go = (url) => this.send("Page.navigate", { url });
  /** Whatever window is in front. @param {boolean} enabled */
  setFocused = (enabled) => this.send("Emulation.setFocusEmulationEnabled", { enabled });

  /**
   * Time from the start of the navigation until the element is painted, and the packed scripts loaded by then.
   * @param {string} url @param {string} selector @returns {Promise<{at: number, scriptBytes: number}>}
   */
  async timeLoad(url, selector) {
    await this.go(url);
    return this.run(async (wanted) => {
      const at = await window.probe.whenSeen(wanted);
      const scripts = performance
        .getEntriesByType("resource")
        .filter(({ name, responseEnd }) => name.endsWith(".js") && responseEnd <= at);
      return { at, scriptBytes: scripts.reduce((sum, { encodedBodySize }) => sum + encodedBodySize, 0) };
    }, selector);
  }

  /** The browser's own figures of the page and its process, by name. @returns {Promise<Record<string, number>>} */
  async readMetrics() {
    await this.send("Performance.enable");
    const { metrics } = await this.send("Performance.getMetrics");
    return Object.fromEntries(metrics.map((/** @type {any} */ { name, value }) => [name, value]));
  }

  /** The list holds only the rows near what one sees: others are looked for above, then below. @param {string} selector */
  async click(selector) {
    const find = () =>
      this.run((wanted) => {
        const element = document.querySelector(wanted);
        if (!element) return null;
        element.scrollIntoView({ block: "nearest" });
        const { x, y, width, height } = element.getBoundingClientRect();
        return { x: x + width / 2, y: y + height / 2 };
      }, selector);
    let place = await find();
    for (let step = 0; !place && step < 60; step++) {
      await this.scroll(step < 20 ? -400 : 400);
      await wait(50);
      // rows that have just been drawn may still move
      if (await find()) await wait(100);
      place = await find();
    }
    if (!place) throw new Error(`Nothing to click: ${selector}`);
    for (const type of ["mousePressed", "mouseReleased"]) {
      await this.send("Input.dispatchMouseEvent", { type, ...place, button: "left", clickCount: 1 });
    }
  }

  /** @param {string} key */
  async press(key) {
    await this.send("Input.dispatchKeyEvent", {
      type: "keyDown",
      key,
      ...(key.length === 1 && { text: key }),
    });
    await this.send("Input.dispatchKeyEvent", { type: "keyUp", key });
  }

  /** Over the chat list, or over the open chat. @param {number} deltaY @param {"list" | "chat"} [place] */
  scroll = (deltaY, place = "list") =>
    this.send("Input.dispatchMouseEvent", {
      type: "mouseWheel",
      x: place === "list" ? 200 : WIDTH - 200,
      y: HEIGHT / 2,
      deltaX: 0,
      deltaY,
    });

  close = () => this.#tools.send("Target.disposeBrowserContext", { browserContextId: this.#contextId });
}

/** Watches from inside: runs in each page before its own scripts. */
function installProbe() {
  const channel = new MessageChannel();
  const probe = {
    /** Resolves with the time at which the element was painted and lies on top; the last one that holds the words. */
    async whenSeen(/** @type {string} */ selector, words = "") {
      const isSeen = () => {
        const element = [...document.querySelectorAll(selector)].findLast(
          ({ textContent }) => !words || textContent.includes(words),
        );
        if (!element) return false;
        const { x, y, width, height } = element.getBoundingClientRect();
        return element.contains(document.elementFromPoint(x + width / 2, y + height / 2));
      };
      const startedAt = performance.now();
      let paintedAt = 0;
      do {
        await new Promise((resolve) => requestAnimationFrame(resolve));
        // a message is delivered after the frame in which it was sent
        paintedAt = await new Promise((resolve) => {
          channel.port1.onmessage = () => resolve(performance.now());
          channel.port2.postMessage(null);
        });
        if (paintedAt - startedAt > 60_000) throw new Error(`Never seen: ${selector} ${words}`);
      } while (!isSeen());
      return paintedAt;
    },
    /** Resolves with the time at which the element is in the page. */
    async whenThere(/** @type {string} */ selector) {
      while (!document.querySelector(selector)) await new Promise((resolve) => setTimeout(resolve));
      return performance.now();
    },
    /** Timers that will still go off. */
    timers: new Set(),
    clickedAt: 0,
    pressedAt: 0,
    /** When each frame of the socket came. */
    frames: [],
  };
  Object.assign(window, { probe });

  for (const [start, stop, isOnce] of [
    ["setTimeout", "clearTimeout", true],
    ["setInterval", "clearInterval", false],
  ]) {
    const [startTimer, stopTimer] = [window[start], window[stop]];
    window[start] = (act, delay, ...words) => {
      const timer = startTimer(
        (...given) => {
          if (isOnce) probe.timers.delete(timer);
          act(...given);
        },
        delay,
        ...words,
      );
      probe.timers.add(timer);
      return timer;
    };
    window[stop] = (timer) => {
      probe.timers.delete(timer);
      stopTimer(timer);
    };
  }
  const noteClick = (/** @type {Event} */ { timeStamp }) => Object.assign(probe, { clickedAt: timeStamp });
  // chats open as soon as the mouse goes down, before there is a click; clicks by scripts come without it
  window.addEventListener("pointerdown", noteClick, true);
  window.addEventListener("click", (event) => event.detail === 0 && noteClick(event), true);
  window.addEventListener("keydown", ({ timeStamp }) => Object.assign(probe, { pressedAt: timeStamp }), true);
  window.WebSocket = class extends WebSocket {
    constructor(address, protocols) {
      super(address, protocols);
      this.addEventListener("message", ({ data }) => probe.frames.push({ at: performance.now(), data }));
    }
  };
}

/**
 * Counts the rows of the chat list, of the open chat and of a playlist in which React draws something, through the door
 * that it keeps for its own tools.
 */
export function countDrawn() {
  const hasWorked = (/** @type {any} */ fiber) => !fiber.alternate || (fiber.flags & 1) === 1;
  const isLeft = (/** @type {any} */ fiber) => fiber.alternate?.child === fiber.child;
  const hasWorkIn = (/** @type {any} */ fiber) => {
    if (hasWorked(fiber)) return true;
    if (isLeft(fiber)) return false;
    for (let child = fiber.child; child; child = child.sibling) if (hasWorkIn(child)) return true;
    return false;
  };
  const kindOf = (/** @type {any} */ { memoizedProps: props }) => {
    if (typeof props?.hasPet === "boolean") return "chats";
    if (props?.place && props.keys) return "messages";
    return props?.track && props.onPlay ? "tracks" : null;
  };
  const visit = (/** @type {any} */ fiber) => {
    const kind = kindOf(fiber);
    if (kind) {
      if (!hasWorkIn(fiber)) return;
      window.drawn[kind] += 1;
      window.drawn.rows.add(`${kind} ${fiber.memoizedProps.keys?.[0] ?? fiber.key}`);
      return;
    }
    if (isLeft(fiber)) return;
    for (let child = fiber.child; child; child = child.sibling) visit(child);
  };
  Object.assign(window, {
    /** How often, and which ones. */
    drawn: { chats: 0, messages: 0, tracks: 0, rows: new Set() },
    __REACT_DEVTOOLS_GLOBAL_HOOK__: {
      supportsFiber: true,
      inject: () => 1,
      onCommitFiberRoot: (_, /** @type {any} */ root) => visit(root.current),
      onPostCommitFiberRoot() {},
      onCommitFiberUnmount() {},
    },
  });
}
