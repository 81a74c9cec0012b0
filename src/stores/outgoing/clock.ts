/** How far the server's clock is ahead of this device's, in ms. */
let aheadMs: number | null = null;

/** The time in a slower reply is too old to correct the clock by. */
const LONGEST_MS = 3000;

/** Sets the clock by a reply. That is a little old, so `triedAt` never lies after the letter's arrival. */
export function noteServerTime(now: string, askedAt: number): void {
  const at = Date.parse(now);
  const isSlow = Date.now() - askedAt > LONGEST_MS;
  // both clocks give whole milliseconds: one less, or `triedAt` could lie after the arrival in a fast network
  if (at > 0 && (aheadMs === null || !isSlow)) aheadMs = at - Date.now() - 1;
}

export const serverTime = (): string => new Date(Date.now() + (aheadMs ?? 0)).toISOString();
