/*
 * Checks the report from both sides without a browser. The first tests run `setUpReportWindow` on
 * a test shell, where `onRun` plays the main window's page. The later ones take the script out of
 * the built HTML and run it with a small made-up page, whose `fetch` uses up a list of prepared
 * answers in order. The number of requests then shows how far the sending went.
 */
import { readFileSync } from "node:fs";
import { afterEach, describe, expect, it, vi } from "vitest";
import { startTestShell } from "../test-host";
import { setUpReportWindow } from ".";
import { reportPage } from "./page";

// One test stops the clock; the others need real timers, since a page that hangs is given up by
// `setTimeout`.
afterEach(() => void vi.useRealTimers());

/**
 * The short `reportMs` keeps the hanging cases quick. `windows` leaves out the main window and
 * report windows already gone.
 */
function startReports() {
  const started = startTestShell();
  const { host } = started;
  host.times.reportMs = 20;
  const report = setUpReportWindow(started.shell, () => ({ ota: false, builtinBuild: 7 }));
  const windows = () => host.windows.filter((window) => window.kind === "report" && !window.isGone());
  return { ...started, report, windows };
}
/**
 * A page that hangs: the promise never settles, so the timer in `askPage` wins the race with
 * "timeout".
 */
const never = () => new Promise(() => {});

describe("a report from the menu", () => {
  it("opens the client's own dialog where the page answers", async () => {
    const { report, windows, window } = startReports();
    // Hidden first, so that being visible at the end proves that `open` brought the main window
    // back.
    window.hide();
    let hasAsked = false;
    // The code is run as an expression with `globalThis` as a parameter, so it finds this `page`
    // and not the real global object.
    window.onRun = (code) => {
      const page = { __velkReport: () => (hasAsked = true) };
      return new Function("globalThis", `return ${code}`)(page);
    };
    await report.open();
    expect([hasAsked, window.isVisible(), windows().length]).toEqual([true, true, 0]);
  });

  it.each([
    ["hangs", never],
    ["fails", () => Promise.reject(new Error("no page"))],
    ["has no dialog", (code: string) => new Function("globalThis", `return ${code}`)({})],
  ])("opens the shell's window, once, when the page %s", async (_how, onRun) => {
    const { report, windows, window } = startReports();
    window.onRun = onRun;
    await report.open();
    // The second call finds the window still open and only focuses it, hence one window with a
    // single load.
    await report.open();
    expect(windows()).toHaveLength(1);
    expect(windows()[0]).toMatchObject({ hasFocus: true, loads: ["app://velk/__report.html?lang=ru"] });
  });

  it("reloads a page that answers, ends one that hangs, and makes a window where there is none", async () => {
    const { report, window, host } = startReports();
    await report.reloadMain();
    // From here the page hangs, so the question times out and the page is restarted instead of
    // reloaded.
    window.onRun = never;
    await report.reloadMain();
    expect(window.loads).toEqual(["app://velk/", "reload", "restart"]);
    // With no main window left there is nothing to ask or reload; the shell makes a new one, which
    // loads the client afresh.
    window.destroy();
    await report.reloadMain();
    expect(host.window("main").loads).toEqual(["app://velk/"]);
  });
});

it("page errors of a burst reach the log twenty times, and the report with the newest forty, without the session", async () => {
  // A clock stopped at zero makes the time stamps and the end of the burst exact.
  vi.useFakeTimers({ now: 0 });
  const { window, shell, windows, report } = startReports();
  // A crashed page isn't asked, so `open` goes straight to the shell's window, whose page can then
  // ask for `report-info`.
  window.state.crashed = true;
  await report.open();
  window.emit("loadFailed", -3, "ERR_ABORTED", "app://velk/", true);
  for (let number = 1; number <= 100; number++) {
    window.emit("consoleError", `WebSocket wss://s/?token=eyJsecret failed ${number}`, "app://velk/a.js", 7);
  }
  // The burst began at 0 and ends at 60 000; that very moment already belongs to the next one, so
  // this error is logged again.
  vi.setSystemTime(60_000);
  window.emit("loadFailed", -105, "ERR_NAME_NOT_RESOLVED", `https://x/${"y".repeat(200)}`, false);

  const info = (await windows()[0]!.ask("report-info")) as { pageErrors: string[]; mainLog: string };
  expect(info).toMatchObject({ ota: { builtinBuild: 7 }, window: { crashed: true }, lang: "ru" });
  expect(info.pageErrors).toHaveLength(40);
  expect(info.pageErrors.slice(-2)).toEqual([
    "1970-01-01T00:00:00.000Z [console] WebSocket wss://s/?token=*** failed 100 (/a.js:7)",
    `1970-01-01T00:01:00.000Z [load] -105 ERR_NAME_NOT_RESOLVED sub https://x/${"y".repeat(110)}`,
  ]);
  // Twenty of the hundred console errors, plus the one of the new burst.
  expect(info.mainLog.match(/ page /g)).toHaveLength(21);
  expect(info.mainLog).toBe(readFileSync(shell.logFile, "utf8"));
});

/** Runs the page's script on as much of a page as it uses. */
function openReportPage({ lang = "en", stored = {} as Record<string, string>, answers = [] as unknown[] }) {
  const html = reportPage(["https://one", "https://two", "https://three"]);
  // The first script holds the values as JSON, the second is the program itself.
  const scripts = [...html.matchAll(/<script[^>]*>([\s\S]*?)<\/script>/g)].map(([, code]) => code!);
  const elements: Record<string, Record<string, unknown>> = { values: { textContent: scripts[0] } };
  const storage = new Map(Object.entries(stored));
  const requests: { address: string; token?: string; body: unknown }[] = [];
  const sent: unknown[] = [];
  const page = {
    document: {
      documentElement: {},
      // An element is made when first asked for and then kept, so the tests see the texts and
      // click handlers that the script put on it.
      getElementById: (id: string) => (elements[id] ??= { value: "", setAttribute() {} }),
    },
    location: { search: `?lang=${lang}` },
    navigator: { userAgent: "test" },
    localStorage: {
      getItem: (key: string) => storage.get(key) ?? null,
      setItem: (key: string, value: string) => storage.set(key, value),
    },
    globalThis: {
      desktopBridge: {
        reportInfo: async () => ({ mainLog: "main", pageErrors: ["a", "b"], ota: {}, window: null, lang }),
        reportSent: (id: unknown) => sent.push(id),
      },
    },
    fetch: async (
      address: string,
      { headers, body }: { headers?: Record<string, string>; body: unknown },
    ) => {
      requests.push({ address, token: headers?.Authorization, body });
      // A number gives an empty answer with that status, an error stands for a failed connection,
      // and anything else is the JSON of a 200.
      const answer = answers.shift();
      if (typeof answer === "number") return new Response("{}", { status: answer });
      if (answer instanceof Error) throw answer;
      return Response.json(answer);
    },
  };
  // The names become parameters that hide the real globals; what isn't among them, such as
  // `FormData`, comes from Node.
  new Function(...Object.keys(page), scripts[1]!)(...Object.values(page));
  return {
    elements,
    storage,
    requests,
    sent,
    send: async (words = "") => {
      elements.description!.value = words;
      await (elements.send!.onclick as () => Promise<void>)();
      return elements.status!.textContent;
    },
  };
}

describe("the report's own page", () => {
  it("sends what the user wrote with all logs, and thanks once", async () => {
    const page = openReportPage({
      stored: { access_token: "key", "velk:crashlog": "page log" },
      answers: [{ id: 12 }],
    });
    expect(await page.send("  It froze ")).toBe("Sent, thank you!");
    expect(page.elements.send!.disabled).toBe(true);
    expect(page.sent).toEqual([12]);
    const [{ address, token, body }] = page.requests as [{ address: string; token: string; body: FormData }];
    expect([address, token]).toEqual(["https://one/api/bugreports/", "Bearer key"]);
    expect(body.get("description")).toBe(
      "It froze\n\nОтчёт из меню компьютера: окно OVK не отвечало (электронная оболочка)",
    );
    expect(body.get("log")).toBe(
      "=== журнал страницы (последний сохранённый) ===\npage log\n\n=== ошибки страницы (оболочка) ===\na\nb\n\n=== журнал оболочки (main.log) ===\nmain",
    );
    expect(JSON.parse(String(body.get("meta")))).toMatchObject({ platform: "desktop", via: "shell-menu" });
  });

  const offline = new TypeError("Failed to fetch");
  // The last column counts requests, not origins. A renewed session takes three on the first
  // origin alone: the report, the refresh, the report again. A dead one takes two, as the refresh
  // is refused as well.
  it.each([
    ["a refusal ends it", [404], "Failed to send: HTTP 404", 1],
    ["a broken server gives way to the next", [502, {}], "Sent, thank you!", 2],
    ["so does one that can't be reached", [offline, offline, {}], "Sent, thank you!", 3],
    ["nobody answers", [502, 500, offline], "Failed to send: Failed to fetch", 3],
    ["an old session is renewed", [401, { access: "new" }, {}], "Sent, thank you!", 3],
    ["a dead session", [401, 401], "Failed: please sign in to OVK.", 2],
  ])("%s: %j", async (_case, answers, line, requests) => {
    const page = openReportPage({
      stored: { refresh_token: "r", access_token: "old" },
      answers: [...answers],
    });
    expect(await page.send()).toBe(line);
    expect(page.requests).toHaveLength(requests);
    expect(page.elements.send!.disabled).toBe(line.startsWith("Sent"));
    // Only the renewal case has "new" among its answers; in the others the stored token must stay
    // as it was.
    const isRenewed = JSON.stringify(answers).includes("new");
    expect(page.storage.get("access_token")).toBe(isRenewed ? "new" : "old");
  });

  // `toString` exists on any object but isn't a language, so it must fall back to Russian just as
  // `de` does.
  it.each([
    ["ko", "오류 보고 보내기"],
    ["de", "Отправить отчёт об ошибке"],
    ["toString", "Отправить отчёт об ошибке"],
  ])("speaks for %j", (lang, heading) => {
    expect(openReportPage({ lang }).elements.heading!.textContent).toBe(heading);
  });
});
