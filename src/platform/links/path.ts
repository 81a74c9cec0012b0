/** The sign-in, which leads on to `next`. */
export const signInPath = (next: string): string => `/auth?next=${encodeURIComponent(next)}`;

/**
 * The path, query and fragment of a target inside the client, or null for everything else. Targets come from links
 * that anybody can write: "/\host" and "/<tab>/host" begin like paths, yet browsers read another host in them.
 */
export function safeNextPath(value: unknown, page: string = location.href): string | null {
  if (typeof value !== "string" || !value.startsWith("/")) return null;
  try {
    const here = new URL(page);
    const target = new URL(value, here);
    // not "origin": the desktop shell's scheme has none
    if (target.protocol !== here.protocol || target.host !== here.host) return null;
    // "/.//host" stays on this host, but its cleaned path would leave it at the next reading
    if (/^\/[/\\]/.test(target.pathname)) return null;
    return target.pathname + target.search + target.hash;
  } catch {
    return null;
  }
}
