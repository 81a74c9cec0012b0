/** Reports and reloads a window that is dead: nothing here needs the client's page, but for one short question. */
import type { OtaInfo, ReportInfo } from "@/platform/host";
import type { HostWindow } from "../host";
import { readEnd } from "../log";
import type { Shell } from "../shell";
import { reportPage } from "./page";
import { createPageErrors } from "./page-errors";

/** Served for this path of the client's address. */
export const REPORT_PATH = "__report.html";

interface ReportWindow {
  /** The page for `REPORT_PATH`, whatever bundle runs. */
  html: string;
  /** The client's own dialog, or a window of the shell when the page doesn't answer. */
  open(): Promise<void>;
  reloadMain(): Promise<void>;
}

const LOG_LINES = 300;
/** A log of months is never read whole. */
const LOG_BYTES = 256 * 1024;

function readLog(file: string): string {
  try {
    return readEnd(file, LOG_BYTES).split("\n").slice(-LOG_LINES).join("\n");
  } catch {
    return "";
  }
}

export function setUpReportWindow(
  shell: Shell,
  /** Empty in development. */
  bundleFacts: () => Partial<OtaInfo>,
): ReportWindow {
  const { host, logLine } = shell;
  const errors = createPageErrors(shell);
  let opened: HostWindow | null = null;

  /** What the page says, "err" when it fails and "timeout" when it doesn't answer. */
  const askPage = async (window: HostWindow, code: string): Promise<unknown> => {
    let timer: NodeJS.Timeout | undefined;
    const late = new Promise((resolve) => {
      timer = setTimeout(resolve, host.times.reportMs, "timeout");
    });
    const answer = await Promise.race([window.run(code).catch(() => "err"), late]);
    clearTimeout(timer);
    return answer;
  };

  /** A page that wakes up after its time must not open a second dialog beside our window. */
  const openPageDialog = () =>
    `Date.now() < ${Date.now() + host.times.reportMs} && globalThis.__velkReport ? (globalThis.__velkReport(), "ok") : "none"`;

  const open = async () => {
    const main = shell.mainWindow();
    if (main && !main.page().crashed) {
      const answer = await askPage(main, openPageDialog());
      logLine("report: страница", answer);
      if (answer === "ok") return shell.focusMainWindow();
    }
    if (opened) return opened.focus();
    const window = host.openWindow({
      kind: "report",
      title: "OVK",
      width: 480,
      height: 520,
      isMinimizable: false,
      background: "#0f0f10",
      mayLoad: (address) => address.startsWith(`${host.pageBase}${REPORT_PATH}`),
    });
    opened = window;
    window.on("closed", () => {
      opened = null;
    });
    window.on("painted", () => window.show());
    window.load(`${host.pageBase}${REPORT_PATH}?lang=${encodeURIComponent(shell.getShellLang())}`);
  };

  const reloadMain = async () => {
    const main = shell.mainWindow();
    if (!main) return shell.focusMainWindow(); // makes one
    logLine("report: перезагрузка окна из меню");
    // a page that hangs carries out no reload
    const isHung = !main.page().crashed && (await askPage(main, "1")) === "timeout";
    if (isHung) main.restartPage();
    else main.reload();
    main.show();
  };

  const info = (): ReportInfo => ({
    mainLog: readLog(shell.logFile),
    pageErrors: errors.newest(),
    ota: bundleFacts(),
    window: shell.mainWindow()?.page() ?? null,
    lang: shell.getShellLang(),
  });

  shell.onMainWindow(errors.collect);
  shell.answer("report-info", "report", info);
  shell.hear("report-reload-main", "report", () => void reloadMain());
  shell.hear("report-sent", "report", (_window, id) => logLine("report: отправлен из оболочки", id ?? ""));

  const [, secondMirror, , primary, backup] = shell.config.apiOrigins;
  const origins = [secondMirror, backup, primary].filter((origin) => origin !== undefined);
  return { html: reportPage(origins), open, reloadMain };
}
