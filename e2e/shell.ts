/** The desktop shell in a Chromium without a screen: the same program that `npm run desktop` starts, and the flow looks in. */
import { spawn } from "node:child_process";
import { once } from "node:events";
import { existsSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { chromium, type Page } from "@playwright/test";
import type { WholeDesktopBridge } from "@/platform/host";
import type { ShellTimes } from "../desktop/host";
import { findChromium } from "../scripts/chromium.mjs";
import { test as base, expect, type Person, type RunningService, storageOf } from "./fixtures";

declare global {
  /** In pages that the shell opens. */
  var desktopBridge: WholeDesktopBridge;
}

export interface OpenShell {
  /** Settings, logs and saved files. */
  folder: string;
  /** Waits for a line of the shell's log, and gives it. */
  untilLogged(text: string): Promise<string>;
  /** Looks into the main window and disconnects again: a lasting connection would hang with a page that hangs. */
  withPage<Result>(act: (page: Page) => Promise<Result>): Promise<Result>;
  /** Starts the program a second time; gives its exit code. */
  startAgain(): Promise<number | null>;
  /** Types a line into its terminal, where the tray's menu stands. */
  type(line: string): void;
  /** What went to the system's browser. */
  outside(): string[];
  close(): Promise<void>;
}

const opened = new Set<OpenShell>();

/** For flows that open shells: they are closed however the flow ends. */
export const test = base.extend<{ closing: undefined }>({
  closing: [
    // biome-ignore lint/correctness/noEmptyPattern: Playwright reads what a fixture needs from its pattern
    async ({}, use) => {
      await use(undefined);
      await Promise.all([...opened].map((shell) => shell.close()));
    },
    { auto: true },
  ],
});

/** Signs somebody in on the client's own window. */
export async function signInHere(page: Page, service: RunningService, login: string): Promise<Person> {
  const device = `${login}-desktop`;
  const oldPage = await page.evaluate(
    (entries) => {
      for (const [key, value] of Object.entries(entries)) localStorage.setItem(key, value);
      // not `page.reload()`: the shell would take it for a press on the window's cross
      setTimeout(() => location.assign("/chat")); // the answer to this call would go with the page
      return performance.timeOrigin;
    },
    storageOf(service, login, device),
  );
  // the address doesn't tell: the old page may still go to the chats by itself
  await page.waitForFunction((old) => performance.timeOrigin !== old, oldPage);
  return { id: service.setProfile(login, {}).id, login, device, page };
}

const read = (file: string) => (existsSync(file) ? readFileSync(file, "utf8") : "");

export async function openShell(
  { origins, bucket }: RunningService,
  times: Partial<ShellTimes> = {},
): Promise<OpenShell> {
  const folder = mkdtempSync(join(tmpdir(), "ovk-desktop-"));
  const outside = join(folder, "outside");
  const browser = join(folder, "browser.sh");
  writeFileSync(browser, `#!/bin/sh\necho "$1" >> "${outside}"\n`, { mode: 0o755 });
  const config = {
    apiOrigins: origins,
    bucket,
    webHost: "https://ovk.invalid",
    contactEmail: "hello@ovk.invalid",
    dataControllerName: { ru: "Алексей Образцов", latin: "Aleksei Obraztsov" },
  };
  const env = {
    ...process.env,
    VELK_USER_DATA: folder,
    VELK_FORCE_PROD: "1",
    VELK_DEBUG_PORT: "0",
    XDG_DOWNLOAD_DIR: join(folder, "downloads"),
    BROWSER: browser,
    OVK_HEADLESS: "1",
    OVK_PAGE_CONFIG: JSON.stringify(config),
    OVK_SHELL_TIMES: JSON.stringify(times),
  };
  const start = () =>
    spawn(process.execPath, ["dist-desktop/chromium.cjs", findChromium() ?? chromium.executablePath()], {
      env,
      stdio: ["pipe", "ignore", "inherit"],
    });
  const program = start();
  const ended = once(program, "exit");

  const find = (text: string) =>
    read(join(folder, "logs/main.log"))
      .split("\n")
      .find((line) => line.includes(text)) ?? "";
  const untilLogged = async (text: string) => {
    await expect.poll(() => find(text), { timeout: 30_000 }).not.toBe("");
    return find(text);
  };
  const debugPort = async () => {
    const port = () => read(join(folder, "chromium/DevToolsActivePort")).split("\n")[0];
    await expect.poll(port).toBeTruthy();
    return port();
  };

  const shell: OpenShell = {
    folder,
    untilLogged,
    async withPage(act) {
      const connection = await chromium.connectOverCDP(`http://127.0.0.1:${await debugPort()}`);
      try {
        const pages = () => connection.contexts().flatMap((context) => context.pages());
        const main = () => pages().find((page) => /^http:\/\/localhost:\d+\/(?!__report)/.test(page.url()));
        await expect.poll(() => Boolean(main())).toBe(true);
        return await act(main()!);
      } finally {
        await connection.close();
      }
    },
    async startAgain() {
      const second = start();
      const [code] = await once(second, "exit");
      return code;
    },
    type: (line) => void program.stdin.write(`${line}\n`),
    outside: () => read(outside).split("\n").filter(Boolean),
    async close() {
      if (!opened.delete(shell)) return;
      program.kill("SIGTERM");
      await ended;
      rmSync(folder, { recursive: true, force: true, maxRetries: 5 });
    },
  };
  opened.add(shell);
  return shell;
}
