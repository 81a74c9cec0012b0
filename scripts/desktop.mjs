/**
 * `npm run desktop`: builds the client and opens it in the desktop shell, with the local service beside it, or with that
 * of a running `npm start`. `npm run desktop -- dev` opens the client that `npm start` serves for development.
 */
import { spawn, spawnSync } from "node:child_process";
import { runnerImport } from "vite";
import { buildDesktop } from "./build-desktop.mjs";
import { findChromium } from "./chromium.mjs";
import { FolderInUse, PAGE_PORT, startSampleService, tellAccounts } from "./local-service.mjs";
import { readPageConfig } from "./page-config.mjs";

const isDev = process.argv.includes("dev");
const { DISPLAY, WAYLAND_DISPLAY, OVK_HEADLESS } = process.env;
if (process.platform === "linux" && !(DISPLAY || WAYLAND_DISPLAY || OVK_HEADLESS)) {
  console.error("\n  There is no display that OVK could open its window on.\n");
  process.exit(1);
}

/** A finished build wants all of its settings. */
const NAMES = {
  contactEmail: "hello@ovk.invalid",
  dataControllerName: { ru: "Алексей Образцов", latin: "Aleksei Obraztsov" },
};

/** The service of this run, or the settings of the page beside the one that runs already. */
async function findService() {
  try {
    const service = await startSampleService();
    const { module } = await runnerImport(new URL("../service/web-host.ts", import.meta.url).pathname);
    const { startWebHost } = /** @type {typeof import("../service/web-host")} */ (module);
    const shared = { ...NAMES, apiOrigins: service.origins, bucket: service.bucket };
    // share links and maps lead there
    const host = await startWebHost({ folder: "dist", port: PAGE_PORT, config: shared });
    service.tellAddress(`${host.origin}/`);
    const close = () => Promise.allSettled([host.close(), service.close()]);
    return { config: { ...shared, webHost: host.origin }, close };
  } catch (error) {
    if (!(error instanceof FolderInUse)) throw error;
    const page = await fetch(error.address).then((answer) => answer.text());
    return { config: { ...NAMES, ...readPageConfig(page) }, close: async () => {} };
  }
}

/** Fetches the program when it is missing: the package comes without it. */
function hasElectron() {
  const run = (/** @type {string[]} */ words) =>
    spawnSync(process.execPath, words, { stdio: "ignore", timeout: 120_000 }).status === 0;
  return run(["node_modules/electron/install.js"]) && run(["node_modules/electron/cli.js", "--version"]);
}

function findProgram() {
  if (hasElectron()) {
    const noSandbox = process.platform === "linux" ? ["--no-sandbox"] : [];
    return ["node_modules/electron/cli.js", ".", ...noSandbox];
  }
  console.log("  Electron's program can't be had here: OVK opens in a window of Chromium.");
  if (!findChromium()) spawnSync(process.execPath, ["scripts/setup.mjs", "--browser"], { stdio: "inherit" });
  return ["dist-desktop/chromium.cjs", findChromium() ?? "chromium"];
}

if (!isDev) {
  const words = ["node_modules/vite/bin/vite.js", "build", "--logLevel", "warn"];
  if (spawnSync(process.execPath, words, { stdio: "inherit" }).status !== 0) process.exit(1);
}
await buildDesktop();
const program = findProgram();
const { config, close } = await findService();
tellAccounts("in its own window");

const { ELECTRON_RUN_AS_NODE: _, ...env } = process.env;
const child = spawn(process.execPath, program, {
  stdio: "inherit",
  env: { ...env, OVK_PAGE_CONFIG: JSON.stringify(config), ...(!isDev && { VELK_FORCE_PROD: "1" }) },
});
// the window's program hears Ctrl+C as well, and ends first
for (const signal of ["SIGINT", "SIGTERM"]) process.on(signal, () => child.kill("SIGTERM"));
child.on("close", async (code) => {
  await close();
  process.exit(code ?? 0);
});
