import { Cleanup } from "@/platform/cleanup";
import { followBlocks } from "@/stores/blocked";
import { startChatData } from "@/stores/chats";
import { startOutgoing } from "@/stores/outgoing";
import { showRoars } from "./roars";
import { routeSocketEvents } from "./router";

export { liveKinds } from "./frames";
export { liveKind } from "./kinds";

/**
 * Starts everything that runs for a signed-in user on all screens: the chats' data, the socket's events, and sending
 * what an earlier page left. Gives the stop.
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
