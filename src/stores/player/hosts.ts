import { desktopBridge, phonePlugin } from "@/platform/host";

/**
 * Hosts that show the player outside the page may still name what the last page played, with buttons that nobody
 * hears. The player itself puts that right as soon as it is there: elsewhere it comes with the first track.
 */
export function startPlayerForHost(): void {
  if (!desktopBridge()?.playerState && !phonePlugin("MediaPlayback")) return;
  void import("./controls").catch(() => {});
}
