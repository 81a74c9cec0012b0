import { after, Cleanup, listen } from "@/platform/cleanup";
import { onSessionEnd } from "@/server/http";
import { loadSecretChats } from "@/server/secret";
import { beginFollowing, followOut, forceLogout, isLeaving, WIPE_KEY } from "./leaving";

/** By then the first screen stands, and the download disturbs nobody. */
const IDLE_MS = 6000;

/** Ends the page's session when the server or another tab ends it; start-up calls this once. */
export function watchSession(): () => void {
  const cleanup = new Cleanup();
  onSessionEnd((reason) => void forceLogout(reason));

  cleanup.add(
    listen<Window, StorageEvent>(window, "storage", ({ key, newValue }) => {
      if (location.pathname === "/auth") return;
      const isSignedOut = newValue === null && (key === "access_token" || key === null);
      if (isSignedOut) followOut();
      else if (key === WIPE_KEY && newValue !== null) beginFollowing(newValue);
    }),
  );

  // Going back can bring a page to life again that was left for good, with the account's chats on it.
  cleanup.add(
    listen<Window, PageTransitionEvent>(window, "pageshow", ({ persisted }) => {
      if (persisted && isLeaving()) location.reload();
    }),
  );

  // Wiping the keys must not depend on a download: the session may end offline, or after a new release.
  cleanup.add(after(IDLE_MS, () => void loadSecretChats().catch(() => {})));
  return () => cleanup.run();
}
