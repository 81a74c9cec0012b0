import { readFileSync } from "node:fs";
import { builtinModules } from "node:module";
import { fileURLToPath } from "node:url";
import { defineConfig } from "vite";

const { OVK_CONFIG } = process.env;

/** The desktop shell. `scripts/build-desktop.mjs` names the entries: each becomes one file that needs no other. */
export default defineConfig({
  publicDir: false,
  resolve: { alias: { "@": fileURLToPath(new URL("./src", import.meta.url)) } },
  define: { BUILT_IN_CONFIG: OVK_CONFIG ? readFileSync(OVK_CONFIG, "utf8") : "null" },
  build: {
    ssr: true,
    // beside the client's folder: what lies in that one travels with each of its updates
    outDir: "dist-desktop",
    emptyOutDir: false,
    target: "node20",
    reportCompressedSize: false,
    rolldownOptions: {
      external: ["electron", "electron-updater", ...builtinModules, /^node:/],
      // the package's own files are modules, and a page in its sandbox reads none
      output: { format: "cjs", entryFileNames: "[name].cjs" },
    },
  },
  logLevel: "warn",
});
