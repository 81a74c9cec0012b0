import { config } from "@/platform/config";
import { appLog } from "@/platform/log";

/** In the order of failover: three mirrors, the primary API host, the backup API host. */
export const API_ORIGINS: readonly string[] = config.apiOrigins;
export const CDN_ORIGINS: readonly string[] = API_ORIGINS.slice(0, 3);
export const PRIMARY_ORIGIN = API_ORIGINS[3]!;

/** Base addresses of the realtime socket, which the mirrors don't carry. */
export const WS_URLS: readonly string[] = API_ORIGINS.slice(3).map(
  (origin) => `${origin.replace(/^http/, "ws")}/ws`,
);

/** Held in memory only: a reload starts at the first mirror again. */
let currentOrigin = API_ORIGINS[0]!;
let stay = new AbortController();

/** Fires when the client moves on from the origin in use now. */
export const originChange = (): AbortSignal => stay.signal;

/** Where REST paths go now: the origin in use and "/api". */
export const apiBase = (): string => `${currentOrigin}/api`;

/** Compared up to the end of the host: ":4601" also begins ":46011". */
export const originOf = (url: string): string | undefined =>
  API_ORIGINS.find((origin) => url === origin || url.startsWith(`${origin}/`));

export const laterOrigins = (origin: string | undefined): readonly string[] =>
  origin === undefined ? [] : API_ORIGINS.slice(API_ORIGINS.indexOf(origin) + 1);

export const rebaseUrl = (url: string, from: string, to: string): string => to + url.slice(from.length);

/** The same address on the origin in use. */
export function onCurrentOrigin(url: string): string {
  const origin = originOf(url);
  return origin ? rebaseUrl(url, origin, currentOrigin) : url;
}

/** The origins to try from now on, the one in use first. */
export const remainingOrigins = (): readonly string[] => [currentOrigin, ...laterOrigins(currentOrigin)];

export interface OriginFailure {
  origin: string;
  reason: string;
}

/**
 * Moves on to an origin that has just answered in the place of others. One that hasn't is never moved to:
 * a moment without network would leave the client on the last host until its next start. When many requests
 * fail together, the first one moves the origin and the others find it moved.
 */
export function switchApiOrigin(failures: readonly OriginFailure[], answered: string): void {
  const failure = failures.find(({ origin }) => origin === currentOrigin);
  if (!failure || answered === currentOrigin) return;
  appLog.warn(`[api] ${currentOrigin} недоступен (${failure.reason}), переключаюсь на ${answered}`);
  currentOrigin = answered;
  stay.abort();
  stay = new AbortController();
}

/** The absolute address of a path that the server gave; it follows the failover as requests do. */
export function mediaUrl(path: string | null | undefined): string {
  if (!path) return "";
  if (/^(https?|blob|data):/.test(path)) return path;
  return `${currentOrigin}${path.startsWith("/") ? "" : "/"}${path}`;
}

/** An API path on the origin in use and on every later one, for an uploader that runs without us. */
export const uploadTargets = (path: string): string[] =>
  remainingOrigins().map((origin) => `${origin}/api${path}`);
