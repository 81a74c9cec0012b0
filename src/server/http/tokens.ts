import { readStored, writeStored } from "@/platform/storage";

export interface Tokens {
  access: string | null;
  refresh: string | null;
}

/** Always from the storage: another tab may have renewed them. */
export const readTokens = (): Tokens => ({
  access: readStored("access_token") || null,
  refresh: readStored("refresh_token") || null,
});

export const hasAccessToken = (): boolean => readTokens().access !== null;

/**
 * Stores what a sign-in answered; without a refresh token the stored one stays. False when the browser's storage is
 * full or forbidden.
 */
export function storeTokens(access: string, refresh?: string): boolean {
  writeStored("access_token", access, "device");
  if (refresh) writeStored("refresh_token", refresh, "device");
  const stored = readTokens();
  return stored.access === access && (!refresh || stored.refresh === refresh);
}

export function removeTokens(): void {
  writeStored("access_token", null);
  writeStored("refresh_token", null);
}

/** When a token ends, ms since the epoch; NaN when it doesn't say. */
export function readExpiry(token: string): number {
  try {
    const payload = token.split(".")[1]!.replaceAll("-", "+").replaceAll("_", "/");
    return JSON.parse(atob(payload)).exp * 1000;
  } catch {
    return Number.NaN;
  }
}
