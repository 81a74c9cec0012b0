import { after } from "@/platform/cleanup";
import { on } from "@/platform/events";
import { getUserSocket } from "@/server/socket";
import { waits } from "../waits";

/**
 * Asks for news again and again, until undone; more often without live events, and after a question that failed.
 * `first` is the outcome of a question that is under way already.
 */
export function keepPolling(sync: () => Promise<boolean>, first?: Promise<boolean>): () => void {
  let stopWaiting = () => {};
  let isOver = false;
  const wait = (isAnswered = true) => {
    if (isOver) return;
    stopWaiting(); // begun anew when a connection came during the last question
    const delay = isAnswered && getUserSocket()?.isConnected() ? waits.connectedPoll : waits.poll;
    stopWaiting = after(delay, () => void sync().then(wait));
  };
  const stopListening = on("velk:socket-open", () => {
    // brings what happened while there was no connection
    void sync();
    wait();
  });
  if (first) void first.then(wait);
  else wait();
  return () => {
    isOver = true;
    stopWaiting();
    stopListening();
  };
}
