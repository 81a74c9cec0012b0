import { buildNumber, config } from "@/platform/config";
import { messageOf } from "@/platform/errors";
import {
  desktopBridge,
  type InstallUpdateResult,
  isAndroid,
  isIos,
  isStoreBuild,
  openExternalLink,
  phonePlugin,
} from "@/platform/host";
import { translate } from "@/platform/i18n";
import type { AppVersionFile } from "@/server/api/records";
import { compareVersions, readVersionFile } from "./version-file";

export interface AppUpdateOffer {
  version: string;
  notes?: string;
  /** What this device has to download. */
  fileUrl?: string;
  fileName?: string;
  /** The desktop shell can install it. */
  desktop: boolean;
}

interface AppUpdateResult {
  /** "opened": the user downloads it themselves. */
  result: "restart" | "installer" | "cancelled" | "error" | "opened";
  error?: string;
  /** Where the installer lies that couldn't be started. */
  file?: string;
}

interface Build {
  version: string;
  build: number;
}

/** The installed version. Inside an app that of the app itself, not of a client downloaded since. */
async function installedBuild(): Promise<Build> {
  const own = { version: config.appVersion, build: buildNumber };
  if (isAndroid()) {
    const app = await phonePlugin("App")
      ?.getInfo()
      .catch(() => null);
    return { version: app?.version || own.version, build: Number(app?.build) || own.build };
  }
  const shell = await desktopBridge()
    ?.otaInfo?.()
    .catch(() => null);
  return shell?.builtinBuild ? { version: shell.builtinVersion, build: shell.builtinBuild } : own;
}

function isNewer({ version, build }: AppVersionFile, installed: Build): boolean {
  const difference = compareVersions(version, installed.version);
  if (difference !== 0) return difference > 0;
  return typeof build === "number" && installed.build > 0 && build > installed.build;
}

async function desktopFile(files: NonNullable<AppVersionFile["files"]>): Promise<string | undefined> {
  const agent = navigator.userAgent.toLowerCase();
  if (agent.includes("mac")) return files.mac;
  if (agent.includes("win")) return files.win;
  if (!files.linux_deb) return files.linux;
  const kind = await desktopBridge()
    ?.installKind?.()
    .catch(() => null);
  return kind === "deb" ? files.linux_deb : files.linux;
}

/** The address for this device; a browser has none, it goes to the page with all of them. */
async function fileFor({ files = {} }: AppVersionFile): Promise<string | undefined> {
  let address: string | undefined;
  if (desktopBridge()) address = await desktopFile(files);
  else if (isAndroid()) address = files.android;
  else if (isIos()) address = files.ios;
  // the address will be opened or run: anything but a web address could start something on the device
  return address && /^https?:\/\//i.test(address) ? address : undefined;
}

/** A newer version, or null when there is none. Fails when no server could be reached. */
export async function findAppUpdate(): Promise<AppUpdateOffer | null> {
  if (isStoreBuild()) return null;
  const newest = await readVersionFile();
  if (!isNewer(newest, await installedBuild())) return null;
  const fileUrl = await fileFor(newest);
  if (isIos() && !fileUrl) return null;
  return {
    version: newest.version,
    notes: newest.notes,
    fileUrl,
    fileName: isIos() ? undefined : fileUrl?.split("/").at(-1),
    desktop: desktopBridge() !== undefined,
  };
}

/** The same, but null also when nobody could be asked. */
export const checkAppUpdate = (): Promise<AppUpdateOffer | null> => findAppUpdate().catch(() => null);

/** Where a browser downloads the apps; the fourth address is the primary host's. */
const downloadsPage = (): string => `${config.apiOrigins[3]}/apk/`;

/** Opens the offer's download, or the page with all of them. */
export const openDownload = ({ fileUrl }: AppUpdateOffer): void =>
  openExternalLink(fileUrl ?? downloadsPage());

function resultOf(answer: InstallUpdateResult): AppUpdateResult {
  if (answer.ok) return { result: answer.restart ? "restart" : "installer" };
  if (answer.error === "cancelled") return { result: "cancelled" };
  return { result: "error", error: answer.error, file: answer.file };
}

/** Installs it where the host can, else opens its download; never fails. */
export async function installAppUpdate(offer: AppUpdateOffer): Promise<AppUpdateResult> {
  const shell = desktopBridge();
  if (offer.desktop && offer.fileUrl && shell?.installUpdate) {
    try {
      return resultOf(await shell.installUpdate(offer.fileUrl, offer.fileName || "velk-update"));
    } catch (error) {
      return { result: "error", error: messageOf(error) };
    }
  }
  openDownload(offer);
  return { result: "opened" };
}

/** Why an installation failed, and what can still be done by hand. */
export function updateErrorText({ error, file }: AppUpdateResult): string {
  const reason = error
    ? translate("Не удалось установить обновление: {error}", { error })
    : translate("Не удалось скачать обновление");
  if (!file) return reason;
  const advice = file.toLowerCase().endsWith(".deb")
    ? `${translate("Файл сохранён: {file} — установи вручную: sudo dpkg -i ", { file })}"${file}"`
    : translate("Файл сохранён: {file}", { file });
  return `${reason}. ${advice}`;
}
