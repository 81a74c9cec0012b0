/** How far the server's clock is ahead of this device's, in ms. */
let aheadMs: number | null = null;

/** A reply that took longer says little of what time it is now. */
const LONGEST_MS = 3000;

/** A reply named the server's time. It is a little old by now: what is told by this clock is never too late. */
export function noteServerTime(now: string, askedAt: number): void {
  const at = Date.parse(now);
  const isSlow = Date.now() - askedAt > LONGEST_MS;
  if (at > 0 && (aheadMs === null || !isSlow)) aheadMs = at - Date.now();
}

export const serverTime = (): string => new Date(Date.now() + (aheadMs ?? 0)).toISOString();
