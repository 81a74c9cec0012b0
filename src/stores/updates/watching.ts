import { after, every, listen } from "@/platform/cleanup";
import { desktopBridge, phonePlugin } from "@/platform/host";
import { appLog, isBusy, markBusy } from "@/platform/log";
import { otaUpdaterAvailable } from "@/platform/ota";
import { readStored, writeStored } from "@/platform/storage";
import { backActions } from "@/platform/viewport";
import { getPlayerState } from "@/stores/player";
import { applyOtaNow, isOtaPending } from "./applying";
import { checkOtaUpdate } from "./phone-bundles";

const FIRST_CHECK_MS = 8000;
const HIDDEN_MS = 20_000;
const LONG_AWAY_MS = 3 * 60_000;
const IDLE_MS = 10 * 60_000;
const LOOK_EVERY_MS = 60_000;
/** At most one reload by itself in this time: the next start brings the new client anyway. */
const APPLY_EVERY_MS = 12 * 60 * 60_000;
const APPLIED_KEY = "velk:ota-last-apply";

/* not shown: for the log */
const MOMENTS = { hidden: "в фоне", back: "после фона", idle: "простой" };

/** Only these screens may reload by themselves: on others people fill in forms or wait for codes. */
const CALM_SCREENS = /^\/(chat|saved|wall|music|profile)\/?$/;

const isHeard = ({ paused, ended, muted, volume }: HTMLMediaElement): boolean =>
  !paused && !ended && !muted && volume > 0;

/** Whether a reload would go unnoticed: nothing plays, uploads, is open or half written that only this page knows. */
export function isSafeToApplyOta(): boolean {
  const { playing, live } = getPlayerState();
  return (
    !isBusy() &&
    !playing &&
    !live &&
    CALM_SCREENS.test(location.pathname) &&
    backActions.get().length === 0 &&
    ![...document.querySelectorAll<HTMLMediaElement>("audio, video")].some(isHeard)
  );
}

/** The moment last logged as too early: an idle desktop reaches one each minute, and would fill the log. */
let toldOf = "";

async function tryToApply(reason: string): Promise<void> {
  if (!(await isOtaPending()) || !isSafeToApplyOta()) return;
  const appliedAt = readStored(APPLIED_KEY);
  if (Date.now() - Number(appliedAt) < APPLY_EVERY_MS) {
    if (toldOf !== reason)
      appLog.info(`ota: есть обновление, но на лету применяли недавно — дождётся запуска (${reason})`);
    toldOf = reason;
    return;
  }
  // stored before the switch: after it this page no longer runs
  writeStored(APPLIED_KEY, String(Date.now()), "device");
  if (!(await applyOtaNow(reason))) writeStored(APPLIED_KEY, appliedAt, "device");
}

/**
 * Keeps the page from reloading while the system's file chooser is open: it hides the page on phones, and the picked
 * file needs it. Older engines don't tell that the chooser was closed, but the next touch of the page does.
 */
function watchFileFields(): void {
  let isOpen = false;
  const mark = (isNowOpen: boolean) => {
    if (isNowOpen !== isOpen) markBusy("file-field", isNowOpen);
    isOpen = isNowOpen;
  };
  const capture = { capture: true, passive: true };
  listen(
    window,
    "click",
    ({ target }) => target instanceof HTMLInputElement && target.type === "file" && mark(true),
    capture,
  );
  for (const end of ["change", "cancel", "pointerdown", "keydown"])
    listen(window, end, () => mark(false), capture);
}

/** Puts a newer client in place at a moment when nobody uses this one; for as long as the page lives. */
export function watchOtaApply(): void {
  const isDesktop = desktopBridge()?.otaApply !== undefined;
  if (!isDesktop && !otaUpdaterAvailable()) return;
  watchFileFields();

  let lastInputAt = Date.now();
  for (const input of ["pointerdown", "keydown", "wheel", "touchstart"]) {
    listen(
      window,
      input,
      () => {
        lastInputAt = Date.now();
      },
      { capture: true, passive: true },
    );
  }

  let hiddenAt: number | null = null;
  let stopWaiting = () => {};
  listen(document, "visibilitychange", () => {
    stopWaiting();
    if (document.visibilityState === "hidden") {
      hiddenAt = Date.now();
      stopWaiting = after(HIDDEN_MS, () => {
        // a sleeping phone runs this timer only when it wakes, perhaps with somebody looking
        if (document.visibilityState === "hidden") void tryToApply(MOMENTS.hidden);
      });
      return;
    }
    const awayMs = hiddenAt === null ? 0 : Date.now() - hiddenAt;
    hiddenAt = null;
    if (awayMs >= LONG_AWAY_MS) void tryToApply(MOMENTS.back);
  });
  // a desktop shell's window counts as visible also when it is hidden
  if (isDesktop)
    every(LOOK_EVERY_MS, () => Date.now() - lastInputAt >= IDLE_MS && void tryToApply(MOMENTS.idle));
}

/** Looks for newer clients while this one runs: soon after the start, and whenever the phone app is opened again. */
export function scheduleOtaChecks(): void {
  if (!otaUpdaterAvailable()) return;
  after(FIRST_CHECK_MS, () => void checkOtaUpdate(true));
  void phonePlugin("App")
    ?.addListener("appStateChange", ({ isActive }) => {
      if (isActive) void checkOtaUpdate();
    })
    .catch(() => {});
}
