import { after } from "@/platform/cleanup";
import { on } from "@/platform/events";
import { getUserSocket } from "@/server/socket";
import { waits } from "../waits";

/** Asks for news again and again, until undone; without live events more often. */
export function keepPolling(sync: () => Promise<boolean>): () => void {
  let stopWaiting = () => {};
  let isOver = false;
  const wait = () => {
    if (isOver) return;
    stopWaiting(); // begun anew when a connection came during the last question
    const delay = getUserSocket()?.isConnected() ? waits.connectedPoll : waits.poll;
    stopWaiting = after(delay, () => void sync().then(wait));
  };
  const stopListening = on("velk:socket-open", () => {
    // whatever was told while there was no connection
    void sync();
    wait();
  });
  wait();
  return () => {
    isOver = true;
    stopWaiting();
    stopListening();
  };
}
