import { randomUUID } from "node:crypto";
import { createWriteStream } from "node:fs";
import { rename, rm } from "node:fs/promises";
import { Readable } from "node:stream";
import { pipeline } from "node:stream/promises";
import type { ReadableStream } from "node:stream/web";
import { messageOf } from "@/platform/errors";
import type { SaveFileResult } from "@/platform/host";
import type { HostWindow } from "./host";
import type { Shell } from "./shell";

/** The host's own network also reads files of this machine, which are none of a page's business. */
const PROTOCOLS = ["http:", "https:", "app:"];

/** Without holding the whole in memory: a film doesn't fit. */
export async function writeBody(response: Response, path: string): Promise<void> {
  const body = response.body ? Readable.fromWeb(response.body as ReadableStream) : Readable.from([]);
  await pipeline(body, createWriteStream(path, { flags: "wx" }));
}

async function download({ host }: Shell, address: string, path: string): Promise<SaveFileResult> {
  const { protocol, href } = new URL(address, host.pageBase);
  if (!PROTOCOLS.includes(protocol)) return { success: false, error: `${protocol} can't be saved` };
  const response = await host.fetch(href);
  if (!response.ok) return { success: false, error: `HTTP ${response.status}` };
  // a full disk must leave the file that is there
  const part = `${path}.${randomUUID().slice(0, 8)}.part`;
  try {
    await writeBody(response, part);
    await rename(part, path);
  } catch (error) {
    await rm(part, { force: true });
    throw error;
  }
  return { success: true, path };
}

/** Texts of every dialog that asks where to save a file. */
export const saveTexts = ({ tr }: Pick<Shell, "tr">) => ({
  title: tr("Сохранить файл"),
  button: tr("Сохранить"),
});

/** Asks where to, then downloads. Never fails: whatever goes wrong is the answer. */
export async function saveFile(
  shell: Shell,
  window: HostWindow,
  address: unknown,
  name: unknown,
): Promise<SaveFileResult> {
  try {
    const path = await shell.host.askSavePath(window, { name: String(name ?? ""), ...saveTexts(shell) });
    if (!path) return { success: false, canceled: true };
    return await download(shell, String(address), path);
  } catch (error) {
    return { success: false, error: messageOf(error) };
  }
}
