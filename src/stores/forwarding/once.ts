import { repeatable } from "@/platform/ids";

/** Sends what is called so, under a `client_id` that is the same for all its tries. */
export type SendOnce = (name: string, send: (clientId: string) => Promise<unknown>) => Promise<void>;

/** For as long as one sheet is open: pressing again repeats what has failed, and nothing that has arrived. */
export function sendingOnce(): SendOnce {
  const repeat = repeatable();
  const arrived = new Set<string>();
  return async (name, send) => {
    if (arrived.has(name)) return;
    await repeat(name, send);
    arrived.add(name);
  };
}
