import { after, every, listen } from "@/platform/cleanup";
import { clientVersion } from "@/platform/config";
import { desktopBridge, phonePlugin } from "@/platform/host";
import { translate } from "@/platform/i18n";
import {
  type BusyMarker,
  holdPageLock,
  isPageAlive,
  pageId,
  readCrashLog,
  saveCrashLog,
  takeLastBusy,
} from "@/platform/last-run";
import { appLog } from "@/platform/log";
import { readStoredJson, writeStored } from "@/platform/storage";
import { isPageSeen, onAppFocusChange } from "@/server/socket";
import { openBugReportDialog } from "./dialog";
import type { WebDiag } from "./web-diag";

const BEAT_KEY = "velk:beat";
const BEAT_MS = 5000;
const OFFER_AFTER_MS = 2500;
/** An older crash isn't asked about: nobody remembers what they did then. */
const MAX_AGE_MS = 3 * 86_400_000;

/** The last sign of life of a run. */
interface CrashBeat {
  /** ms since the epoch. */
  t: number;
  /** The user was looking at the client. */
  on: boolean;
  /** The client's version and build. */
  v: string;
  /** Only after a clean exit. */
  ok?: true;
  page?: string;
}

let isAppActive = true;

function writeCrashBeat(isCleanExit = false): void {
  const on = isPageSeen() && isAppActive;
  const beat: CrashBeat = { t: Date.now(), on, v: clientVersion, page: pageId };
  if (isCleanExit) {
    beat.ok = true;
    // removed first: on a full disk the old beat would stay and tell of a crash that never was
    writeStored(BEAT_KEY, null);
  }
  writeStored(BEAT_KEY, JSON.stringify(beat), "device");
}

function beatAndSave(): void {
  writeCrashBeat();
  saveCrashLog(true);
}

function markCleanExit(): void {
  saveCrashLog(true);
  writeCrashBeat(true);
}

/** The last run's beat when it ended while somebody looked at it, without an exit. */
function findDeath(log: string): CrashBeat | null {
  const beat = readStoredJson(BEAT_KEY) as CrashBeat | null | undefined;
  const died = beat && !beat.ok && beat.on === true && Date.now() - beat.t < MAX_AGE_MS && log !== "";
  return died ? beat : null;
}

/* not shown: the note is for the developers */
function describeDeath(busy: BusyMarker | null, diag: WebDiag | undefined): string {
  const lines = ["Автоотчёт о падении: прошлый запуск оборвался, пока приложение было на экране"];
  if (busy) lines.push(`В момент падения: ${busy.what}`);
  if (diag?.items.length === 0) {
    lines.push("Нативная часть: WebView не умирал — закрылось всё приложение или его выгрузила система");
  }
  for (const line of diag?.lines ?? []) lines.push(`Нативная часть: ${line}`);
  return lines.join("\n");
}

interface LastRun {
  death: CrashBeat;
  log: string;
  busy: BusyMarker | null;
  diag: Promise<WebDiag | undefined>;
}

async function offerReport({ death, log, busy, diag }: LastRun): Promise<void> {
  appLog.warn(`crashguard: прошлый запуск (${death.v}) оборвался на экране`);
  if (busy) appLog.warn(`crashguard: в момент падения — ${busy.what}`);
  const [native] = await Promise.all([
    diag,
    new Promise<void>((resolve) => void after(OFFER_AFTER_MS, resolve)),
  ]);
  openBugReportDialog({
    title: translate("Похоже, в прошлый раз OVK упал"),
    hint: translate(
      "Отправить разработчику журнал того запуска? Можно написать, что вы делали перед этим (необязательно).",
    ),
    cancel: translate("Не надо"),
    log,
    note: describeDeath(busy, native),
    meta: {
      crash: true,
      crash_version: death.v,
      crash_at: new Date(death.t).toISOString(),
      ...(busy && { crash_busy: busy.what }),
      ...(native?.items.length && { webdiag: native.items }),
    },
  });
}

/** Only phone apps have these records: browsers don't load what reads them. */
async function loadWebDiag(): Promise<WebDiag | undefined> {
  const plugin = phonePlugin("WebDiag");
  if (!plugin) return undefined;
  return import("./web-diag").then(
    ({ takeWebDiag }) => takeWebDiag(plugin),
    () => undefined,
  );
}

/** Looks at how the last run ended; everything of it is read before this run writes its first record. */
export async function lookBack(): Promise<void> {
  const log = readCrashLog();
  const death = findDeath(log);
  const lastBusy = takeLastBusy();
  const diag = loadWebDiag();
  const busy = await lastBusy;
  // storage is shared: the beat may be that of another tab, alive and well
  if (!death || (await isPageAlive(death.page))) return;
  await offerReport({ death, log, busy, diag });
}

let isStarted = false;

/** Notices at the start that the last run died under the user's eyes, and leaves signs of life of this one. */
export function startCrashGuard(): void {
  if (isStarted) return;
  isStarted = true;
  lookBack().catch((error) => appLog.warn(`crashguard: ${error}`));
  holdPageLock();
  beatAndSave();

  every(BEAT_MS, () => {
    if (!isPageSeen()) return;
    writeCrashBeat();
    saveCrashLog();
  });
  listen(document, "visibilitychange", beatAndSave);
  if (desktopBridge()) onAppFocusChange(beatAndSave);
  void phonePlugin("App")
    ?.addListener("appStateChange", ({ isActive }) => {
      isAppActive = isActive;
      beatAndSave();
    })
    .catch(() => {});
  listen(window, "pagehide", markCleanExit);
  listen(window, "beforeunload", markCleanExit);
  listen(window, "error", () => saveCrashLog(true));
  listen(window, "unhandledrejection", () => saveCrashLog(true));
}
