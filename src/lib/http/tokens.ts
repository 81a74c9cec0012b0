export interface Tokens {
  access: string | null;
  refresh: string | null;
}

function readToken(name: string): string | null {
  try {
    return localStorage.getItem(name) || null;
  } catch {
    return null; // no storage, nobody signed in
  }
}

function writeToken(name: string, token: string): void {
  try {
    localStorage.setItem(name, token);
  } catch {}
}

/** Always from the storage: another tab may have renewed them. */
export const readTokens = (): Tokens => ({
  access: readToken("access_token"),
  refresh: readToken("refresh_token"),
});

export const hasAccessToken = (): boolean => readTokens().access !== null;

/** Stores what a sign-in answered; without a refresh token the stored one stays. */
export function storeTokens(access: string, refresh?: string): void {
  writeToken("access_token", access);
  if (refresh) writeToken("refresh_token", refresh);
}

export function removeTokens(): void {
  try {
    localStorage.removeItem("access_token");
    localStorage.removeItem("refresh_token");
  } catch {}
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
