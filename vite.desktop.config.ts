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
    // not inside the client's folder, which is packed whole for each update of the client
    outDir: "dist-desktop",
    emptyOutDir: false,
    target: "node20",
    reportCompressedSize: false,
    rolldownOptions: {
      external: ["electron", "electron-updater", ...builtinModules, /^node:/],
      // package.json makes ".js" files modules, and a sandboxed preload script can't be one
      output: { format: "cjs", entryFileNames: "[name].cjs" },
    },
  },
  logLevel: "warn",
});
