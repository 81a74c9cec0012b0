import { on } from "@/platform/events";
import { isAndroid } from "@/platform/host";
import { translate } from "@/platform/i18n";
import { appLog } from "@/platform/log";
import { toast } from "@/platform/toast";
import { readDeviceFile } from "./device-file";

const refuse = () => toast(translate("Сюда картинку не вставить"));

function isEditable(element: Element | null): element is HTMLElement {
  return (
    element instanceof HTMLTextAreaElement ||
    element instanceof HTMLInputElement ||
    (element instanceof HTMLElement && element.isContentEditable)
  );
}

async function pasteImage({ path, mime, name }: { path?: string; mime?: string; name?: string }) {
  appLog.info(`paste: клавиатура прислала ${mime || "?"}`);
  if (!path) return;
  const field = document.activeElement;
  if (!isEditable(field)) {
    refuse();
    return;
  }
  try {
    const data = new DataTransfer();
    data.items.add(
      await readDeviceFile(path, { name: name || "image", type: mime, fallbackType: "image/png" }),
    );
    const event = new ClipboardEvent("paste", { clipboardData: data, bubbles: true, cancelable: true });
    // a field that takes pictures cancels the event; in any other field nothing would happen, so the user is told
    if (field.dispatchEvent(event)) refuse();
  } catch (error) {
    appLog.warn(`paste: не прочитать файл клавиатуры: ${error}`);
    toast.error(translate("Не удалось вставить картинку"));
  }
}

/** Android's keyboards can insert pictures; the focused field gets them as an ordinary paste. */
export function installAndroidImagePaste(): void {
  if (isAndroid()) on("velk:native-paste", (detail) => void pasteImage(detail ?? {}));
}
