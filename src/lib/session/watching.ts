import { after, Cleanup, listen } from "@/lib/cleanup";
import { hasAccessToken, onSessionEnd } from "@/lib/http";
import { loadSecretChats } from "@/lib/secret";
import { followOut, forceLogout } from "./leaving";

/** By then the first screen stands, and the download disturbs nobody. */
const IDLE_MS = 6000;

/** Ends the page's session when the server or another tab ends it; start-up calls this once. */
export function watchSession(): () => void {
  const cleanup = new Cleanup();
  onSessionEnd((reason) => void forceLogout(reason));

  cleanup.add(
    listen<Window, StorageEvent>(window, "storage", ({ key, newValue }) => {
      const isSignedOut = newValue === null && (key === "access_token" || key === null);
      if (isSignedOut && location.pathname !== "/auth") followOut();
    }),
  );

  // Wiping the keys must not depend on a download: the session may end offline, or after a new release.
  cleanup.add(
    after(IDLE_MS, () => {
      if (hasAccessToken()) void loadSecretChats().catch(() => {});
    }),
  );
  return () => cleanup.run();
}
