import { fileURLToPath } from "node:url";
import { build } from "vite";
import { buildDesktop } from "../../scripts/build-desktop.mjs";

export const LAB_FOLDER = ".local/lab";

/** Built once for all workers: a development server in each would cost more than the flows themselves. */
export default async function buildForFlows(): Promise<void> {
  await Promise.all([buildLab(LAB_FOLDER), buildDesktop()]);
}

export async function buildLab(folder: string): Promise<void> {
  await build({
    configFile: false,
    root: fileURLToPath(new URL(".", import.meta.url)),
    resolve: { alias: { "@": fileURLToPath(new URL("../../src", import.meta.url)) } },
    build: {
      outDir: fileURLToPath(new URL(`../../${folder}`, import.meta.url)),
      emptyOutDir: true,
      minify: false, // a failure's stack should name our functions
      reportCompressedSize: false,
    },
    logLevel: "warn",
  });
}
