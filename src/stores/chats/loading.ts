import { after, Cleanup, listen } from "@/platform/cleanup";
import { on } from "@/platform/events";
import { isPhoneApp } from "@/platform/host";
import { appLog } from "@/platform/log";
import { hasAccessToken } from "@/server/api";
import { readCache } from "@/server/cache";
import { isLeaving } from "@/server/session";
import { requestWebNotificationPermission, syncNotificationSounds } from "@/stores/notify";
import { syncActiveThemeFromServer, themeChoices } from "@/stores/theme";
import { keepIdentity } from "./identity";
import { keepPolling } from "./polling";
import { holdProfile, loadOwnProfile } from "./profile";
import { registerPushNotifications, requestMediaPermissionOnce } from "./push";
import { awaitRefresh } from "./refreshing";
import { ownProfile } from "./state";

const RETRY_MS = 10_000;

const messageOf = (error: unknown): string => (error instanceof Error ? error.message : String(error));

async function loadProfile(): Promise<void> {
  const choices = themeChoices();
  const profile = await loadOwnProfile();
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
    appLog.warn(`push init failed: ${messageOf(error)}`);
  }
}

export interface ChatDataOptions {
  /** After the first list; without network after the cached one. */
  onLoaded?: () => void;
  /** Nothing can be loaded and nobody is signed in. */
  onSignedOut?: () => void;
}

/** Loads profile and list, then keeps them fresh until the returned stop. */
export function startChatData({ onLoaded, onSignedOut }: ChatDataOptions): () => void {
  const cleanup = new Cleanup();
  let isOver = false;
  let stopWaiting = () => {};

  const load = async () => {
    stopWaiting();
    try {
      await loadProfile();
      await awaitRefresh();
    } catch (error) {
      if (isOver || isLeaving()) return;
      if (!hasAccessToken()) {
        onSignedOut?.();
        return;
      }
      appLog.warn(`init: ${messageOf(error)}`);
      if (ownProfile.get()) onLoaded?.();
      else stopWaiting = retryLater();
      return;
    }
    if (isOver) return;
    onLoaded?.();
    void startNotifications();
  };

  /** Without a profile the page is blank and nothing polls: somebody has to ask again. */
  const retryLater = () => {
    const waiting = new Cleanup();
    waiting.add(after(RETRY_MS, () => void load()));
    if (typeof window !== "undefined") waiting.add(listen(window, "online", () => void load()));
    return () => waiting.run();
  };

  cleanup.add(() => {
    isOver = true;
    stopWaiting();
  });
  // other screens change the cached profile while the chat page is away
  const cached = readCache("user");
  if (cached) holdProfile(cached);
  cleanup.add(
    on("velk:profile-patch", (fields) =>
      ownProfile.set((held) => held && keepIdentity(held, { ...held, ...fields })),
    ),
  );
  cleanup.add(keepPolling());
  void load();
  return () => cleanup.run();
}
