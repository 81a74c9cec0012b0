import { Cleanup, every } from "@/platform/cleanup";
import { on } from "@/platform/events";
import { listenToPhone, phonePlugin } from "@/platform/host";
import { getUserSocket } from "@/server/socket";
import { ownProfile } from "@/stores/profile";
import { isListFresh, refreshChats, refreshSoon } from "./refreshing";
import { fetchWall } from "./wall";

const STEP_MS = 10_000;
/** With the socket open only every sixth step refreshes, for what live events have missed. */
const CONNECTED_STEPS = 6;
const WALL_PERIOD_MS = 60_000;

/** Refreshes with every step from the moment the socket is lost, and now and then while it is open. */
function startClock(): () => void {
  let steps = 0;
  return every(STEP_MS, () => {
    steps += 1;
    if (steps < CONNECTED_STEPS && getUserSocket()?.isConnected()) return;
    steps = 0;
    void refreshChats();
  });
}

/** Keeps list and Wall fresh until undone. The first list is loaded by `startChatData`, beside the profile. */
export function keepPolling(): () => void {
  const cleanup = new Cleanup();
  let stopClock = startClock();
  cleanup.add(() => stopClock());
  cleanup.add(every(WALL_PERIOD_MS, () => void fetchWall()));
  cleanup.add(
    on("velk:socket-open", () => {
      // even a fresh list may lack what came while the socket was closed
      if (isListFresh()) refreshSoon();
      else void refreshChats();
      stopClock();
      stopClock = startClock();
    }),
  );
  const resumed = phonePlugin("App")?.addListener("appStateChange", ({ isActive }) => {
    if (isActive) void refreshChats();
  });
  cleanup.add(listenToPhone(resumed));

  let userId = ownProfile.get()?.id;
  cleanup.add(
    ownProfile.subscribe(() => {
      const nextId = ownProfile.get()?.id;
      const isSomebodyElse = userId !== undefined && nextId !== undefined && nextId !== userId;
      userId = nextId ?? userId;
      if (!isSomebodyElse) return;
      void refreshChats();
      void fetchWall();
    }),
  );
  void fetchWall();
  return () => cleanup.run();
}
