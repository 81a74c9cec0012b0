import { appLog } from "@/platform/log";
import { readStoredJson, writeStored } from "@/platform/storage";

const RESTORE_KEY = "velk:ota-restore";
/** An older record is from a reload that never came. */
const RESTORE_WITHIN_MS = 2 * 60_000;

let readRouteState: (() => unknown) | null = null;

/** The screen on show tells what must be open again after a live update; null when it goes. */
export function setOtaRouteState(provider: (() => unknown) | null): void {
  readRouteState = provider;
}

/** Keeps the current screen over the reload into a new client. */
export function saveOtaRoute(): void {
  const path = location.pathname + location.search;
  writeStored(
    RESTORE_KEY,
    JSON.stringify({ path, state: readRouteState?.() ?? null, at: Date.now() }),
    "account",
  );
}

/** Puts the page back to the screen that a live update left; before the router reads the history. */
export function restoreOtaRoute(): void {
  const record = readStoredJson(RESTORE_KEY) as { path?: unknown; state?: unknown; at?: unknown } | null;
  if (!record) return;
  writeStored(RESTORE_KEY, null);
  const { path, state = null, at } = record;
  const isFresh = typeof at === "number" && Date.now() - at < RESTORE_WITHIN_MS;
  const isAtStart = location.pathname === "/" || location.pathname === "/chat";
  if (!isFresh || !isAtStart || typeof path !== "string" || !/^\/(?![/\\]|auth\b)./.test(path)) return;
  try {
    // the form in which the router keeps an entry's state
    history.replaceState({ usr: state, key: "ota-restore", idx: 0 }, "", path);
    appLog.info(`ota: вернулись на ${path}`);
  } catch {
    // without storage the client opens at its start screen
  }
}
