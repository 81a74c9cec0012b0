import { Cleanup } from "@/platform/cleanup";
import { followBlocks } from "@/stores/blocked";
import { startChatData } from "@/stores/chats";
import { showRoars } from "./roars";
import { routeSocketEvents } from "./router";

/**
 * All that goes on for whoever is signed in, whatever screen they look at: the chats' data, the socket and what it
 * brings. Until the returned stop.
 */
export function startLiveData(): () => void {
  const cleanup = new Cleanup();
  cleanup.add(showRoars());
  cleanup.add(followBlocks());
  cleanup.add(routeSocketEvents());
  cleanup.add(startChatData());
  return () => cleanup.run();
}
