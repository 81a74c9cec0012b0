import { newUuid } from "@/platform/ids";

/** Sends what is called so, under a `client_id` that is the same for all its tries. */
export type SendOnce = (name: string, send: (clientId: string) => Promise<unknown>) => Promise<void>;

/**
 * For as long as one sheet is open: pressing again repeats what has failed, and nothing that has arrived. That holds
 * also where only the answer was lost, since the server knows the `client_id`.
 */
export function sendingOnce(): SendOnce {
  const clientIds = new Map<string, string>();
  const arrived = new Set<string>();
  return async (name, send) => {
    if (arrived.has(name)) return;
    const clientId = clientIds.get(name) ?? newUuid();
    clientIds.set(name, clientId);
    await send(clientId);
    arrived.add(name);
  };
}
