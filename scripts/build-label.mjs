/** The build's version and number: written into the client, and into a file beside it for those who publish it. */
import { readFileSync } from "node:fs";
import { loadEnv } from "vite";

/** Lies at the top of every built client. */
export const LABEL_FILE = "build.json";

/** @returns {import("vite").Plugin} */
export function buildLabel() {
  let label = { version: "", build: 0 };
  return {
    name: "build-label",
    apply: "build",
    config(_, { mode }) {
      const { VITE_APP_VERSION: version, VITE_APP_BUILD: build } = loadEnv(mode, process.cwd(), "VITE_APP_");
      label = {
        version: version || JSON.parse(readFileSync("package.json", "utf8")).version,
        build: Number.parseInt(build ?? "", 10) || 0,
      };
      // Vite reads these variables after this step
      process.env.VITE_APP_VERSION = label.version;
      process.env.VITE_APP_BUILD = String(label.build);
    },
    generateBundle() {
      this.emitFile({ type: "asset", fileName: LABEL_FILE, source: JSON.stringify(label) });
    },
  };
}
