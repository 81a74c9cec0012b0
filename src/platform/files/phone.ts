/*
 * Saves a file through the phone's file plugin. On Android it goes into the OVK folder of the
 * documents under the first free name; elsewhere, or after a failure there, a temporary copy in
 * the cache is handed to the share sheet and then deleted. The steps below throw, and saveOnPhone
 * turns what is left of their errors into a toast. The name becomes part of a path as it is, so it
 * must be cleaned before it comes here.
 */
import type { Directory } from "@capacitor/filesystem";
import { messageOf } from "@/platform/errors";
import { isAndroid, type PhonePlugins, phonePlugin } from "@/platform/host";
import { translate } from "@/platform/i18n";
import { appLog } from "@/platform/log";
import { toast } from "@/platform/toast";
import { describeFile, isLocalUrl, numberedFileName } from "./names";

type Files = PhonePlugins["Filesystem"];

// the plugin's own constants are these words
const DOCUMENTS = "DOCUMENTS" as Directory;
const CACHE = "CACHE" as Directory;

/**
 * Counts the plain name too: "a.pdf", then "a (2).pdf" up to "a (99).pdf".
 */
const MOST_COPIES = 99;

function readBase64(blob: Blob): Promise<string> {
  return new Promise((resolve, reject) => {
    const reader = new FileReader();
    // A data URL has a header before the content: "data:text/plain;base64,aGk=" gives "aGk=".
    reader.onload = () => resolve(String(reader.result).replace(/^[^,]*,/, ""));
    reader.onerror = () => reject(reader.error);
    reader.readAsDataURL(blob);
  });
}

async function download(files: Files, url: string, path: string, directory: Directory): Promise<void> {
  if (isLocalUrl(url)) {
    // only the page can read it
    const content = await (await fetch(url)).blob();
    // Without an encoding the plugin takes the data for base64 and writes the decoded bytes.
    await files.writeFile({ path, directory, data: await readBase64(content) });
    return;
  }
  const result = await files.downloadFile({ url, path, directory });
  // An answer without a path counts as a failure, so that the caller doesn't report a file that
  // isn't there.
  if (!result.path) throw new Error("no path");
}

/** The first name that isn't taken; a file of the user is never replaced. */
async function findFreePath(files: Files, name: string): Promise<string> {
  for (let copy = 1; copy <= MOST_COPIES; copy += 1) {
    const path = `OVK/${copy === 1 ? name : numberedFileName(name, copy)}`;
    // stat rejects when nothing is at the path, so the rejection is an answer here and not an
    // error.
    const isTaken = await files.stat({ path, directory: DOCUMENTS }).then(
      () => true,
      () => false,
    );
    if (!isTaken) return path;
  }
  // Sends saveOnPhone on to the share sheet.
  throw new Error("every name is taken");
}

async function saveToDocuments(files: Files, url: string, name: string): Promise<string> {
  // A refusal isn't final here: the download itself shows whether the folder can be written.
  await files.requestPermissions().catch(() => {});
  // Rejects when the folder exists, as it does after the first save.
  await files.mkdir({ path: "OVK", directory: DOCUMENTS }).catch(() => {});
  const path = await findFreePath(files, name);
  await download(files, url, path, DOCUMENTS);
  return path;
}

async function offerInShareSheet(
  files: Files,
  url: string,
  name: string,
  onReady: () => void,
): Promise<void> {
  await files.mkdir({ path: "share", directory: CACHE }).catch(() => {});
  // The time keeps copies of equally named files apart; the sheet's title shows the plain name.
  const path = `share/${Date.now()}-${name}`;
  try {
    await download(files, url, path, CACHE);
    // Called before the sheet opens, because share settles only when the user is done with it, and
    // the loading toast would stay until then.
    onReady();
    const { uri } = await files.getUri({ path, directory: CACHE });
    if (!uri) throw new Error("no path");
    const sheet = phonePlugin("Share");
    if (!sheet) throw new Error("no share sheet");
    // Closing the sheet is reported as an error too, but the user chose it; other errors go on to
    // the caller.
    await sheet.share({ title: name, files: [uri] }).catch((error: unknown) => {
      if (!/cancel|in progress/i.test(messageOf(error))) throw error;
    });
  } finally {
    // Runs after a failed download as well; its own failure is swallowed so that it can't hide the
    // first error.
    await files.deleteFile({ path, directory: CACHE }).catch(() => {});
  }
}

/** Android keeps files where the user finds them; elsewhere, or when that fails, the user says where they go. */
export async function saveOnPhone(url: string, name: string): Promise<void> {
  appLog.info(`file save native ${describeFile(url, name)}`);
  const loading = toast.loading(translate("Скачиваю…"), { id: `save-${Date.now()}` });
  try {
    const files = phonePlugin("Filesystem");
    if (!files) throw new Error("no file plugin");
    if (isAndroid()) {
      // A failure here is only logged: the loading toast stays, and the share sheet gets its turn.
      try {
        const path = await saveToDocuments(files, url, name);
        toast.dismiss(loading);
        toast.success(translate("Сохранено: Документы/{name}", { name: path }), { duration: 6000 });
        return;
      } catch (error) {
        appLog.warn(`file save documents failed: ${messageOf(error)}`);
      }
    }
    await offerInShareSheet(files, url, name, () => toast.dismiss(loading));
  } catch (error) {
    // Needed when the failure came before the sheet was ready.
    toast.dismiss(loading);
    appLog.warn(`file save native failed: ${messageOf(error)}`);
    toast.error(translate("Не удалось скачать файл"));
  }
}
