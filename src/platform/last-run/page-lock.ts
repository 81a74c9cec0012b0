import { isPhoneApp } from "@/platform/host";

const LOCK_PREFIX = "velk-page:";

/** Marks what this page writes into storage that all tabs share. */
export const pageId: string = Math.random().toString(36).slice(2);

let isHeld = false;

/** Held until the page ends, however it ends. */
export function holdPageLock(): void {
  if (isHeld) return;
  isHeld = true;
  void navigator.locks?.request(LOCK_PREFIX + pageId, () => new Promise(() => {})).catch(() => {});
}

/** Whether the page that wrote a record still runs, in another tab or window. */
export async function isPageAlive(page: string | undefined): Promise<boolean> {
  // without locks a browser can't tell, and a false alarm is worse than none; phones have only this one page
  if (!navigator.locks) return !isPhoneApp();
  const { held = [] } = await navigator.locks.query();
  return held.some(({ name }) => name === LOCK_PREFIX + page);
}

/**
 * Runs `act` on behalf of a page that has ended, in one tab at a time; false while that page still runs. A browser
 * without locks can't tell, and the page counts as ended.
 */
export async function actForEndedPage(page: string, act: () => Promise<void>): Promise<boolean> {
  if (!navigator.locks) {
    await act();
    return true;
  }
  return navigator.locks.request(LOCK_PREFIX + page, { ifAvailable: true }, async (lock) => {
    if (lock) await act();
    return lock !== null;
  });
}

/** Resolves when the page has ended. */
export const whenPageEnds = (page: string): Promise<void> =>
  navigator.locks.request(LOCK_PREFIX + page, { mode: "shared" }, async () => {});
