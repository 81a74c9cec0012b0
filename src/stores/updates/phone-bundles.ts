import { buildNumber, clientVersion, config } from "@/platform/config";
import { messageOf } from "@/platform/errors";
import { raise } from "@/platform/events";
import { isIos, phonePlugin } from "@/platform/host";
import { appLog } from "@/platform/log";
import {
  isBadBundle,
  type OtaManifest,
  otaUpdaterAvailable,
  readOtaManifest,
  readPendingBundle,
  storePendingBundle,
} from "@/platform/ota";
import { readStored, readStoredJson, writeStored } from "@/platform/storage";
import { within } from "@/server/http";

const CHECKED_KEY = "velk:ota-checked";
const BUILTIN_KEY = "velk:ota-builtin";
const TEST_KEY = "velk:ota-test";

const MANIFEST_LIMIT_MS = 8000;
const CHECK_EVERY_MS = 30 * 60_000;

/** The build of the client that came with the app. Stored, since only that client itself can tell it. */
interface OtaBuiltinMemo {
  /** The app's own build. */
  native: number;
  build: number;
}

/** Whether this device gets newer clients earlier than everybody else. */
export const getOtaTestChannel = (): boolean => readStored(TEST_KEY) === "1";

const folder = (): string => `${config.bucket}ota/`;

async function fetchOtaManifest(url: string): Promise<OtaManifest | null> {
  try {
    return await within({ limitMs: MANIFEST_LIMIT_MS }, async (signal) => {
      const reply = await fetch(`${url}?t=${Date.now()}`, { cache: "no-store", signal });
      return reply.ok ? readOtaManifest(await reply.json(), folder()) : null;
    });
  } catch {
    return null;
  }
}

/** The manifest for this device: with the test channel on, the one with the newer build. */
async function pickOtaManifest(): Promise<OtaManifest | null> {
  if (!config.bucket) return null;
  const usual = fetchOtaManifest(`${folder()}manifest.json`);
  if (!getOtaTestChannel()) return usual;
  const [test, all] = await Promise.all([fetchOtaManifest(`${folder()}manifest-test.json`), usual]);
  return test && all ? (all.build > test.build ? all : test) : (test ?? all);
}

/** The phone app's own build; 0 when it doesn't say. */
export async function readNativeBuild(): Promise<number> {
  const app = await phonePlugin("App")
    ?.getInfo()
    .catch(() => null);
  return Number.parseInt(app?.build ?? "", 10) || 0;
}

/** Whether the client that came with the app runs; fails when the phone doesn't say. */
export async function runsBuiltin(): Promise<boolean> {
  const current = await phonePlugin("CapacitorUpdater")?.current();
  return current?.bundle.id === "builtin";
}

/** The build of the client that came with the app; 0 while nobody knows it. */
async function builtinBundleBuild(native: number): Promise<number> {
  const memo = readStoredJson(BUILTIN_KEY) as Partial<OtaBuiltinMemo> | null | undefined;
  if (!(await runsBuiltin())) return memo?.native === native ? (memo.build ?? 0) : 0;
  if (memo?.native !== native || memo.build !== buildNumber) {
    const current: OtaBuiltinMemo = { native, build: buildNumber };
    writeStored(BUILTIN_KEY, JSON.stringify(current), "device");
  }
  return buildNumber;
}

/** Downloads the manifest's client, unless the phone has it already. Gives the updater's id of it. */
async function download({ version, url, sha256 }: OtaManifest): Promise<string> {
  const updater = phonePlugin("CapacitorUpdater")!;
  const { bundles } = await updater.list().catch(() => ({ bundles: [] }));
  const isUsable = ({ status }: { status: string }) => status !== "error" && status !== "deleted";
  const known = bundles.find((bundle) => bundle.version === version && isUsable(bundle));
  return (known ?? (await updater.download({ url, version, checksum: sha256 }))).id;
}

async function look(): Promise<void> {
  const manifest = await pickOtaManifest();
  if (!manifest || manifest.version === clientVersion || isBadBundle(manifest.version)) return;
  const { version, build, min_native } = manifest;
  const native = await readNativeBuild();
  const least = min_native?.[isIos() ? "ios" : "android"] ?? 0;
  if (native === 0 || native < least) {
    appLog.info(`ota: ${version} ждёт сборку ${least}, у нас ${native}`);
    return;
  }
  const builtin = await builtinBundleBuild(native);
  const pending = readPendingBundle();
  if (build <= builtin) {
    // the newer client was taken back: those who have it already return to the one that came with the app
    if (buildNumber <= builtin || pending?.id === "builtin") return;
    storePendingBundle({ id: "builtin", version, build: builtin, tried: false });
    appLog.info(`ota: манифест откатили — при следующем запуске встроенный бандл ${builtin}`);
    return;
  }
  if (pending?.version === version) return;
  const id = await download(manifest);
  storePendingBundle({ id, version, build, tried: false });
  appLog.info(`ota: скачан ${version}`);
  raise("velk:ota-pending");
}

let checking: Promise<void> | null = null;

/** Downloads a newer client for the next start; never fails. Only one check runs at a time. */
export async function checkOtaUpdate(force = false): Promise<void> {
  if (!otaUpdaterAvailable() || checking) return;
  const isRecent = Date.now() - Number(readStored(CHECKED_KEY)) < CHECK_EVERY_MS;
  if (isRecent && !force) return;
  // noted before the check, so that a failing one isn't repeated at once either
  writeStored(CHECKED_KEY, String(Date.now()), "device");
  checking = look()
    .catch((error) => appLog.warn(`ota: проверка не удалась: ${messageOf(error)}`))
    .finally(() => {
      checking = null;
    });
  await checking;
}

/** Resolves when the other channel has been checked. */
export async function setOtaTestChannel(isOn: boolean): Promise<void> {
  writeStored(TEST_KEY, isOn ? "1" : null, "device");
  await checking;
  // the waiting client came from the other channel; if this one offers it too, it needn't be downloaded again
  storePendingBundle(null);
  await checkOtaUpdate(true);
}
