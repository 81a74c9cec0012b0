/**
 * Pages for measuring, spoken to over the browser's own protocol. Those that Playwright opens are watched by it: the
 * browser then decodes every reply a second time, in the page's main thread, and never counts the page as hidden.
 */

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
    for (const script of scripts) {
      await page.send("Page.addScriptToEvaluateOnNewDocument", { source: `(${script})()` });
    }
    await page.go(address);
    return page;
  }

  /** @param {Tools} tools */
  constructor(tools) {
    this.#tools = tools;
  }

  /** The first tab has a size, each later one hides the one before. @param {object} [size] */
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

  /** @param {string} selector */
  async click(selector) {
    const place = await this.run((wanted) => {
      const element = document.querySelector(wanted);
      element.scrollIntoView({ block: "nearest" });
      const { x, y, width, height } = element.getBoundingClientRect();
      return { x: x + width / 2, y: y + height / 2 };
    }, selector);
    for (const type of ["mousePressed", "mouseReleased"]) {
      await this.send("Input.dispatchMouseEvent", { type, ...place, button: "left", clickCount: 1 });
    }
  }

  /** @param {string} key */
  async press(key) {
    await this.send("Input.dispatchKeyEvent", { type: "keyDown", key, text: key });
    await this.send("Input.dispatchKeyEvent", { type: "keyUp", key });
  }

  /** Over the chat list. @param {number} deltaY */
  scroll = (deltaY) =>
    this.send("Input.dispatchMouseEvent", { type: "mouseWheel", x: 200, y: HEIGHT / 2, deltaX: 0, deltaY });

  close = () => this.#tools.send("Target.disposeBrowserContext", { browserContextId: this.#contextId });
}
