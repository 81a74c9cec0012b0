/*
 * Starts the shell on the Electron host while a mock of `electron` records the calls, then checks
 * their order, the merged feature switch and the options of the first window. The start itself is
 * part of the test, as some calls count only before the program is ready.
 */
import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterAll, expect, it, vi } from "vitest";
import { startShell } from "../main";
import { TEST_CONFIG } from "../test-host";
import { createElectronHost } from "./host";
import { said, switches, windows } from "./test-electron";

// Vitest lifts these calls above the imports, so the host already gets the mock when it loads.
vi.mock("electron", () => import("./test-electron"));
vi.mock("electron-updater", () => ({ autoUpdater: {} }));

const folder = mkdtempSync(join(tmpdir(), "ovk-electron-"));
afterAll(() => rmSync(folder, { recursive: true, force: true }));

it("says in time what Electron hears only at its start, and opens the client in a sandbox", async () => {
  switches.set("enable-features", "FromCommandLine");
  // The folder "new" doesn't exist yet, so the host has to create it.
  const env = { VELK_USER_DATA: join(folder, "new"), VELK_FORCE_PROD: "1" };
  const shell = await startShell(createElectronHost(env), TEST_CONFIG, env);
  expect(said.filter((name) => name !== "appendSwitch")).toEqual([
    "setPath userData",
    "registerSchemesAsPrivileged",
    "requestSingleInstanceLock",
    "loadURL app://velk/",
  ]);
  // of several lists only the last one counts
  expect(switches.get("enable-features")).toMatch(/^FromCommandLine\b/);
  expect(windows.map(({ options }) => options)).toMatchObject([
    { show: false, webPreferences: { sandbox: true, contextIsolation: true, nodeIntegration: false } },
  ]);

  // Windows forgets them with a window that is hidden
  const button = {
    tooltip: "Пауза",
    icon: { size: 1, pixels: new Uint8Array(4) },
    isEnabled: true,
    act() {},
  };
  // Setting the buttons records the tooltip once and the show event once more, hence two equal
  // entries.
  shell.mainWindow()?.setTaskbarButtons([button]);
  windows[0]?.emit("show");
  expect(windows[0]?.buttons).toEqual(["Пауза", "Пауза"]);
});
