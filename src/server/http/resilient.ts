import { every } from "@/platform/cleanup";
import { appLog } from "@/platform/log";
import { takeEarlyReply } from "./early";
import { findHealthFailure, startHealthProbe } from "./health";
import {
  CDN_ORIGINS,
  laterOrigins,
  type OriginFailure,
  onCurrentOrigin,
  originChange,
  originOf,
  PRIMARY_ORIGIN,
  rebaseUrl,
  switchApiOrigin,
} from "./origins";
import { noConnection, unlessAborted, wait } from "./waiting";

const RETRY_DELAYS_MS = [250, 700, 1500];
const RETRYABLE_STATUSES = [429, 502, 503, 504];
/** Something on the way is broken, or the whole server is. */
const HOST_TROUBLE = [502, 503, 504];
/** After this long without a reply a health probe asks whether the origin still lives. */
const SILENCE_MS = 10_000;

interface ApiRequest extends RequestInit {
  /** Goes to one origin only: its sender asks what became of it before it goes out again. */
  isOnce?: boolean;
}

export const methodOf = (options: RequestInit): string => (options.method ?? "GET").toUpperCase();
export const isRead = (options: RequestInit): boolean => ["GET", "HEAD"].includes(methodOf(options));

/** Opening or renewing a session gives tokens; doing it twice gives them twice. */
const OPENS_SESSION = /\/api\/token(\/refresh)?\/?$/;

/** Whether the server may get it twice without harm. */
const isRepeatable = (url: string, options: RequestInit): boolean =>
  isRead(options) || OPENS_SESSION.test(url);

/** The path without its query, which may hold what a user typed. */
export function logPath(url: string): string {
  try {
    return new URL(url).pathname;
  } catch {
    return url.split("?")[0]!.slice(0, 200);
  }
}

/** Gives every API read an address of its own, so that no cache on the way answers it. */
function addCacheBuster(url: string, options: RequestInit): [string, RequestInit] {
  if (!isRead(options) || !url.includes("/api/")) return [url, options];
  const buster = `${url.includes("?") ? "&" : "?"}_=${Date.now().toString(36)}`;
  return [url + buster, { ...options, cache: "no-store" }];
}

type Outcome = { reply: Response; failure?: undefined } | { reply?: undefined; failure: unknown };

/**
 * Sends one request. When the client leaves a silent origin, repeatable requests go to the next one at once, or the
 * screen would stay empty for minutes. Others wait on: the silent origin may have got them.
 */
async function exchange(url: string, options: RequestInit): Promise<Response> {
  const reply = takeEarlyReply(url, options) ?? fetch(url, options);
  const change = originChange();
  // a large form leaves no room on the line for the question, and its origin would look dead
  const stopAsking = options.body instanceof FormData ? () => {} : every(SILENCE_MS, startHealthProbe);
  try {
    return await (isRepeatable(url, options) ? unlessAborted(reply, change) : reply);
  } catch (error) {
    if (!change.aborted || !isRepeatable(url, options)) throw error;
    const address = onCurrentOrigin(url);
    return address === url ? reply : exchange(address, options);
  } finally {
    stopAsking();
  }
}

const tryFetch = (url: string, options: RequestInit): Promise<Outcome> =>
  exchange(url, options).then(
    (reply) => ({ reply }),
    (failure: unknown) => ({ failure }),
  );

const nameOf = (failure: unknown): string => (failure instanceof Error && failure.name) || "network";

/** A mirror may be forbidden what the primary host allows; where both refuse, the refusal is the server's. */
async function askPrimaryToo(refusal: Response, url: string, options: RequestInit): Promise<Response> {
  const mirror = originOf(url);
  if (!mirror || !CDN_ORIGINS.includes(mirror)) return refusal;
  const { reply } = await tryFetch(rebaseUrl(url, mirror, PRIMARY_ORIGIN), options);
  if (!reply || reply.status === 403) return refusal;
  // not shown
  switchApiOrigin([{ origin: mirror, reason: "403 от CDN" }], PRIMARY_ORIGIN);
  return reply;
}

/** A mirror whose way to the server is broken is left for the first origin that does better. */
async function askOthersToo(trouble: Response, url: string, options: RequestInit): Promise<Response> {
  if (!HOST_TROUBLE.includes(trouble.status)) return trouble;
  if (!isRepeatable(url, options)) {
    startHealthProbe();
    return trouble;
  }
  const first = originOf(url);
  for (const origin of laterOrigins(first)) {
    const { reply } = await tryFetch(rebaseUrl(url, first!, origin), options);
    if (options.signal?.aborted) break;
    if (!reply || reply.status === 403 || HOST_TROUBLE.includes(reply.status)) continue;
    switchApiOrigin([{ origin: first!, reason: `http ${trouble.status}` }], origin);
    return reply;
  }
  return trouble;
}

/** Sending it twice could store it twice. A form is an upload, which the server takes again without harm. */
const isDoubledByRepeat = (url: string, options: RequestInit): boolean =>
  methodOf(options) === "POST" && !(options.body instanceof FormData) && !isRepeatable(url, options);

/** Sends what broke off once more, to each later origin until one replies. */
async function tryLaterOrigins(failure: unknown, url: string, options: ApiRequest): Promise<Outcome> {
  const first = originOf(url);
  const failures: OriginFailure[] = [];
  let last = { origin: first!, failure };
  for (const origin of laterOrigins(first)) {
    if (options.signal?.aborted || options.isOnce) break;
    // An origin that is well may have taken the request before the connection broke.
    if (isDoubledByRepeat(url, options) && (await findHealthFailure(last.origin)) === null) break;
    failures.push({ origin: last.origin, reason: nameOf(last.failure) });
    const outcome = await tryFetch(rebaseUrl(url, first!, origin), options);
    if (outcome.reply) {
      switchApiOrigin(failures, origin);
      return outcome;
    }
    last = { origin, failure: outcome.failure };
  }
  return { failure: last.failure };
}

/** A request that a dead or blocked origin doesn't stop, and a read that a passing trouble doesn't. */
export async function resilientFetch(url: string, options: ApiRequest = {}): Promise<Response> {
  const startedAt = Date.now();
  const label = `http ${methodOf(options)} ${logPath(url)}`;
  const [address, request] = addCacheBuster(url, options);

  const logged = (reply: Response): Response => {
    const level = reply.status < 400 ? "info" : "warn";
    appLog[level](`${label} → ${reply.status} ${Date.now() - startedAt}ms`);
    return reply;
  };

  for (let retry = 1; ; retry += 1) {
    const delayMs = isRead(options) ? RETRY_DELAYS_MS[retry - 1] : undefined;
    const { reply, failure } = await tryFetch(address, request);
    let trouble: string;
    if (reply) {
      if (reply.status === 403) return logged(await askPrimaryToo(reply, address, request));
      if (!RETRYABLE_STATUSES.includes(reply.status)) return logged(reply);
      if (delayMs === undefined) return logged(await askOthersToo(reply, address, request));
      trouble = `→ ${reply.status}`;
    } else {
      const elsewhere = await tryLaterOrigins(failure, address, request);
      if (elsewhere.reply) return logged(elsewhere.reply);
      const isCancelled = options.signal?.aborted;
      if (delayMs === undefined || isCancelled) {
        const level = isCancelled && nameOf(elsewhere.failure) === "AbortError" ? "info" : "error";
        appLog[level](`${label} ✗ ${nameOf(elsewhere.failure)} ${Date.now() - startedAt}ms`);
        throw isCancelled ? elsewhere.failure : noConnection(elsewhere.failure);
      }
      // not shown
      trouble = laterOrigins(originOf(url)).length > 0 ? "✗ сеть на всех адресах" : "✗ сеть";
    }
    appLog.warn(`${label} ${trouble}, повтор ${retry}`);
    await wait(delayMs, options.signal);
  }
}
