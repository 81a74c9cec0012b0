import { isPhoneApp } from "@/platform/host";

const LOCK_PREFIX = "velk-page:";

/** Marks what this page writes into storage that all tabs share. */
export const pageId: string = Math.random().toString(36).slice(2);

/** Held until the page ends, however it ends. */
export function holdPageLock(): void {
  void navigator.locks?.request(LOCK_PREFIX + pageId, () => new Promise(() => {})).catch(() => {});
}

/** Whether the page that wrote a record still runs, in another tab or window. */
export async function isPageAlive(page: string | undefined): Promise<boolean> {
  // without locks a browser can't tell, and a false alarm is worse than none; phones have only this one page
  if (!navigator.locks) return !isPhoneApp();
  const { held = [] } = await navigator.locks.query();
  return held.some(({ name }) => name === LOCK_PREFIX + page);
}
