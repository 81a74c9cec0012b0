import { after, Cleanup, listen } from "@/platform/cleanup";
import { isPhoneApp } from "@/platform/host";
import { appLog, describeLogValue } from "@/platform/log";
import { createStore } from "@/platform/store";
import { isLeaving } from "@/server/session";
import { requestWebNotificationPermission, syncNotificationSounds } from "@/stores/notify";
import { loadOwnProfile, ownProfile } from "@/stores/profile";
import { syncActiveThemeFromServer, themeChoices } from "@/stores/theme";
import { keepPolling } from "./polling";
import { registerPushNotifications, requestMediaPermissionOnce } from "./push";
import { awaitRefresh } from "./refreshing";

const RETRY_MS = 10_000;

/** Whether the first list has come from the server, or has failed while a cached one is shown. */
export const isFirstLoadOver = createStore(false);

async function loadProfile(isWanted: () => boolean): Promise<void> {
  const choices = themeChoices();
  const profile = await loadOwnProfile(isWanted);
  if (!profile) throw new Error("no profile in the reply");
  void syncActiveThemeFromServer(profile.active_theme, choices);
}

async function startNotifications(): Promise<void> {
  try {
    if (!isPhoneApp()) {
      requestWebNotificationPermission();
      return;
    }
    await registerPushNotifications();
    void syncNotificationSounds();
    void requestMediaPermissionOnce();
  } catch (error) {
    appLog.warn(`push init failed: ${describeLogValue(error)}`);
  }
}

const loadFirst = (isWanted: () => boolean) => Promise.all([loadProfile(isWanted), awaitRefresh()]);

/** The first load, begun before the client was drawn; `startChatData` takes it over. */
let begun: ReturnType<typeof loadFirst> | null = null;

/**
 * Asks for profile and list of whoever is signed in. Where the page's early requests have been answered already, the
 * client is drawn once, with the list. Never waits for the network.
 */
export async function loadAhead(): Promise<void> {
  if (ownProfile.get()) return; // the last run's list is drawn first
  begun = loadFirst(() => true);
  const isOver = begun.then(
    () => {},
    () => {}, // `startChatData` deals with the failure
  );
  await Promise.race([isOver, new Promise<void>((resolve) => void after(0, resolve))]);
}

/** Loads profile and list of whoever is signed in, then keeps them fresh until the returned stop. */
export function startChatData(): () => void {
  const cleanup = new Cleanup();
  let isOver = false;
  let stopWaiting = () => {};

  const load = async () => {
    stopWaiting();
    try {
      const loading = begun ?? loadFirst(() => !isOver);
      begun = null;
      await loading;
    } catch (error) {
      if (isOver || isLeaving()) return;
      appLog.warn(`init: ${describeLogValue(error)}`);
      if (ownProfile.get()) isFirstLoadOver.set(true);
      else stopWaiting = retryLater();
      return;
    }
    if (isOver) return;
    isFirstLoadOver.set(true);
    void startNotifications();
  };

  /** Without a profile no page can show anything: somebody has to ask again. */
  const retryLater = () => {
    const waiting = new Cleanup();
    waiting.add(after(RETRY_MS, () => void load()));
    if (typeof window !== "undefined") waiting.add(listen(window, "online", () => void load()));
    return () => waiting.run();
  };

  cleanup.add(() => {
    isOver = true;
    stopWaiting();
    isFirstLoadOver.set(false);
  });
  cleanup.add(keepPolling());
  void load();
  return () => cleanup.run();
}
