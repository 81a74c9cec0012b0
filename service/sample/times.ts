export const MINUTE_MS = 60_000;
export const HOUR_MS = 60 * MINUTE_MS;
export const DAY_MS = 24 * HOUR_MS;

/** The sample's times count back from the moment it is filled in. */
export const ago = (ms: number): string => new Date(Date.now() - ms).toISOString();
