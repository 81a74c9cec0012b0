import { Cleanup } from "@/platform/cleanup";
import { followBlocks } from "@/stores/blocked";
import { startChatData } from "@/stores/chats";
import { startOutgoing } from "@/stores/outgoing";
import { showRoars } from "./roars";
import { routeSocketEvents } from "./router";

export { liveKinds } from "./frames";
export { type LiveKind, liveKind } from "./kinds";

/**
 * All that goes on for whoever is signed in, whatever screen they look at: the chats' data, the socket and what it
 * brings, and what is still to be sent. Until the returned stop.
 */
export function startLiveData(): () => void {
  const cleanup = new Cleanup();
  cleanup.add(showRoars());
  cleanup.add(followBlocks());
  cleanup.add(routeSocketEvents());
  cleanup.add(startChatData());
  cleanup.add(startOutgoing());
  return () => cleanup.run();
}
