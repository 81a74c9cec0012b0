import { after } from "@/platform/cleanup";
import { methodOf, resilientFetch } from "./resilient";
import { unlessAborted } from "./waiting";

/** So long after its end a reply still serves others who ask the same. */
const SHARED_MS = 1500;

/** Replies by what was asked. Nobody reads the replies themselves: everyone gets a copy. */
const sharedReads = new Map<string, Promise<Response>>();

/**
 * Something has changed on the server: whoever asks from now on gets a fresh reply. Requests under way go on
 * for those who wait for them.
 */
export const forgetSharedReads = (): void => sharedReads.clear();

function share(key: string, read: Promise<Response>): void {
  sharedReads.set(key, read);
  const forget = () => {
    if (sharedReads.get(key) === read) sharedReads.delete(key);
  };
  // A refusal serves nobody else: who tries again wants to be asked for again.
  read.then((reply) => (reply.status < 400 ? after(SHARED_MS, forget) : forget()), forget);
}

/** Screens that ask for the same record together cost one request. */
export async function coalescedFetch(url: string, options: RequestInit = {}): Promise<Response> {
  if (methodOf(options) !== "GET" || !url.includes("/api/")) return resilientFetch(url, options);
  options.signal?.throwIfAborted();
  const key = `${url}|${JSON.stringify([...new Headers(options.headers)])}`;
  let read = sharedReads.get(key);
  if (!read) {
    // Without the signal: one who no longer waits must not take the reply from the others.
    read = resilientFetch(url, { ...options, signal: null });
    share(key, read);
  }
  const reply = await unlessAborted(read, options.signal);
  return reply.clone();
}
