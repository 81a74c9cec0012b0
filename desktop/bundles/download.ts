import { createHash } from "node:crypto";
import { existsSync, renameSync, rmSync } from "node:fs";
import { join } from "node:path";
import { type OtaManifest, readOtaManifest } from "@/platform/ota";
import type { ShellHost } from "../host";
import { type BundleFolder, remove } from "./disk";
import { unzip } from "./zip";

export async function fetchManifest(host: ShellHost, base: string): Promise<OtaManifest | null> {
  const answer = await host.fetch(`${base}manifest.json?t=${Date.now()}`, { cache: "no-store" });
  return answer.ok ? readOtaManifest(await answer.json(), base) : null;
}

/** The archive as the manifest promised it; null when the server has none, or another. */
export async function fetchArchive(
  { host, logLine }: { host: ShellHost; logLine: (...parts: unknown[]) => void },
  { url, sha256, version }: OtaManifest,
): Promise<Buffer | null> {
  const answer = await host.fetch(url);
  if (!answer.ok) return null;
  const archive = Buffer.from(await answer.arrayBuffer());
  if (createHash("sha256").update(archive).digest("hex") === sha256) return archive;
  logLine("ota: не сошлась sha256", version);
  return null;
}

export const folderNameOf = ({ build, sha256 }: OtaManifest): string => `${build}-${sha256.slice(0, 8)}`;

/**
 * Extracts into a folder of another name first, so that `dir` is either whole or not there. False for an archive that
 * holds no page. `mayReplace` is asked at the last moment: a client may have moved into `dir` meanwhile.
 */
export async function extractInto(
  folder: BundleFolder,
  dir: string,
  archive: Buffer,
  mayReplace: () => boolean,
): Promise<boolean> {
  const unfinished = `${dir}.new`;
  folder.filling = unfinished;
  try {
    remove(unfinished);
    await unzip(archive, unfinished);
    if (!existsSync(join(unfinished, "index.html")) || !mayReplace()) return false;
    rmSync(dir, { recursive: true, force: true });
    renameSync(unfinished, dir);
    return true;
  } finally {
    folder.filling = null;
    remove(unfinished); // a full disk needs the room now, not at the next start
  }
}
