import { chmod, mkdtemp, rm } from "node:fs/promises";
import { join } from "node:path";
import { messageOf } from "@/platform/errors";
import { writeBody } from "../save-file";
import type { Shell } from "../shell";

const TIMEOUT_MS = 20 * 60_000;

/** The same files lie in the public folder and behind the primary host. */
export function installerFolders({ config }: Pick<Shell, "config">): { bucket: string; mirror: string } {
  return { bucket: `${config.bucket}installers/`, mirror: `${config.apiOrigins[3]}/dl/` };
}

/** What is run afterwards comes over an encrypted connection only, all the way. */
function requireHttps(address: string): string {
  const { protocol, href } = new URL(address);
  if (protocol !== "https:") throw new Error(`no installer from ${protocol}`);
  return href;
}

async function fetchInto(file: string, address: string, { host }: Shell): Promise<void> {
  const response = await host.fetch(address, { signal: AbortSignal.timeout(TIMEOUT_MS) });
  if (!response.ok) throw new Error(`HTTP ${response.status}`);
  if (response.url) requireHttps(response.url);
  await writeBody(response, file);
}

/** The last part of the given name, as every system takes it. */
function fileNameOf(name: string): string {
  const last = name.split(/[/\\]/).at(-1) ?? "";
  return /^\.*$/.test(last) ? "velk-update" : last.replace(/[<>:"|?*]/g, "_");
}

/** A file of the public folder comes from its mirror when it fails there. */
async function fetchWithMirror(shell: Shell, address: string, file: string): Promise<void> {
  const href = requireHttps(address);
  try {
    await fetchInto(file, href, shell);
  } catch (error) {
    const { bucket, mirror } = installerFolders(shell);
    if (!href.startsWith(bucket)) throw error;
    shell.logLine("download via mirror", messageOf(error));
    await rm(file, { force: true });
    await fetchInto(file, requireHttps(mirror + href.slice(bucket.length)), shell);
  }
}

/** Gives where the installer lies. */
export async function downloadInstaller(shell: Shell, address: string, name: string): Promise<string> {
  // the temporary folder belongs to all users: in one of our own nobody swaps the file before it is installed
  const folder = await mkdtemp(join(shell.host.folders.temp, "velk-update-"));
  const file = join(folder, fileNameOf(name));
  try {
    await fetchWithMirror(shell, address, file);
  } catch (error) {
    await rm(folder, { recursive: true, force: true });
    throw error;
  }
  if (shell.host.platform === "linux") await chmod(file, 0o755).catch(() => {});
  return file;
}
