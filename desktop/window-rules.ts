import type { Shell } from "./shell";

/** Where the client comes from while it is being developed: see `scripts/start.mjs`. */
export const DEV_PAGE = "http://localhost:5143/";

/** The client's own pages. Another host name of the same scheme would be another origin, without the session. */
export function isOwnPage({ host, isDev }: Pick<Shell, "host" | "isDev">, address: string): boolean {
  return address.startsWith(isDev ? DEV_PAGE : host.pageBase);
}

/**
 * The only way to the system's browser. Pages and strangers' messages name these addresses, and the system would
 * start whatever program is registered for any other protocol.
 */
export function openOutside({ host }: Pick<Shell, "host">, address: unknown): void {
  const url = typeof address === "string" ? URL.parse(address) : null;
  if (url && ["http:", "https:"].includes(url.protocol)) host.openExternal(url.href);
}
