import { readFile } from "node:fs/promises";
import { join } from "node:path";
import { writePageConfig } from "../scripts/page-config.mjs";
import { contentTypeOf, placeInside } from "../scripts/static-files.mjs";
import type { PageFile } from "./host";
import type { Shell } from "./shell";

export interface Pages {
  /** The folder of the client that runs; asked each time, since a new one may have moved in. */
  root(): string;
  /** Pages of the shell's own, which work whatever client runs, by their path. */
  own: Record<string, string>;
}

async function readInside(root: string, path: string): Promise<PageFile | null> {
  const place = placeInside(root, path);
  if (!place) return null;
  // nothing for a folder and for a route of the client
  const body = await readFile(place).catch(() => null);
  return body && { body, type: contentTypeOf(place) };
}

/** Answers the client's addresses; every route without a file is the client itself. */
export function serveDist({ host, config }: Pick<Shell, "host" | "config">, { root, own }: Pages): void {
  host.servePages(async (address) => {
    const path = decodeURIComponent(new URL(address).pathname).replace(/^\/+/, "");
    const type = contentTypeOf("index.html");
    if (Object.hasOwn(own, path)) return { body: own[path] ?? "", type };
    const folder = root();
    const file = path && path !== "index.html" ? await readInside(folder, path) : null;
    if (file) return file;
    const page = await readFile(join(folder, "index.html"), "utf8");
    // a release has its settings in the page already
    return { body: page.includes('"apiOrigins"') ? page : writePageConfig(page, { ...config }), type };
  });
}
