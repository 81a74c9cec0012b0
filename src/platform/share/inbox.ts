import { phonePlugin } from "@/platform/host";
import { clearCrashBusy, setCrashBusy } from "@/platform/last-run";
import { appLog } from "@/platform/log";
import { createStore } from "@/platform/store";
import { readDeviceFile } from "./device-file";
import type { SharedPayload } from "./pending";

/**
 * Content from another app for which no chat is chosen yet. Kept outside of screens: a rebuilt interface must not lose
 * it.
 */
export const unplacedShare = createStore<SharedPayload | null>(null);

/** Reads and empties what the phone's share sheet left for the client. */
export async function readShareInbox(): Promise<SharedPayload | null> {
  const inbox = phonePlugin("ShareInbox");
  const content = await inbox?.take().catch(() => undefined);
  const { items = [], text = "" } = content ?? {};
  if (!inbox || (items.length === 0 && !text)) return null;

  // large files can take the whole page with them
  /* not shown: for crash reports */
  setCrashBusy(
    `«Поделиться»: чтение ${items.length} файл(ов) ${items.map((item) => item.type).join(", ")}`.trimEnd(),
  );
  const files: File[] = [];
  for (const { path, name, type, scaledFrom } of items) {
    try {
      const file = await readDeviceFile(path, { name, type, fallbackType: "application/octet-stream" });
      files.push(file);
      const size = `${Math.round(file.size / 1024)}KB`;
      appLog.info(`share take ${type || "?"} ${size}${scaledFrom ? ` (ужато из ${scaledFrom})` : ""}`);
    } catch {
      appLog.warn(`share take: не прочитался ${type}`);
    }
  }
  clearCrashBusy();
  await inbox.clear().catch(() => {});
  return files.length > 0 || text ? { files, text: text || null } : null;
}

/** Takes new content in; a newer share replaces one that nobody placed. */
export async function collectShared(): Promise<void> {
  const payload = await readShareInbox();
  if (payload) unplacedShare.set(payload);
}
