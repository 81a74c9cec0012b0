/** How far the server's clock is ahead of this device's, in ms. */
let aheadMs = 0;

/** A reply named the server's time. It is a little old by now: what is told by this clock is never too late. */
export function noteServerTime(now: string): void {
  const at = Date.parse(now);
  if (at > 0) aheadMs = at - Date.now();
}

export const serverTime = (): string => new Date(Date.now() + aheadMs).toISOString();
