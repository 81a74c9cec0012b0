import { messageOf } from "@/platform/errors";
import { translate } from "@/platform/i18n";
import { appLog } from "@/platform/log";
import { toast } from "@/platform/toast";
import { describeFile } from "./names";

/** After this even a slow browser has read the file, and its address may be revoked. */
const RELEASE_MS = 60_000;

function startDownload(url: string, name: string, inNewTab: boolean): void {
  const link = document.createElement("a");
  link.href = url;
  link.download = name;
  if (inNewTab) {
    link.target = "_blank";
    link.rel = "noopener";
  }
  document.body.append(link);
  link.click();
  link.remove();
}

export async function saveInBrowser(url: string, name: string): Promise<void> {
  appLog.info(`file save web ${describeFile(url, name)}`);
  const loading = toast.loading(translate("Скачиваю…"), { id: `save-${Date.now()}` });
  try {
    const reply = await fetch(url, { mode: "cors", credentials: "omit" });
    if (!reply.ok) throw new Error(`status ${reply.status}`);
    const local = URL.createObjectURL(await reply.blob());
    toast.dismiss(loading);
    startDownload(local, name, false);
    setTimeout(() => URL.revokeObjectURL(local), RELEASE_MS);
  } catch (error) {
    toast.dismiss(loading);
    appLog.warn(`file save web failed: ${messageOf(error)}`);
    // the browser may show a file of another origin instead of saving it: in a new tab, so that the client stays open
    startDownload(url, name, true);
  }
}
