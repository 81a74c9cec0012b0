import { desktopBridge, phonePlugin } from "@/platform/host";

/**
 * Loads the player at the start where a shell or phone shows it outside the page: that may still name the last page's
 * track, with buttons that do nothing. Elsewhere the player loads with the first track.
 */
export function startPlayerForHost(): void {
  if (!desktopBridge()?.playerState && !phonePlugin("MediaPlayback")) return;
  void import("./controls").catch(() => {});
}
