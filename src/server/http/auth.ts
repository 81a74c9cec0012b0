import type { ForceLogoutReason } from "@/platform/events";
import { ApiError } from "./api-error";
import { apiBase, onCurrentOrigin } from "./origins";
import { isRead, resilientFetch } from "./resilient";
import { coalescedFetch, forgetSharedReads } from "./shared-reads";
import { readExpiry, readTokens, storeTokens, type Tokens } from "./tokens";
import { within } from "./waiting";

/** What the server says of a session that was ended from another device. */
const SESSION_ENDED = "Сеанс завершён";
/** A token counts as fresh when it lives longer than this. */
const FRESH_MS = 60_000;
/** Time to find the living one among silent origins. */
export const SIGN_IN_LIMIT_MS = 30_000;

let endSession: (reason: ForceLogoutReason) => void = () => {};

/** Start-up hands in what happens when the server ends the session: the transport can't know that module. */
export function onSessionEnd(handler: (reason: ForceLogoutReason) => void): void {
  endSession = handler;
}

let replacement: Promise<unknown> = Promise.resolve();

/**
 * While `task` runs, a 401 waits for it before it counts: the task is about to replace the tokens because the
 * old ones die, or to leave the account. Its own request (REPLACING_PATH) doesn't wait.
 */
export function replacingTokens<T>(task: () => Promise<T>): Promise<T> {
  const run = task();
  replacement = Promise.allSettled([replacement, run]);
  return run;
}

const REPLACING_PATH = /\/account\/(devices\/revoke-others|delete)\/?$/;

async function readRecord(reply: Response): Promise<Record<string, unknown>> {
  const record: unknown = await reply.json().catch(() => null);
  return typeof record === "object" && record !== null ? (record as Record<string, unknown>) : {};
}

const saysEnded = (detail: unknown): boolean => String(detail).includes(SESSION_ENDED);

type Renewal =
  | { state: "renewed"; access: string }
  | { state: "refused"; reason: ForceLogoutReason }
  /** Nobody judged the refresh token: a restarting service, a hotel's login page. */
  | { state: "unknown" };

async function renewAccess(refresh: string): Promise<Renewal> {
  return within({ limitMs: SIGN_IN_LIMIT_MS }, async (signal): Promise<Renewal> => {
    const reply = await resilientFetch(`${apiBase()}/token/refresh/`, {
      method: "POST",
      headers: { "Content-Type": "application/json" },
      body: JSON.stringify({ refresh }),
      signal,
    });
    const { access, detail } = await readRecord(reply);
    if (reply.ok)
      return typeof access === "string" && access ? { state: "renewed", access } : { state: "unknown" };
    if (reply.status < 500 && saysEnded(detail)) return { state: "refused", reason: "revoked" };
    // any other refusal may come from a host that doesn't know the request
    return reply.status === 401 ? { state: "refused", reason: "expired" } : { state: "unknown" };
  });
}

const refusedSession = (text: string): ApiError => Object.assign(new ApiError(text), { status: 401 });

/**
 * What a 401 leads to: the token to repeat the request with, or null when no new one can be had just now and
 * the 401 stands. Fails when the session is over. A 401 counts only against the tokens still stored: ending
 * the session wipes keys that exist nowhere else.
 *
 * @param used the tokens when the request began
 * @param detail what the server said
 */
export async function renewAfterRefusal(used: Tokens, detail: unknown, url = ""): Promise<string | null> {
  const replaced = () => (REPLACING_PATH.test(url) ? undefined : replacement);

  await replaced();
  const stored = readTokens();
  const isUnchanged = stored.access === used.access && stored.refresh === used.refresh;
  if (!isUnchanged && stored.access) return stored.access;
  if (isUnchanged && saysEnded(detail)) {
    endSession("revoked");
    throw refusedSession("Сеанс завершён — войдите снова");
  }
  if (!stored.refresh) {
    // nothing can renew the refused token: staying would show cached chats for ever
    if (stored.access) endSession("expired");
    throw refusedSession("Unauthorized: no refresh token");
  }

  const renewal = await renewAccess(stored.refresh);
  await replaced();
  const current = readTokens();
  if (current.refresh !== stored.refresh) {
    // Signed out or in meanwhile: the answer is about a session that this device no longer has.
    if (current.access) return current.access;
    throw refusedSession("Unauthorized: no refresh token");
  }
  if (renewal.state === "unknown") return null;
  if (renewal.state === "refused") {
    endSession(renewal.reason);
    throw refusedSession("Refresh token expired, please login again");
  }
  storeTokens(renewal.access);
  return renewal.access;
}

/** The stored token when it is good for another minute, else a new one; the old one when none can be had. */
export async function getFreshAccessToken(): Promise<string | null> {
  const { access, refresh } = readTokens();
  if ((access && readExpiry(access) - Date.now() > FRESH_MS) || !refresh) return access;
  const renewal = await renewAccess(refresh).catch(() => null);
  const current = readTokens();
  if (current.refresh !== refresh) return current.access;
  if (renewal?.state !== "renewed") return access;
  storeTokens(renewal.access);
  return renewal.access;
}

const bearer = (token: string | null): string => (token ? `Bearer ${token}` : "");

export const authHeaders = (): Record<string, string> => ({
  "Content-Type": "application/json",
  Authorization: bearer(readTokens().access),
});

/** Here a 401 means a wrong password, not an old token. */
const isSignIn = (url: string): boolean =>
  /\/(token|auth\/register)\/?$/.test(url) || url.includes("/token/refresh");

async function sendAuthorised(url: string, options: RequestInit, headers: Headers): Promise<Response> {
  for (const [name, value] of new Headers(options.headers)) headers.set(name, value);
  const withToken = (token: string | null): RequestInit => {
    const own = new Headers(headers);
    own.set("Authorization", bearer(token));
    return { ...options, headers: own };
  };

  const used = readTokens();
  try {
    const reply = await coalescedFetch(url, withToken(used.access));
    if (reply.status !== 401 || isSignIn(url)) return reply;
    const { detail } = await readRecord(reply.clone());
    const token = await renewAfterRefusal(used, detail, url);
    // The origin may have moved since the address was built: the old one would fail again.
    return token ? await resilientFetch(onCurrentOrigin(url), withToken(token)) : reply;
  } finally {
    if (!isRead(options)) forgetSharedReads();
  }
}

/** Sends a JSON request with the stored token; an old token is renewed once and the request repeated. */
export const authFetch = (url: string, options: RequestInit = {}): Promise<Response> =>
  sendAuthorised(url, options, new Headers({ "Content-Type": "application/json" }));

/** The same for a form, whose content type with its boundary the browser writes. */
export const authMultipartFetch = (url: string, options: RequestInit = {}): Promise<Response> =>
  sendAuthorised(url, options, new Headers());
