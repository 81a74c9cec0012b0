import { messageOf } from "@/platform/errors";
import { type DesktopBridge, desktopBridge, isPhoneApp } from "@/platform/host";
import { translate } from "@/platform/i18n";
import { appLog } from "@/platform/log";
import { toast } from "@/platform/toast";
import { saveInBrowser } from "./browser";
import { isLocalUrl, safeFileName } from "./names";
import { saveOnPhone } from "./phone";

async function saveInShell(shell: DesktopBridge, url: string, name: string): Promise<void> {
  try {
    const result = await shell.saveFile?.(url, name);
    if (result?.success) toast.success(translate("Файл сохранён"));
    else if (!result?.canceled) {
      const error = result?.error || translate("неизвестная ошибка");
      toast.error(translate("Не удалось сохранить: {error}", { error }));
    }
  } catch (error) {
    appLog.warn(`file save shell failed: ${messageOf(error)}`);
    toast.error(translate("Не удалось сохранить файл"));
  }
}

/**
 * Saves a file in the way of the host and tells the user how it went; never fails. The name comes from a stranger: it
 * is cleaned, so that it can't lead out of the folder.
 */
export async function saveFileToDevice(url: string, name: string): Promise<void> {
  const shell = desktopBridge();
  const safeName = safeFileName(name);
  // the shell downloads by itself, and can't read addresses that exist in this page only
  if (shell?.saveFile && !isLocalUrl(url)) await saveInShell(shell, url, safeName);
  else if (isPhoneApp()) await saveOnPhone(url, safeName);
  else await saveInBrowser(url, safeName);
}
