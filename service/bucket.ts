import { statSync } from "node:fs";
import { join } from "node:path";
import type { Context } from "hono";
import { contentTypeOf, headersOf, placeInside } from "../scripts/static-files.mjs";
import { type Env, Refusal, type Service } from "./context";
import { answerFile } from "./files";

/** Under this path every host serves the bucket; its folder has the same name. */
export const BUCKET = "bucket";

/** These files name the newest version and change with it; all others keep their content. */
const FEED = /\.(json|yml)$/;

/**
 * The maker's public bucket: newer clients in `ota/`, installers in `installers/`. Whatever lies in the folder is
 * served.
 */
export function serveBucket(c: Context<Env>, { store }: Service, path: string): Response {
  const file = placeInside(join(store.folder, BUCKET), path);
  const found = file ? statSync(file, { throwIfNoEntry: false }) : undefined;
  if (!file || !found?.isFile()) throw new Refusal(404, { error: "Файл не найден" });
  return answerFile(c, file, found.size, {
    ...headersOf(contentTypeOf(file)),
    "Cache-Control": FEED.test(file) ? "no-cache" : "public, max-age=3600",
  });
}
