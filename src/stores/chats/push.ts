import { after } from "@/platform/cleanup";
import { raise } from "@/platform/events";
import { hostPlatform, phonePlugin } from "@/platform/host";
import { appLog, describeLogValue } from "@/platform/log";
import { firstApi as api } from "@/server/api";
import { isRefusal } from "@/server/http";
import { beforeLeaving } from "@/server/session";
import { getPushSecret } from "@/stores/notify";

const MEDIA_ASKED_KEY = "media_perms_requested";
const NO_PUSH_SERVICE = /MISSING_INSTANCEID_SERVICE|SERVICE_NOT_AVAILABLE|Google Play services/i;

/** Some phones have no push service: asking again in the same run changes nothing. */
let isPushMissing = false;
let isListening = false;

/** After this long a token that didn't arrive is sent again: without it the phone gets no messages. */
const RETRY_MS = 30_000;
let newestToken = "";

async function sendPushToken(token: string): Promise<void> {
  newestToken = token;
  const platform = hostPlatform();
  if (platform === "web") return;
  try {
    await api.registerPushToken(token, platform, (await getPushSecret()) ?? undefined);
  } catch (error) {
    appLog.error(`Error sending push token to server: ${describeLogValue(error)}`);
    if (isRefusal(error)) return;
    after(RETRY_MS, () => {
      if (newestToken === token) void sendPushToken(token);
    });
  }
}

function noteFailure(error: unknown): void {
  const text = describeLogValue(error);
  if (!NO_PUSH_SERVICE.test(text)) {
    appLog.error(`Error initializing push notifications: ${text}`);
    return;
  }
  if (isPushMissing) return;
  isPushMissing = true;
  // not shown
  appLog.warn("Push: на телефоне нет сервисов Google — пуши через FCM недоступны");
}

/** A call that ended while the phone still rings for it. */
function onPushReceived(message: unknown): void {
  const { type, call_id } = (message ?? {}) as { type?: unknown; call_id?: unknown };
  if (type === "call_ended" && call_id) raise("velk:call-ended-push", { callId: String(call_id) });
}

/** Lets the server send this phone push messages; nothing outside the phone apps. */
export async function registerPushNotifications(): Promise<void> {
  const plugin = phonePlugin("FirebaseMessaging");
  if (!plugin || isPushMissing) return;
  try {
    let { receive } = await plugin.checkPermissions();
    if (receive.startsWith("prompt")) ({ receive } = await plugin.requestPermissions());
    if (receive !== "granted") return;
    if (!isListening) {
      isListening = true;
      await plugin.addListener("tokenReceived", ({ token }) => void sendPushToken(token));
      await plugin.addListener("notificationReceived", ({ notification }) =>
        onPushReceived(notification?.data),
      );
      beforeLeaving(() => plugin.removeAllListeners());
    }
    await sendPushToken((await plugin.getToken()).token);
  } catch (error) {
    noteFailure(error);
  }
}

/** Asks for camera and microphone once in the life of the app, so that the first call needn't. */
export async function requestMediaPermissionOnce(): Promise<void> {
  const preferences = phonePlugin("Preferences");
  if (!preferences) return;
  const asked = await preferences.get({ key: MEDIA_ASKED_KEY }).catch(() => ({ value: null }));
  if (asked.value === "1") return;
  try {
    const stream = await navigator.mediaDevices.getUserMedia({ audio: true, video: true });
    for (const track of stream.getTracks()) track.stop();
  } catch {
    // refused: a call asks again
  }
  await preferences.set({ key: MEDIA_ASKED_KEY, value: "1" }).catch(() => {});
}
