/** Builds the desktop shell: a main file for Electron and one for Chromium, and the scripts that run in their pages. */
import { fileURLToPath, pathToFileURL } from "node:url";
import { build } from "vite";

const ENTRIES = {
  electron: "desktop/electron/index.ts",
  "electron-page": "desktop/electron/page.ts",
  chromium: "desktop/chromium/index.ts",
  "chromium-page": "desktop/chromium/page.ts",
};

export async function buildDesktop() {
  const configFile = fileURLToPath(new URL("../vite.desktop.config.ts", import.meta.url));
  for (const [name, file] of Object.entries(ENTRIES)) {
    await build({ configFile, build: { rolldownOptions: { input: { [name]: file } } } });
  }
}

if (process.argv[1] && import.meta.url === pathToFileURL(process.argv[1]).href) await buildDesktop();
