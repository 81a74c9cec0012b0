import { statSync } from "node:fs";
import { join, resolve, sep } from "node:path";
import type { Context } from "hono";
import { type Env, Refusal, type Service } from "./context";
import { answerFile } from "./files";

/** Under this path every host serves the bucket; its folder has the same name. */
export const BUCKET = "bucket";

const TYPES: Record<string, string> = { json: "application/json", zip: "application/zip", yml: "text/yaml" };

/**
 * The maker's public bucket: newer clients in `ota/`, installers and what names the newest of them in `installers/`.
 * Whatever lies in the folder is served; archives and installers never change under their name.
 */
export function serveBucket(c: Context<Env>, { store }: Service, path: string): Response {
  const root = resolve(store.folder, BUCKET);
  const file = join(root, path.replaceAll("\0", ""));
  const found = file.startsWith(root + sep) ? statSync(file, { throwIfNoEntry: false }) : undefined;
  if (!found?.isFile()) throw new Refusal(404, { error: "Файл не найден" });
  const extension = file.split(".").at(-1) ?? "";
  return answerFile(c, file, found.size, {
    "Content-Type": TYPES[extension] ?? "application/octet-stream",
    "Cache-Control": /^(json|yml)$/.test(extension) ? "no-cache" : "public, max-age=3600",
  });
}
