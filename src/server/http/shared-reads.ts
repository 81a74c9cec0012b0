import { after } from "@/platform/cleanup";
import { methodOf, resilientFetch } from "./resilient";
import { unlessAborted } from "./waiting";

/** For this long a finished reply also serves others who ask the same. */
const SHARED_MS = 1500;

interface SharedRead {
  /** Its body is never read: everyone gets a clone, since a body can be read only once. */
  reply: Promise<Response>;
  /** How many callers wait for it. */
  waiting: number;
  /** Ends a request that nobody waits for; null once the reply is there. */
  stop: (() => void) | null;
}

/** By what was asked. */
const sharedReads = new Map<string, SharedRead>();

/**
 * Call it when something has changed on the server: later reads get a fresh reply. Requests under way go on for those
 * who wait for them.
 */
export const forgetSharedReads = (): void => sharedReads.clear();

function startRead(key: string, url: string, options: RequestInit): SharedRead {
  // Not the caller's signal: one who no longer waits must not take the reply from the others.
  const request = new AbortController();
  const forget = () => {
    if (sharedReads.get(key) === read) sharedReads.delete(key);
  };
  const read: SharedRead = {
    reply: resilientFetch(url, { ...options, signal: request.signal }),
    waiting: 0,
    stop() {
      request.abort();
      forget();
    },
  };
  sharedReads.set(key, read);
  read.reply.then((reply) => {
    read.stop = null;
    // A refusal isn't shared: a caller that tries again needs a new answer.
    if (reply.status < 400) after(SHARED_MS, forget);
    else forget();
  }, forget);
  return read;
}

/** Screens that ask for the same record together cost one request. */
export async function coalescedFetch(url: string, options: RequestInit = {}): Promise<Response> {
  if (methodOf(options) !== "GET" || !url.includes("/api/")) return resilientFetch(url, options);
  options.signal?.throwIfAborted();
  const key = `${url}|${JSON.stringify([...new Headers(options.headers)])}`;
  const read = sharedReads.get(key) ?? startRead(key, url, options);
  read.waiting += 1;
  try {
    const reply = await unlessAborted(read.reply, options.signal);
    return reply.clone();
  } finally {
    read.waiting -= 1;
    if (read.waiting === 0) read.stop?.();
  }
}
