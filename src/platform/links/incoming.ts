import { safeNextPath } from "./path";

/** Web links that the client opens itself. /air/ is a route, but phones don't hand it over. */
const SHARE_PATHS = /^\/(u|c|t|sp|stp|kt|pl)\//;
/** Hosts of the app's own scheme that stand for the first piece of a path. */
const SCHEME_HOSTS = /^(u|c|pl|t|sp|stp)$/;

/**
 * The window's storage holds it once the address that opened a phone app was followed: the host tells it to every page
 * of the same run, also to one that was loaded anew.
 */
export const LAUNCHED_KEY = "velk:launched";

type IncomingTarget = { open: "path"; path: string } | { open: "share-inbox" };

/** What a link that the phone hands over stands for, or null when the client has nothing for it. */
export function readIncomingUrl(address: string): IncomingTarget | null {
  // read by hand: engines disagree about the host of a scheme they don't know
  const own = /^velkox:\/\/([^/?#]*)([^?#]*)(\?[^#]*)?/i.exec(address);
  if (own) {
    const [, host = "", rest = "", query = ""] = own;
    if (host === "share") return { open: "share-inbox" };
    const path = SCHEME_HOSTS.test(host) ? safeNextPath(`/${host}${rest}${query}`) : null;
    return path ? { open: "path", path } : null;
  }
  try {
    const { pathname, search, hash } = new URL(address);
    const path = SHARE_PATHS.test(pathname) ? safeNextPath(pathname + search + hash) : null;
    return path ? { open: "path", path } : null;
  } catch {
    return null;
  }
}
