import { after } from "@/platform/cleanup";
import { config } from "@/platform/config";
import { readStoredJson, writeStored } from "@/platform/storage";
import { api } from "@/server/api";
import { callDiagnostics, hasTurn, type IceServer, type IceSource } from "../quality";

const KEY = "velk:ice-servers";
/** A call waits no longer than this for a better list than the one that is there. */
const PATIENCE_MS = 3000;
const FIRST_RETRY_MS = 5000;
const MOST_DOUBLINGS = 3;
const MOST_RETRIES = 20;
/** An older list is renewed when a call begins: its passwords don't last. */
const FRESH_MS = 60 * 60 * 1000;

let fetchedAt = 0;

const isList = (value: unknown): value is IceServer[] =>
  Array.isArray(value) &&
  value.length > 0 &&
  value.every((entry) => typeof entry === "object" && entry !== null && "urls" in entry);

function readKept(): IceServer[] | null {
  const kept = readStoredJson(KEY);
  return isList(kept) && hasTurn(kept) ? kept : null;
}

/** The stored list, for calls that begin before the server has answered. */
export const knownIceServers = (): IceServer[] => readKept() ?? [{ urls: config.stunServer }];

async function fetchList(): Promise<IceServer[]> {
  const list = (await api.getIceServers()) as IceServer[];
  // without any, calls reach nobody outside the own network: the stored list or the release's own server is better
  if (list.length === 0) throw new Error("no servers");
  fetchedAt = Date.now();
  if (hasTurn(list)) writeStored(KEY, JSON.stringify(list), "device");
  return list;
}

const delay = (ms: number, signal: AbortSignal): Promise<void> =>
  new Promise((resolve) => {
    const undo = after(ms, resolve);
    signal.addEventListener("abort", () => {
      undo();
      resolve();
    });
  });

/** The servers that help two networks to find each other; never fails. */
export async function loadIceServers(): Promise<{ list: IceServer[]; source: IceSource }> {
  const asked = fetchList().then(
    (list) => ({ list, source: "server" as const }),
    () => null,
  );
  const kept = readKept();
  const fallback = kept
    ? { list: kept, source: "cached" as const }
    : { list: knownIceServers(), source: "none" as const };
  if (!kept) return (await asked) ?? fallback;
  const timeout = new AbortController();
  const answer = await Promise.race([asked, delay(PATIENCE_MS, timeout.signal).then(() => null)]);
  timeout.abort();
  return answer ?? fallback;
}

/** Fills the list in place, so that all who hold it use the new servers for their next connection. */
function fill(list: IceServer[], next: readonly IceServer[], source: IceSource): void {
  list.splice(0, list.length, ...next);
  callDiagnostics.ice(list, source);
}

/** Asks on until there is a relay among the servers, or until the signal ends it. */
export async function improveIceServers(list: IceServer[], signal: AbortSignal): Promise<void> {
  for (let attempt = 0; attempt < MOST_RETRIES; attempt++) {
    await delay(FIRST_RETRY_MS * 2 ** Math.min(attempt, MOST_DOUBLINGS), signal);
    if (signal.aborted) return;
    const next = await fetchList().catch(() => []);
    if (signal.aborted) return;
    if (!hasTurn(next)) continue;
    fill(list, next, "retry");
    return;
  }
}

/** In the background, when a call begins or rings. */
export async function refreshIceServers(list: IceServer[]): Promise<void> {
  if (Date.now() - fetchedAt < FRESH_MS) return;
  const next = await fetchList().catch(() => []);
  if (hasTurn(next)) fill(list, next, "server");
}
