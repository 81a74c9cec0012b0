import { after, Cleanup, every } from "@/platform/cleanup";
import { on } from "@/platform/events";
import { phonePlugin } from "@/platform/host";
import { getUserSocket } from "@/server/socket";
import { lastRefreshAt, refreshChats } from "./refreshing";
import { ownProfile } from "./state";
import { fetchWall } from "./wall";

/** With the socket open live events bring the news, and polling only catches what slipped through. */
const CONNECTED_PERIOD_MS = 60_000;
const DISCONNECTED_PERIOD_MS = 10_000;
const WALL_PERIOD_MS = 60_000;
/** A list this young doesn't need the refresh that an opened socket asks for. */
const FRESH_MS = 5_000;

function startPolling(): () => void {
  const cleanup = new Cleanup();
  let stopTimer = () => {};
  let isOver = false;
  const schedule = () => {
    stopTimer();
    if (isOver) return;
    const isConnected = getUserSocket()?.isConnected() ?? false;
    stopTimer = after(isConnected ? CONNECTED_PERIOD_MS : DISCONNECTED_PERIOD_MS, () => {
      void refreshChats().then(schedule);
    });
  };
  cleanup.add(() => {
    isOver = true;
    stopTimer();
  });
  cleanup.add(every(WALL_PERIOD_MS, () => void fetchWall()));
  cleanup.add(
    on("velk:socket-open", () => {
      if (Date.now() - lastRefreshAt() > FRESH_MS) void refreshChats();
      schedule();
    }),
  );
  const resumed = phonePlugin("App")?.addListener("appStateChange", ({ isActive }) => {
    if (isActive) void refreshChats();
  });
  cleanup.add(() => void resumed?.then((listener) => listener.remove()));

  void refreshChats();
  void fetchWall();
  schedule();
  return () => cleanup.run();
}

/** Polls while a profile is held, and begins anew with each change of it. */
export function keepPolling(): () => void {
  let stop = () => {};
  const restart = () => {
    stop();
    stop = ownProfile.get() ? startPolling() : () => {};
  };
  const unsubscribe = ownProfile.subscribe(restart);
  restart();
  return () => {
    unsubscribe();
    stop();
  };
}
