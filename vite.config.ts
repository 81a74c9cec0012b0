import { fileURLToPath } from "node:url";
import tailwindcss from "@tailwindcss/vite";
import react from "@vitejs/plugin-react";
import { defineConfig } from "vite";
import { buildLabel } from "./scripts/build-label.mjs";
import { firstDownload } from "./scripts/first-download.mjs";
import { fileGroups, lateFiles } from "./scripts/late-files.mjs";
import { narrowScripts } from "./scripts/narrow-letters.mjs";
import { pageBoot } from "./scripts/page-boot.mjs";
import { pageConfig } from "./scripts/page-config.mjs";

export default defineConfig({
  plugins: [
    react(),
    tailwindcss(),
    pageBoot(),
    pageConfig(),
    buildLabel(),
    firstDownload(),
    lateFiles(),
    narrowScripts(),
  ],
  resolve: { alias: { "@": fileURLToPath(new URL("./src", import.meta.url)) } },
  build: {
    target: ["chrome111", "safari16.4", "firefox128"],
    sourcemap: true,
    assetsInlineLimit: 2048,
    // `obs.html`, the page for broadcast software, must share no code with the client: it runs in browsers that are
    // years old
    rolldownOptions: {
      input: ["index.html", "obs.html"],
      // the page's first script lists the files of all late parts: their names would cost it 2 kB
      output: { chunkFileNames: "assets/[hash].js", codeSplitting: fileGroups },
    },
    modulePreload: { polyfill: false },
    // before compression; `npm run bench` measures what the first download takes on the line
    chunkSizeWarningLimit: 600,
  },
});
